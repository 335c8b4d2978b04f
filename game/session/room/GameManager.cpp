#include "engine/assets/Record.h"
#include "engine/net/Room.h"
#include "game/foundation/BaseGameObject.h"

namespace game {
namespace {

// Stands in each scene that is played together, and sets how often this client sends packets and states.
class GameManager final : public BaseGameObject {
 public:
  void OnCreate() override {
    Room::Current().packetsPerSecond = 15;
    Room::Current().statesPerSecond = 10;
  }
};

const Registered<GameManager> registered;

}  // namespace
}  // namespace game
