#include "engine/net/NetObject.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Brings this client's character into the lobby's room, for a lobby without a LobbySceneController: with both, there
// would be two of each player.
class LobbyPlayerSpawner final : public Component {
 public:
  void OnStart() override { NetObject::Create("LobbyPlayer", Vec3(0), Quat(1, 0, 0, 0)); }
};
const Registered<LobbyPlayerSpawner> registered;

}  // namespace
}  // namespace game
