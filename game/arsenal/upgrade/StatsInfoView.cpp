#include "game/arsenal/upgrade/StatsInfoView.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/foundation/tools/Format.h"
#include "game/foundation/tools/Wording.h"
#include "game/meta/weapons/IWeaponUpgrades.h"

namespace game {
namespace {

// The best value that any weapon has: it fills the whole bar.
float Best(int (BaseStats::*value)() const) {
  float best = 1;
  for (const WeaponStats& weapon : Upgrades().WeaponStats())
    best = std::max(best, static_cast<float>((weapon.*value)()));
  return best;
}

}  // namespace

void LineProgressBarFill::SetProgress(float now, float change) {
  current->SetFillAmount(now + std::min(change, 0.0f));
  minus->SetFillAmount(now);
  plus->SetFillAmount(now + std::max(change, 0.0f));
}

void WeaponUpgradeInfoLine::OnCreate() {
  m_progressBar.current->color = m_currentColor;
  m_progressBar.minus->color = m_minusColor;
  m_progressBar.plus->color = m_plusColor;
}

void WeaponUpgradeInfoLine::OnStart() { m_label->text = ToUpper(m_label->text); }

void WeaponUpgradeInfoLine::UpdateStat(float value, float otherValue, float maxValue) {
  const float change = value > 0 && otherValue > 0 ? otherValue - value : 0;
  m_diffLabel->text = ToColored(value > 0 ? Format("{0:0.##}", value) : "–", m_currentColor);
  if (change > 0) m_diffLabel->text += ToColored(Format(" ▲{0:0.##}", change), m_diffPlusColor);
  if (change < 0) m_diffLabel->text += ToColored(Format(" ▼{0:0.##}", -change), m_diffMinusColor);
  const float share = InverseLerp(0, maxValue, std::abs(change));
  m_progressBar.SetProgress(InverseLerp(0, maxValue, value), change < 0 ? -share : share);
}

void StatsInfoView::Init(int mainWeaponId) { m_mainWeaponId = mainWeaponId; }

void StatsInfoView::UpdateStatsInfo(const WeaponProgress& node) {
  const WeaponStats* main = FindBy(Upgrades().WeaponStats(), m_mainWeaponId, &WeaponStats::Id);
  if (!main) return;
  const WeaponStats* other = FindBy(Upgrades().WeaponStats(), node.WeaponId(), &WeaponStats::Id);
  if (other) return Compare(*main, *other);
  const UpgradeStats* upgrade =
      node.Opened() ? nullptr : FindBy(Upgrades().UpgradeStats(), node.UpgradeId(), &UpgradeStats::Id);
  Compare(*main, upgrade ? *main + *upgrade : static_cast<const BaseStats&>(*main));
}

void StatsInfoView::Compare(const BaseStats& now, const BaseStats& then) {
  const auto show = [&](WeaponUpgradeInfoLine& line, int (BaseStats::*value)() const) {
    line.UpdateStat(static_cast<float>((now.*value)()), static_cast<float>((then.*value)()), Best(value));
  };
  show(*m_upgradeInfo.DPS, &BaseStats::DPS);
  show(*m_upgradeInfo.EffectiveDistance, &BaseStats::EffectiveDistance);
  show(*m_upgradeInfo.Accuracy, &BaseStats::Accuracy);
  show(*m_upgradeInfo.Mobility, &BaseStats::Mobility);
  show(*m_upgradeInfo.ClipSize, &BaseStats::ClipSize);
}

static const Registered<WeaponUpgradeInfoLine> line;
static const Registered<StatsInfoView> view;

}  // namespace game
