#pragma once
#include <functional>
#include <string_view>

#include "engine/core/Scene.h"
#include "engine/ui/Pointer.h"
#include "game/gui/widgets/Icons.h"

namespace engine {
struct Button;
}

namespace game {

// Grey as long as it can't be pressed, where its template has a GreyOut.
void SetInteractable(engine::Button&, bool interactable);

// One of the avatars to choose from.
class AvatarObject : public Component {
 public:
  void Init(Ref<engine::Sprite>, int id, std::function<void()> clicked);
  void SetSelected(bool);
  int Id() const { return m_id; }
  Ref<engine::Sprite> Sprite() const;

  static void Fields(auto&& field) { field(Names<&AvatarObject::m_image, &AvatarObject::m_selectedImage>); }

 private:
  Ref<engine::Image> m_image;
  Ref<SceneObject> m_selectedImage;
  int m_id = 0;
};

// A button whose text also chooses its picture.
class ContextButton : public Component {
 public:
  void Init(int index, std::function<void(ContextButton&)> onButtonPressed);  // once
  void SetInteractable(bool);
  void SetLabel(std::string_view);
  int Index() const { return m_index; }

  static void Fields(auto&& field) {
    field(Names<&ContextButton::m_label, &ContextButton::m_spritesMap, &ContextButton::m_image>);
  }

 private:
  Ref<engine::Text> m_label;
  SpritesMap m_spritesMap;
  Ref<engine::Image> m_image;
  Ref<engine::Button> m_button;  // none before Init
  int m_index = 0;
};

// Touches fall through where its picture is transparent.
class CustomShapedImage : public Component {
 public:
  void OnCreate() override;
  static void Fields(auto&& field) {
    field(Names<&CustomShapedImage::m_graphics>, Optional);
    field(Names<&CustomShapedImage::m_alphaThreshold>);
  }

 private:
  Ref<engine::Image> m_graphics;
  float m_alphaThreshold = 0;
};

// An area before a picture of a weapon: dragging sideways turns the weapon.
class ShopWeaponRotator : public Component, public PointerDrag {
 public:
  float CalculateRotation();  // degrees since the last call; ask each frame

  void OnDrag(PointerEvent& pointer) override { m_dragged += pointer.delta.x; }
  void OnDisable() override { m_dragged = 0; }
  static void Fields(auto&& field) { field(Names<&ShopWeaponRotator::m_sensitivity>); }

 private:
  float m_sensitivity = 1;  // of a full turn, for a finger that crosses the screen
  float m_dragged = 0;      // pixels
};

}  // namespace game
