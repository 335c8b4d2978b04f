#include "game/arsenal/grid/LevelView.h"

#include <algorithm>
#include <tuple>

#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/tools/Format.h"
#include "game/foundation/tools/ScreenUtils.h"
#include "game/gui/widgets/effects/Animations.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"

namespace game {
namespace {

const PlayerDynamicInfo& Player() { return Profile().PlayerDynamicInfo(); }

const RemoteTierConfig* TierOfLevel(int level) {
  return FindBy(Model().GameConfig().tiers, level, &RemoteTierConfig::id);
}

bool BeginsDivision(const RemoteTierConfig& tier) {
  const auto& tiers = Model().GameConfig().tiers;
  const auto first = std::ranges::find(tiers, tier.battle_bucket, &RemoteTierConfig::battle_bucket);
  return first != tiers.begin() && &*first == &tier;
}

// The sorting order of the canvas that the object is drawn with.
int SortingOrderOf(const SceneObject& object) {
  Ref<Canvas> canvas = object.FindInParents<Canvas>();
  while (!canvas->overrideSorting && canvas->Object().Parent()) {
    const Ref<Canvas> around = canvas->Object().Parent()->FindInParents<Canvas>();
    if (!around) break;
    canvas = around;
  }
  return canvas->sortingOrder;
}

}  // namespace

void LevelView::Init(const ArsenalLevelModel& model, Ref<ToggleGroup> group, int currentExp) {
  m_model = model;
  m_levelImage->overrideSprite = m_iconsContainer->GetLevelSprite(model.Level);
  UiRect& rect = *RectOf(Object());
  rect.SetSize({model.Position, rect.Size().y});
  ShowDivision();
  m_toggle->SetGroup(group);
  m_toggle->changed += {this, &LevelView::ShowPopup};
  UpdateView(currentExp);
}

void LevelView::ShowDivision() {
  const RemoteTierConfig* tier = TierOfLevel(m_model.Level);
  m_representsBucket = tier && BeginsDivision(*tier);
  m_labelGroup->SetAlpha(m_representsBucket ? 1 : 0);
  if (!m_representsBucket) return;
  std::tie(m_labelImage->sprite, m_labelBackGroundImage->sprite) =
      m_iconsContainer->GetDivisionSprites(tier->battle_bucket);
}

void LevelView::UpdateView(int currentExp) {
  const bool isReached = Player().Level >= m_model.Level;
  const Color color = isReached ? m_activeLevelColor : m_inactiveLevelColor;
  m_flagImage->overrideSprite = isReached ? m_onLevelSprite : nullptr;
  m_flagImage->color = color;
  m_levelImage->color = m_representsBucket ? m_divisionColor : color;
  m_labelImage->Enable(isReached);
  m_labelBackGroundImage->Enable(!isReached);
  m_flagImage->Object().SetLocalScale(Vec3(Player().Level == m_model.Level ? m_currentLevelLevelScale : 1));
  m_toggle->interactable = !isReached;
  ShowProgress(currentExp);
  FillPopup();
}

void LevelView::ShowProgress(int currentExp) {
  const int way = m_model.MaxExp - m_model.MinExp;
  const float done = static_cast<float>(currentExp - m_model.MinExp);
  m_progress->SetFillAmount(way == 0 ? (done >= 0 ? 1.0f : 0.0f) : done / static_cast<float>(way));
  m_progressInfoText->text = way == 0 ? "" : ToText(way);
}

void LevelView::FillPopup() {
  const PlayerDynamicInfo& now = Player();
  const RemoteTierConfig* tier = now.Level < m_model.Level ? TierOfLevel(m_model.Level) : nullptr;
  m_popupViewHpText->text = ToText(tier ? tier->health : now.Health);
  m_popupViewArmorText->text = ToText(tier ? tier->armor : now.Armor);
  m_popupViewHpAddText->text = tier ? Format("+{0}", tier->health - now.Health) : "";
  m_popupViewArmorAddText->text = tier ? Format("+{0}", tier->armor - now.Armor) : "";
}

void LevelView::HidePopup() { m_toggle->Set(false); }

// While the popup is open, this level is drawn over the cards, which would hide the popup.
void LevelView::ShowPopup(bool shown) {
  m_canvas->overrideSorting = false;
  m_canvas->sortingOrder = SortingOrderOf(Object()) + 1;
  m_canvas->overrideSorting = shown;
  m_popupView->SetActive(shown);
  m_popupFlipper->SetHorizontal(false);
  if (shown) m_popupFlipper->SetHorizontal(!UIUtils::InScreen(*RectOf(*m_popupView)));
}

void ArsenalLeveLineView::Init(const std::vector<ArsenalLevelModel>& models, int leftPadding, int currentExp) {
  GameObjectExtensions::ClearChilds(Object(), /*destroyImmediate=*/true);
  m_levelViews.clear();
  m_horizontalLayout->padding.left = leftPadding;
  for (const ArsenalLevelModel& model : models) {
    m_levelViews.push_back(SceneObject::Copy(*m_levelViewPrefab, {.parent = Object()}).Find<LevelView>());
    m_levelViews.back()->Init(model, m_group, currentExp);
  }
  SceneObject::Copy(*m_gagPrefab, {.parent = Object()});
}

void ArsenalLeveLineView::UpdateView(int currentExp) {
  for (const Ref<LevelView>& level : m_levelViews) level->UpdateView(currentExp);
}

void ArsenalLeveLineView::HideAllPopups() { m_group->SetAllOff(); }

static const Registered<LevelView> view;
static const Registered<ArsenalLeveLineView> line;

}  // namespace game
