#include "game/meta/AbilityList.h"

#include "game/meta/server/PushReader.h"

namespace game {

bool AbilityList::Restore(const std::string& json) {
  if (!ReadPush(json, *this, {"ab"})) return false;
  Restored.Raise();
  return true;
}

}  // namespace game
