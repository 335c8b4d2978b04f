#pragma once
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Math.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Graphic;
class Image;
class Material;
}  // namespace engine

namespace game {

// Changes the looks of a group of graphics, on copies of their materials. The copies are made at first use, and end
// with this component.
class UIGroupEffectBase : public BaseGameObject {
 public:
  void EnableKeyword(std::string_view name);
  void DisableKeyword(std::string_view name);
  void SetFloat(std::string_view name, float value);
  void SetColor(std::string_view name, Color value);
  const std::vector<Ref<engine::Material>>& Materials();
  virtual std::vector<Ref<engine::Graphic>> Graphics() { return m_targetGraphics; }

  void OnDestroy() override;
  static void Fields(auto&& field) { field(Names<&UIGroupEffectBase::m_targetGraphics>); }

 private:
  std::vector<Ref<engine::Graphic>> m_targetGraphics;
  std::vector<Ref<engine::Material>> m_materials;
  bool m_hasMaterials = false;
};

// While enabled, tints all graphics of the group, and can make them grey.
class UIGroupColor : public UIGroupEffectBase {
 public:
  Color OverlayColor() const { return m_overlayColor; }
  void SetOverlayColor(Color);
  void SetDesaturationEnabled(bool);

  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&& field) {
    UIGroupEffectBase::Fields(field);
    field(Names<&UIGroupColor::m_overlayColor, &UIGroupColor::m_desaturation, &UIGroupColor::m_desaturationValue>);
  }

 private:
  Color m_overlayColor;
  bool m_desaturation = false;
  float m_desaturationValue = 1;
};

// Fades the whole screen from one side to the other. Inside another GlobalFadeUI it does nothing.
class GlobalFadeUI : public UIGroupEffectBase {
 public:
  enum class Direction { LeftToRight, RightToLeft };
  std::vector<Ref<engine::Graphic>> Graphics() override;  // all active graphics below it

  void OnStart() override;
  void OnDestroy() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    UIGroupEffectBase::Fields(field);
    field(Names<&GlobalFadeUI::m_gradient, &GlobalFadeUI::m_ratio, &GlobalFadeUI::m_direction>);
  }

 private:
  Ref<engine::Material> m_material;  // for graphics without a material of their own
  float m_gradient = -2, m_ratio = 1, m_lastGradient = 0, m_lastRatio = 0;
  Direction m_direction = Direction::LeftToRight;
  std::vector<Ref<engine::Graphic>> m_graphic;
};

// Shows one image in shades of grey.
class SaturatedSprite : public Component {
 public:
  void OnStart() override;
  void OnDestroy() override;
  static void Fields(auto&& field) { field(Names<&SaturatedSprite::m_saturatedImage>); }

 private:
  Ref<engine::Image> m_saturatedImage;
  Ref<engine::Material> m_copy;
};

}  // namespace game
