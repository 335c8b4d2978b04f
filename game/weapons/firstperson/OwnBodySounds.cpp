#include "engine/core/Engine.h"
#include "game/audio/SoundController.h"
#include "game/audio/SoundTrigger.h"
#include "game/player/PlayerStateController.h"
#include "game/weapons/firstperson/UFPSCustomCharacterBehaviour.h"

namespace game {

// What the local player hears of its own body: steps, the gun's rattle while running, and how a jump begins and ends.
class OwnBodySounds final : public UFPSCustomCharacterBehaviour {
 public:
  using Needs = Beside<SoundController>;

  void OnStart() override {
    if (!Controller()) return Enable(false);
    const auto feet = Object().Root().FindInChildren<SoundTrigger>();
    if (feet) feet->OnTriggerEntered += {this, [this](const std::string& tag) { m_wades = tag == "Water"; }};
    Controller()->PlayerPhysicalStateChanged += {this, &OwnBodySounds::OnStateChanged};
  }
  void OnGrounded(float) override { Make("Land"); }

  void OnFrame() override {
    constexpr float Stride = 1.45f, Running = 3.5f;  // metres from step to step, and metres a second
    if (Controller()->StatePlayerPhysical() != PlayerPhysicalState::Move || IsSliding()) return;
    const float speed = glm::length(Vec2(Controller()->Velocity().x, Controller()->Velocity().z));
    m_way += speed * Clock::FrameTime();
    if (m_way < Stride) return;
    m_way = 0;
    Make(m_wades ? "Wade" : "Step");
    if (speed > Running) Make("Rattle");
  }

 private:
  void Make(std::string_view sound) { Object().Find<SoundController>()->MakeSound(sound); }

  bool IsSliding() const {
    const Ref<PlayerStateController> player = Object().FindInParents<PlayerStateController>();
    return player && player->CurrentState() == PlayerStateController::PlayerState::Tackle;
  }

  void OnStateChanged(PlayerPhysicalState state) {
    if (state == PlayerPhysicalState::Fall && Controller()->Velocity().y > 1) Make("Jump");
    m_way = 0;
  }

  bool m_wades = false;
  float m_way = 0;  // metres since the last step
};

static const Registered<OwnBodySounds> registered;

}  // namespace game
