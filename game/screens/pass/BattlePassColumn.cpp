#include "game/screens/pass/BattlePassColumn.h"

#include "engine/core/PlainText.h"
#include "engine/ui/Text.h"
#include "game/data/IconContainers.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/widgets/Icons.h"

namespace game {
namespace {

Ref<Sprite> PictureOfWeapon(int id) {
  const auto pictures = Resources::Load<WeaponsPreviewContainer>("Weapons/WeaponsPreviewPreset/WeaponsPreviewPreset");
  const WeaponsPreviewContainer::WeaponPreviewData* picture = pictures ? pictures->Find(id) : nullptr;
  return picture ? picture->Sprite : nullptr;
}

}  // namespace

void BattlePassContentView::Setup(Ref<Sprite> sprite, int value) {
  if (sprite) m_image->sprite = sprite;
  m_value->text = ToText(value);
}

void BattlePassRewardView::Init(const CS_RewardBucket& reward, bool isCollected) {
  m_collected->SetActive(isCollected);
  m_mainGroup->SetAlpha(0);
  m_coinsGroup->SetAlpha(0);
  if (reward.items.empty()) return;
  const CS_ItemTemplate& item = reward.items.front();
  if (item.type_id == ItemType::coin) {
    m_coinsGroup->SetAlpha(1);
    return ShowCoins(item.TryParseCoin().value_or(CS_Coin{}));
  }
  const std::optional<GeneralItemData> data = item.TryParse();
  m_mainGroup->SetAlpha(item.type_id == ItemType::expwpn && !data ? 0 : 1);
  switch (item.type_id) {
    case ItemType::premtime:
      return m_generalView->Setup(IconLoader::GetIcon("bp"), ReadNumber<int>(item.value).value_or(0));
    case ItemType::expwpn:
      if (data) m_generalView->Setup(PictureOfWeapon(data->id), data->value);
      return;
    default: return m_generalView->Setup(IconLoader::GetIcon(item.icon), 1);
  }
}

void BattlePassRewardView::ShowCoins(const CS_Coin& coin) {
  const auto show = [](BattlePassContentView& view, int amount, const char* icon) {
    view.Object().SetActive(amount > 0);
    view.Setup(IconLoader::GetIcon(icon), amount);
  };
  show(*m_coinsView.SoftCoin, coin.s, "battery_s");
  show(*m_coinsView.HardCoin, coin.h, "hard_s");
  show(*m_coinsView.HardExp, coin.e, "exp_s");
}

void BattlePassColumn::Init(const BattlePassStepModel& step) {
  m_columnLabel->text = ToText(step.Step + 1);
  m_metalReward->Init(step.Reward, step.Collected);
  m_premReward->Init(step.PremReward, step.PremCollected);
}

static const Registered<BattlePassContentView> registeredContent;
static const Registered<BattlePassRewardView> registeredReward;
static const Registered<BattlePassColumn> registered;

}  // namespace game
