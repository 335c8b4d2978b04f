#pragma once
#include <vector>

#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "game/data/IconContainers.h"

namespace engine {
class Canvas;
class CanvasGroup;
class Text;
class Toggle;
struct Row;
struct ToggleGroup;
}  // namespace engine

namespace game {

class GraphicsFlipper;

struct ArsenalLevelModel {
  int MinExp = 0, MaxExp = 0, Level = 0;
  float Position = 0;  // despite its name the level's width on the line
};

// One level on the line over the arsenal: a bar for the progress towards it, and its flag. A level that the player
// hasn't reached yet also tells what it brings.
class LevelView : public Component, public PointerDeselect {
 public:
  void Init(const ArsenalLevelModel&, Ref<ToggleGroup>, int currentExp);
  void UpdateView(int currentExp);
  void HidePopup();

  void OnDeselected() override { HidePopup(); }

  static void Fields(auto&& field) {
    using T = LevelView;
    field(Names<&T::m_canvas, &T::m_progress, &T::m_flagImage, &T::m_currentLevelLevelScale, &T::m_levelImage,
                &T::m_labelImage, &T::m_labelBackGroundImage, &T::m_labelGroup, &T::m_onLevelSprite,
                &T::m_activeLevelColor, &T::m_inactiveLevelColor, &T::m_divisionColor>);
    field(Names<&T::m_iconsContainer, &T::m_popupFlipper, &T::m_popupView, &T::m_popupViewArmorText,
                &T::m_popupViewHpText, &T::m_popupViewArmorAddText, &T::m_popupViewHpAddText, &T::m_toggle,
                &T::m_progressInfoText>);
  }

 private:
  void ShowDivision();
  void ShowProgress(int currentExp);
  void FillPopup();
  void ShowPopup(bool shown);

  Ref<Canvas> m_canvas;
  Ref<Image> m_progress, m_flagImage, m_levelImage, m_labelImage, m_labelBackGroundImage;
  float m_currentLevelLevelScale = 1.5f;
  Ref<CanvasGroup> m_labelGroup;
  Ref<Sprite> m_onLevelSprite;
  Color m_activeLevelColor, m_inactiveLevelColor, m_divisionColor;
  Ref<LevelIconsContainer> m_iconsContainer;
  Ref<GraphicsFlipper> m_popupFlipper;
  Ref<SceneObject> m_popupView;
  Ref<Text> m_popupViewArmorText, m_popupViewHpText, m_popupViewArmorAddText, m_popupViewHpAddText, m_progressInfoText;
  Ref<Toggle> m_toggle;

  ArsenalLevelModel m_model;
  bool m_representsBucket = false;  // the level begins a new division
};

// All levels, from left to right.
class ArsenalLeveLineView : public Component {
 public:
  void Init(const std::vector<ArsenalLevelModel>&, int leftPadding, int currentExp);  // replaces all LevelViews
  void UpdateView(int currentExp);
  void HideAllPopups();

  static void Fields(auto&& field) {
    using T = ArsenalLeveLineView;
    field(Names<&T::m_levelViewPrefab, &T::m_gagPrefab, &T::m_group, &T::m_horizontalLayout>);
  }

 private:
  Ref<SceneObject> m_levelViewPrefab, m_gagPrefab;
  Ref<ToggleGroup> m_group;
  Ref<engine::Row> m_horizontalLayout;
  std::vector<Ref<LevelView>> m_levelViews;
};

}  // namespace game
