#pragma once
#include <array>

#include "engine/assets/Curve.h"
#include "engine/assets/Record.h"
#include "engine/net/NetObject.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class ParticleSystem;
}

namespace game {

struct IGamePlayerController;

using JumpArc = std::array<Vec3, 30>;

// The arc from the pad to the landing. An asymmetric arc rises to `height` above the pad wherever the landing is; a
// symmetric one fits only a landing as high as the pad.
JumpArc MakeJumpArc(Vec3 pad, Vec3 landing, float height, bool isAsymmetric);

// Throws the local player to another place. Each client throws only its own player, but all see the pad work.
class JumpPadController final : public BaseGameObject, public NetCalls {
 public:
  void OnStart() override;
  void OnFrame() override;
  void ListCalls(Calls& calls) override;

  static void Fields(auto&& field) {
    using T = JumpPadController;
    field(Names<&T::m_finalPoint, &T::m_landingPoint, &T::m_height, &T::m_radiusSphereCast, &T::m_speed, &T::m_curve,
                &T::m_particles, &T::m_arrow>);
  }

 private:
  bool CanThrow() const;
  void Throw();
  void Land();
  void JumpPadTurnOnVisualsRPC();
  void JumpPadTurnOffVisualsRPC();

  Vec3 m_finalPoint{0};    // where the arrow points
  Vec3 m_landingPoint{0};  // where the player lands
  float m_height = 0, m_radiusSphereCast = 1;
  float m_speed = 1;  // points of the arc per second; m_curve scales it on the way
  Curve m_curve;
  Ref<ParticleSystem> m_particles;
  Ref<SceneObject> m_arrow;

  JumpArc m_trajectory{};
  Ref<IGamePlayerController> m_player;
};

}  // namespace game
