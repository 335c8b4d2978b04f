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

// A picture of a weapon that turns slowly by itself, or with a finger. Only one LookView can be open at a time.
class LookView final : public UICanvasGroupBase {
 public:
  void Init(int weaponId, GuiWeaponFactory& factory);  // the factory must outlive this view
  // Shows another weapon or skin. For an unknown weapon the loading sign stays on.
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
  int m_request = 0;  // number of the newest request; answers to older ones are ignored
};

}  // namespace game
