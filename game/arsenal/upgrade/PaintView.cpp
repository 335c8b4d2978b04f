/*
 * Lets the player try paints on a weapon and keep one. PaintView::Init makes an item for each
 * owned paint, and a chosen item reports its id to OnPaintClick, which paints the model on the
 * stage. The selected and the saved id are held apart, so that IsSaved can tell a trial from a
 * kept paint until SaveSkin makes them equal.
 */
#include "game/arsenal/upgrade/PaintView.h"

#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/arsenal/GuiWeaponFactory.h"
#include "game/arsenal/stage/WeaponView.h"
#include "game/arsenal/upgrade/Paints.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"

namespace game {

void PainterItem::Init(SkinData paint, Ref<ToggleGroup> group, bool isSaved, Delegate<const std::string&> chosen) {
  m_paint = std::move(paint);
  m_clearIcon->Object().SetActive(IsClear());
  m_clearLabel->Object().SetActive(IsClear());
  ShowPaint();
  m_defaultPaintIcon->Object().SetActive(isSaved && !IsClear());
  m_toggle->SetGroup(group);
  m_toggle->SetQuietly(isSaved);
  // Set by hand, because OnValueChanged isn't connected yet.
  m_selectionImage->color = isSaved ? m_selectColor : m_unselectColor;
  m_chosen = std::move(chosen);
  // Connected last, so that marking the saved paint above can't report it as a new choice.
  m_toggle->changed += {this, &PainterItem::OnValueChanged};
}

void PainterItem::ShowPaint() {
  const Ref<Sprite> picture = m_paint.Picture();
  m_paintImage->Object().SetActive(!IsClear());
  if (picture) m_paintImage->sprite = picture;
  // A paint without a picture is shown by its two colors instead, the second one in an image of
  // its own.
  m_paintImage->color = picture ? Color() : m_paint.skinColor;
  m_secondPaintImage->Object().SetActive(!picture);
  m_secondPaintImage->color = m_paint.skinColorSecondary;
}

void PainterItem::OnValueChanged(bool on) {
  m_selectionImage->color = on ? m_selectColor : m_unselectColor;
  if (on) m_chosen(SkinId());
}

void PainterItem::UpdateView(bool isSaved) { m_defaultPaintIcon->Object().SetActive(isSaved && !IsClear()); }

void PaintView::Init(int weaponId) {
  for (const Ref<PainterItem>& item : m_items) item->Object().Destroy();
  m_items.clear();
  m_weaponId = weaponId;
  std::string saved = WeaponSkinContainer::GetCurrentWeaponSkin(Profile().WeaponList(), weaponId);
  // No saved skin counts as the default one, so that the comparison below can mark the item that
  // takes the paint off.
  if (saved.empty()) saved = WeaponSkinContainer::DefaultSkinId;
  // Set before the early return below, so IsSaved holds even for a weapon without paints.
  m_selectedSkinId = m_savedSkinId = saved;
  const ServerWeaponContainer* weapon = WeaponConfigs().Find(weaponId);
  const Ref<IWeaponPreset> preset = weapon ? GuiWeaponFactory::GetPreset(weapon->ResourceName()) : nullptr;
  if (!preset || !preset->SkinContainer()) return;
  for (const SkinData& paint : OwnedPaints(*preset->SkinContainer())) {
    m_items.push_back(SceneObject::Copy(*m_itemPrfab, {.parent = m_contentTransform}).Find<PainterItem>());
    m_items.back()->Init(paint, m_toggleGroup, paint.skinId == saved, {this, &PaintView::OnPaintClick});
  }
  // The hint shows only while some of the weapon's paints aren't owned.
  m_hint->SetActive(m_items.size() < preset->SkinContainer()->All().size());
}

void PaintView::OnPaintClick(const std::string& skinId) {
  m_selectedSkinId = skinId;
  if (const Ref<WeaponView> view = FindController<WeaponView>()) view->PaintWeapon(skinId);
  // Taking the paint off is saved at once; other paints only announce the choice and wait for
  // SaveSkin.
  skinId == WeaponSkinContainer::DefaultSkinId ? SaveSkin() : Chosen.Raise();
}

void PaintView::SaveSkin() {
  // The saved id changes before Chosen is raised, so listeners already find IsSaved() true.
  WearPaint(m_weaponId, m_savedSkinId = m_selectedSkinId);
  for (const Ref<PainterItem>& item : m_items) item->UpdateView(item->SkinId() == m_selectedSkinId);
  Chosen.Raise();
}

static const Registered<PainterItem> item;
static const Registered<PaintView> view;

}  // namespace game
