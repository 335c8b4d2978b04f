#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class ParticleSystem;
}

namespace game {

struct IDecalsController;

// One part of a mark.
struct Decal {
  Ref<ParticleSystem> particles;
  bool interrupted = false;  // ends when the same player or thing gets its next mark
  float scale = 1;
  bool useLookDirection = false;  // faces as the camera looks, not as the surface does

  static void Fields(auto&& field) {
    field(Names<&Decal::particles>, Optional);
    field(Names<&Decal::interrupted, &Decal::scale, &Decal::useLookDirection>);
  }
};

// The mark that a shot leaves: sparks, dust, a hole. From a pool, to which it returns by itself.
class DecalController final : public BaseGameObject {
 public:
  struct DecalInfo {
    Vec3 direction{0};  // away from the surface
    Ref<SceneObject> hitTransform;
    Ref<IDecalsController> controller;
  };
  // Copies the template, and puts the mark on what was hit.
  static DecalController& Show(const SceneObject& prefab, Vec3 position, const DecalInfo& info, Vec3 lookDirection);

  void ForceRecycle();
  Event<DecalController&> OnRecycle;

  void OnDisable() override;
  static void Fields(auto&& field) {
    using T = DecalController;
    field(Names<&T::m_decals, &T::m_delay, &T::m_timeToRemove, &T::m_isLocal, &T::m_isLocalHit>);
  }

 private:
  void SetDataInst(const DecalInfo& info, Vec3 lookDirection);
  Routine Live(DecalInfo info, Vec3 lookDirection);
  void Appear(const DecalInfo& info, Vec3 lookDirection);

  std::vector<Decal> m_decals;
  float m_delay = 0.1f, m_timeToRemove = 30;  // seconds
  bool m_isLocal = false;                     // moves with m_bearer
  bool m_isLocalHit = false;                  // moves with the object that was hit
  Ref<IDecalsController> m_bearer;
};

}  // namespace game
