#include "game/lobby/preview/Mirror.h"

#include "engine/core/Engine.h"
#include "game/foundation/ControllersManager.h"
#include "game/gui/widgets/UIObjectView.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/meta/IGameModel.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/weapons/IPlayerEquipment.h"

namespace game {
namespace {

Global<std::vector<Ref<Mirror>>> mirrors;  // the open ones, in the order in which they came

}  // namespace

void Mirror::OnEnable() {
  if (!mirrors->empty()) mirrors->back()->LetTurn(false);
  mirrors->push_back(this);
  const auto view = FindController<InventoryPlayerView>();
  view->Reflect(true);
  view->LetTurn(*Object().Find<UIObjectView>());
}

void Mirror::OnDisable() {
  std::erase(*mirrors, Ref(this));
  const auto view = FindController<InventoryPlayerView>();
  if (!view) return;
  if (!mirrors->empty()) {
    mirrors->back()->LetTurn(true);
    return mirrors->back()->Dress();
  }
  view->UpdateView({});
  view->Reflect(false);
}

void Mirror::LetTurn(bool on) { Object().Find<UIObjectView>()->Enable(on); }

void Mirror::TryOn(std::vector<CS_ItemTemplate> items) {
  m_tried = std::move(items);
  if (!mirrors->empty() && mirrors->back() == this) Dress();
}

void Mirror::Dress() const {
  const auto view = FindController<InventoryPlayerView>();
  const RemoteGameConfig& config = Model().GameConfig();
  const EquippedWeaponData& weapon = Equipment().MainWeapons().front();
  std::string paint = weapon.SkinId;
  view->UpdateSkin(/*resetConfiguration=*/true);
  PlayerSkinController& dressed = view->SkinController();
  for (const CS_ItemTemplate& item : m_tried) {
    const std::optional<GeneralItemData> data = item.TryParse();
    if (!data) continue;
    if (item.type_id == ItemType::colorwpn) {
      if (const auto* skin = FindBy(config.weaponSkin, data->value, &RemoteSkinConfig::id)) paint = skin->sid;
    }
    const auto part = static_cast<BodyPart>(data->value);
    if (item.type_id != ItemType::skin || std::ranges::count(dressed.Parts, part) == 0) continue;
    const auto* skin = FindBy(config.Skins(part), data->id, &RemoteCharacterSkin::id);
    if (skin && BodyType{skin->gt} == dressed.BodyType()) dressed.SetBodyPart(part, skin->sid);
  }
  view->UpdateSkin(/*resetConfiguration=*/false);
  view->ShowInHands(weapon.ServerData.Id(), paint, {});
}

static const Registered<Mirror> registered;

}  // namespace game
