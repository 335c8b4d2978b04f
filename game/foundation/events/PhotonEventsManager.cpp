#include "game/foundation/events/PhotonEventsManager.h"

namespace game {

void PhotonEventsManager::Init() { Instance(); }

PhotonEventsManager& PhotonEventsManager::Instance() {
  static Global<PhotonEventsManager> instance;
  return *instance;
}

PhotonEventsManager::PhotonEventsManager() { Room::Current().Raised += {this, &PhotonEventsManager::OnRaised}; }

std::map<std::uint8_t, PhotonEventsManager::Kind>& PhotonEventsManager::Known() {
  static std::map<std::uint8_t, Kind> known;
  return known;
}

void PhotonEventsManager::OnRaised(std::uint8_t code, const NetValues& content, const Caller& sender) {
  const auto known = Known().find(code);
  const auto outcome = known == Known().end() ? Calls::Outcome::Unknown : known->second.take(content, sender);
  Calls::TellIfDropped("Event " + std::to_string(code), outcome, sender);
}

}  // namespace game
