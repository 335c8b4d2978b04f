/*
 * Makes an id from SecretDigits, cut into five groups by dashes.
 */
#include "game/foundation/tools/Guid.h"

#include "engine/core/Random.h"
#include "game/foundation/Game.h"

namespace game {

std::string NewGuid() {
  std::string id = SecretDigits();
  // From the back, so no dash shifts the places still to come.
  for (const std::size_t dash : {20, 16, 12, 8}) id.insert(dash, "-");
  return id;
}

}  // namespace game
