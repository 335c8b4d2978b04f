#pragma once
#include "game/gui/UICanvasGroupBase.h"
#include "game/meta/weapons/WeaponStats.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

class WeaponProgress;

// Three layers of a bar, the front one first: what would stay, what would be lost, what would be gained.
struct LineProgressBarFill {
  Ref<Image> current, minus, plus;
  void SetProgress(float now, float change);  // shares of the bar
};

// One value of a weapon, and how an upgrade or another weapon would change it: "30 ▲15". "–": the weapon has none.
class WeaponUpgradeInfoLine : public Component {
 public:
  void UpdateStat(float value, float otherValue, float maxValue);

  void OnCreate() override;
  void OnStart() override;
  static void Fields(auto&& field) {
    using T = WeaponUpgradeInfoLine;
    field(Names<&T::m_label, &T::m_diffLabel, &T::m_currentColor, &T::m_plusColor, &T::m_minusColor,
                &T::m_diffPlusColor, &T::m_diffMinusColor, &T::m_progressBar>);
  }

 private:
  Ref<Text> m_label, m_diffLabel;
  Color m_currentColor, m_plusColor, m_minusColor, m_diffPlusColor, m_diffMinusColor;
  LineProgressBarFill m_progressBar;
};

// Compares a weapon's values with those after an upgrade, or with another weapon's.
class StatsInfoView : public UICanvasGroupBase {
 public:
  void Init(int mainWeaponId);
  void UpdateStatsInfo(const WeaponProgress& node);

  struct UpgradeInfo {
    Ref<WeaponUpgradeInfoLine> DPS, EffectiveDistance, Accuracy, Mobility, ClipSize;
  };
  static void Fields(auto&& field) {
    UICanvasGroupBase::Fields(field);
    field(Names<&StatsInfoView::m_upgradeInfo>);
  }

 private:
  void Compare(const BaseStats& now, const BaseStats& then);

  UpgradeInfo m_upgradeInfo;
  int m_mainWeaponId = 0;
};

}  // namespace game
