#include "game/foundation/events/Broadcaster.h"

#include "engine/core/Engine.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

void EventParams::ReportTooFar(unsigned index) const {
  CinderLog::LogError("Index is {0} but args count is {1}", index, Count());
}

IBroadcaster& Bus() { return ControllersManager::Instance().Broadcaster(); }

void Broadcaster::Init() {
  static Global<Broadcaster> bus;
  ControllersManager::Instance().AddController(*bus);
}

void Broadcaster::AddListener(BroadcasterEventCodes code, Listener listener) { m_forAll[code] += std::move(listener); }

void Broadcaster::AddListener(SceneObject& object, BroadcasterEventCodes code, Listener listener) {
  auto table = m_forObjects.find(object);
  if (table == m_forObjects.end()) {
    std::erase_if(m_forObjects, [](const auto& entry) { return !entry.first; });
    table = m_forObjects.try_emplace(object).first;
  }
  table->second[code] += std::move(listener);
}

void Broadcaster::RemoveListener(BroadcasterEventCodes code, const Listener& listener) {
  if (auto event = m_forAll.find(code); event != m_forAll.end()) event->second -= listener;
}

void Broadcaster::RemoveListener(SceneObject& object, BroadcasterEventCodes code, const Listener& listener) {
  auto table = m_forObjects.find(object);
  if (table == m_forObjects.end()) return;
  if (auto event = table->second.find(code); event != table->second.end()) event->second -= listener;
}

void Broadcaster::Invoke(BroadcasterEventCodes code, EventParams arguments) {
  if (auto event = m_forAll.find(code); event != m_forAll.end()) event->second.Raise(std::move(arguments));
}

void Broadcaster::Invoke(SceneObject& object, BroadcasterEventCodes code, EventParams arguments) {
  auto table = m_forObjects.find(object);
  if (table == m_forObjects.end()) return;
  if (auto event = table->second.find(code); event != table->second.end()) event->second.Raise(std::move(arguments));
}

}  // namespace game
