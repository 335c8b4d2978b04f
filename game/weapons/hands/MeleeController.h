#pragma once
#include <span>

#include "engine/core/Event.h"
#include "game/meta/PlayerModel.h"

namespace game {

struct MeleeWeaponContainer;

// Finds whom the local player's knife would stab: somebody near, before the camera and in sight.
class MeleeController {
 public:
  MeleeController(const MeleeWeaponContainer& preset, SceneObject& camera) : m_preset(preset), m_camera(camera) {}

  Ref<PlayerModel> Target() const { return m_target; }
  bool isHit() const { return m_isHit; }                           // whether a stab would hurt the target
  void CheckAvailable(std::span<const Ref<PlayerModel>> players);  // called in each frame
  // Raised when the target or isHit() changes. False: there is no target any more.
  Event<bool> eChangeAvailable;

 private:
  struct Reach {
    float distance = 0, angle = 0;  // metres from the camera, degrees from the middle of its view
  };
  Reach Measure(const PlayerModel& model) const;
  bool IsInVision(const PlayerModel& model, const Reach& reach) const;
  bool IsNearer(const Reach& other) const;
  void Take(const Ref<PlayerModel>& model, const Reach& reach);

  const MeleeWeaponContainer& m_preset;
  const Ref<SceneObject> m_camera;
  Ref<PlayerModel> m_target;
  Reach m_reach;
  bool m_isHeld = false, m_isHit = false;  // m_isHeld: the last check found a target, which may have left since
};

}  // namespace game
