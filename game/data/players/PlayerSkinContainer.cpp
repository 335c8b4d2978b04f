#include "game/data/players/PlayerSkinContainer.h"

#include <algorithm>

#include "game/foundation/log/CinderLog.h"

namespace game {

std::vector<const PlayerSkinContainer::IBodyPart*> PlayerSkinContainer::GetCollectionByBodyPart(BodyPart part) const {
  std::vector<const IBodyPart*> parts;
  const auto take = [&parts](const auto& collection) {
    for (const IBodyPart& one : collection) parts.push_back(&one);
  };
  switch (part) {
    case BodyPart::Helmet: take(helmetCollection); break;
    case BodyPart::Head: take(headCollection); break;
    case BodyPart::Body: take(bodyCollection); break;
    default: CinderLog::LogError("Unable to find collection with body part {0}", part);
  }
  return parts;
}

const PlayerSkinContainer::IBodyPart* PlayerSkinContainer::GetElementInCollection(BodyPart part,
                                                                                  std::string_view id) const {
  const std::vector<const IBodyPart*> parts = GetCollectionByBodyPart(part);
  const auto found = std::ranges::find(parts, id, &IBodyPart::id);
  if (found != parts.end()) return *found;
  CinderLog::LogError("Invalid id {0}, {1} collection length is {2}. Will return first element or null.", id,
                      EnumName(part), parts.size());
  return parts.empty() ? nullptr : parts.front();
}

std::vector<std::string> PlayerSkinContainer::GetBodyPartNames(BodyPart part) const {
  std::vector<std::string> names;
  for (const IBodyPart* one : GetCollectionByBodyPart(part)) {
    const std::string& path = one->MainObject();
    names.push_back(path.empty() ? "None" : path.substr(path.find_last_of("/\\") + 1));
  }
  return names;
}

static const Registered<PlayerSkinContainer> registered;

}  // namespace game
