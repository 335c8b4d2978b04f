#pragma once
#include "engine/assets/Record.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"
#include "game/gui/widgets/Icons.h"

namespace engine {
class Text;
class UiRect;
}  // namespace engine

namespace game {

// A line as long as its value.
class ProgressBarView final : public Component {
 public:
  void SetProgress(float value);  // 0 to 1
  void SetColor(const Color& color);

  static void Fields(auto&& field) { field(Names<&ProgressBarView::m_progressLine, &ProgressBarView::m_minWidth>); }

 private:
  Ref<UiRect> m_progressLine;
  float m_minWidth = 0, m_maxWidth = 0;  // the latter as the template has it
};

// The wagon on its track. Leans towards where it goes, and tells who is at it.
class ProgressBarPointView final : public Component {
 public:
  void SetCrowd(int attackers, int defenders);
  void SetDirection(float direction) { m_direction = direction; }  // -1, 0, 1
  void SetColor(const Color& color) { m_coloredImage->color = color; }

  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = ProgressBarPointView;
    field(Names<&T::m_coloredImage, &T::m_stateTransorm, &T::m_images, &T::m_texts, &T::m_effect, &T::m_effectEndColor,
                &T::m_directionAngle, &T::m_rotationSpeed>);
  }

 private:
  void SetActive(std::string_view key);  // the others go

  Ref<Image> m_coloredImage;
  std::vector<ImageByKey> m_images;
  std::vector<TextByKey> m_texts;
  Ref<SceneObject> m_stateTransorm;  // stays upright
  Ref<Shadow> m_effect;              // pulses while both sides are there
  Color m_effectEndColor;
  float m_directionAngle = 35, m_rotationSpeed = 5;  // degrees, a second
  float m_direction = 0;
  bool m_hasConflict = false;
};

}  // namespace game
