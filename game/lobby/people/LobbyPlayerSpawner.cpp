#include "engine/net/NetObject.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Brings a character into the lobby's room by itself, for a lobby without a LobbySceneController: beside one there would be
// two of each player.
class LobbyPlayerSpawner final : public Component {
 public:
  void OnStart() override { NetObject::Create("LobbyPlayer", Vec3(0), Quat(1, 0, 0, 0)); }
};
const Registered<LobbyPlayerSpawner> registered;

}  // namespace
}  // namespace game
