#pragma once
#include <string>

#include "game/arsenal/GuiWeaponFactory.h"
#include "game/data/weapons/WeaponSkinContainer.h"
#include "game/gui/UICanvasGroupBase.h"

namespace engine {
class Texture;
struct TextureImage;
}  // namespace engine

namespace game {

class ShopWeaponRotator;

// A weapon in a picture, which turns slowly, and with a finger. Only one of all can be open.
class LookView final : public UICanvasGroupBase {
 public:
  void Init(int weaponId, GuiWeaponFactory& factory);  // the factory outlives it
  // An unknown weapon stays loading.
  void UpdateLookView(int weaponId, std::string_view skinId = WeaponSkinContainer::DefaultSkinId);

  void OnFrame() override;
  void OnDestroy() override;

  static void Fields(auto&& field) {
    using T = LookView;
    UICanvasGroupBase::Fields(field);
    field(Names<&T::m_icon, &T::m_loadingView, &T::m_rotator>);
  }

 private:
  void Show(SceneObject& weapon, const IWeaponPreset& preset, const std::string& skinId);

  Ref<TextureImage> m_icon;
  Ref<SceneObject> m_loadingView;
  Ref<ShopWeaponRotator> m_rotator;

  GuiWeaponFactory* m_factory = nullptr;
  Ref<Texture> m_texture;
  Ref<SceneObject> m_weaponObject;
  int m_request = 0;  // the newest one; older answers are too late
};

}  // namespace game
