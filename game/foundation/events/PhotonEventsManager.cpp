#include "game/foundation/events/PhotonEventsManager.h"

#include "engine/core/Engine.h"

namespace game {

void PhotonEventsManager::Init() { Instance(); }

PhotonEventsManager& PhotonEventsManager::Instance() {
  static Global<PhotonEventsManager> instance;
  return *instance;
}

PhotonEventsManager::PhotonEventsManager() { Room::Current().Raised += {this, &PhotonEventsManager::OnRaised}; }

void PhotonEventsManager::AddListener(PhotonEventsCode code, Handler handler) {
  m_handlers[code] += std::move(handler);
}

void PhotonEventsManager::RemoveListener(PhotonEventsCode code, const Handler& handler) {
  if (const auto found = m_handlers.find(code); found != m_handlers.end()) found->second -= handler;
}

void PhotonEventsManager::Invoke(PhotonEventsCode code, To to, NetValues content, int about) {
  Room::Current().Raise(static_cast<std::uint8_t>(code), to, std::move(content), about);
}

void PhotonEventsManager::TellOthers(PhotonEventsCode code, NetValues content, int about) {
  Invoke(code, To::OthersKept, std::move(content), about);
}

void PhotonEventsManager::OnRaised(std::uint8_t code, const NetValues& content, Actor sender) {
  const auto found = m_handlers.find(PhotonEventsCode{code});
  if (found != m_handlers.end()) found->second.Raise(content, sender);
}

}  // namespace game
