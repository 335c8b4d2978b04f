#include "game/screens/market/StoreItemDescriptionDialog.h"

#include "engine/ui/Text.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/widgets/Icons.h"
#include "game/meta/rewards/StoreItems.h"

namespace game {

void StoreItemDescriptionDialog::Init(const StoreModel& item, Delegate<> onBuyButtonClick) {
  m_onBuyButtonClick = std::move(onBuyButtonClick);
  m_h1->text = item.Bucket.name;
  m_h2->text = item.Bucket.desc;
  m_price->text = ToText(item.Price.h);
  m_itemImage->sprite = IconLoader::GetIcon(item.Bucket.icon);
}

SceneObject& StoreItemDescriptionDialog::ShowLook() {
  m_itemImage->Object().SetActive(false);
  m_look->SetActive(true);
  return *m_look;
}

void StoreItemDescriptionDialog::OnBuyButtonClick() {
  Close();  // before the caller asks anything in a dialog of its own
  m_onBuyButtonClick();
}

static const Registered<StoreItemDescriptionDialog> registered;

}  // namespace game
