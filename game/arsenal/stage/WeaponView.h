#pragma once
#include <string>

#include "engine/assets/Record.h"
#include "game/data/weapons/WeaponPreset.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Animator;
}

namespace game {

class GuiControllerBase;
class ServerWeaponContainer;
class WeaponCameraController;

struct ShowWeaponOptions {
  bool isNewWeapon = false;  // true: presented with its name; false: with its upgrades
  int slotIndex = -1;        // the slot that the weapon is chosen for; -1: none yet
};

// Shows a weapon in the lobby's studio, with the screen that belongs to it. FindController finds it.
class WeaponView : public BaseGameObject {
 public:
  void ShowWeapon(const ServerWeaponContainer&, const ShowWeaponOptions&);
  void PutOnStage(const ServerWeaponContainer&, bool isNew);  // opens no screen
  void WeaponVisible(bool);
  void PaintWeapon(std::string_view skinId);
  // Moves the camera, so that the weapon makes room for a widget. isLevel: the player can't look from above or below.
  void SetAdditiveOffset(Vec3 offset, bool isLevel, float delay);

  void OnCreate() override;

  static void Fields(auto&& field) {
    using T = WeaponView;
    field(Names<&T::m_weaponSlot, &T::m_cameraController, &T::m_weaponAnimator, &T::m_sunRays>);
  }

 private:
  void PresentNew(const ServerWeaponContainer&, int slotIndex);
  void ShowUpgrades(const ServerWeaponContainer&, int slotIndex);
  void RequestModel(const ServerWeaponContainer&);
  void Place(SceneObject& model);
  void SetActive(bool);
  void OnGuiStackChanged(GuiControllerBase&, bool opened);

  Ref<SceneObject> m_weaponSlot, m_sunRays;
  Ref<WeaponCameraController> m_cameraController;
  Ref<Animator> m_weaponAnimator;

  Ref<IWeaponPreset> m_preset;
  Ref<SceneObject> m_model;
  int m_weaponId = 0;  // the weapon of m_model, or of the model that is being made
  std::string m_skinId;
  int m_request = 0;  // number of the newest request; answers to older ones are ignored
  Vec2 m_defaultMinMaxY{0};
  RoutineHandle m_offsetChange;
};

}  // namespace game
