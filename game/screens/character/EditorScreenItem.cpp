#include "game/screens/character/EditorScreenItem.h"

#include <algorithm>

#include "engine/ui/Graphic.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/presentation/skin/ISkinsSceneController.h"
#include "game/screens/profile/AvatarDialog.h"

namespace game {
namespace {

bool IsWorn(std::string_view id) {
  const PlayerAppearance& worn = Profile().SkinConfiguration();
  return worn.HelmetId == id || worn.HeadId == id || worn.BodyId == id;
}

}  // namespace

void EditorScreenItem::Init(std::string id, const std::string& icon, Clicked clicked) {
  m_bodyPartId = std::move(id);
  m_clicked = std::move(clicked);
  if (!icon.empty()) {
    const Ref<Sprite> picture = TheGame::ioc().getClass<IResourceManager>()->GetResource<Sprite>(icon);
    if (picture) m_iconImage->sprite = picture;
  }
}

bool EditorScreenItem::IsCurrentlyInUse() const { return IsWorn(m_bodyPartId); }

void EditorScreenItem::UpdateView(std::string_view selectedId) {
  UpdateUsageView();
  m_selectedOutline->Object().SetActive(m_bodyPartId == selectedId);
}

void EditorScreenItem::UpdateUsageView() { m_usedIcon->Object().SetActive(IsCurrentlyInUse()); }

void SendAppearance(const PlayerAppearance& old, const PlayerAppearance& chosen) {
  const auto avatarOf = [](const PlayerAppearance& look) {
    const auto skins = FindController<ISkinsSceneController>()->GetSkinContainer(look.Type);
    return dynamic_cast<const PlayerSkinContainer::Head&>(*skins->GetElementInCollection(BodyPart::Head, look.HeadId))
        .avatar;
  };
  const int avatar = avatarOf(chosen);
  if (Profile().AvatarIndex() == avatarOf(old) && Profile().AvatarIndex() != avatar) ChooseAvatar(avatar);
  chosen.SendToServer();
}

EditorScreenItems::EditorScreenItems(CarouselScroller& list)
    : m_looks(list, [this](SceneObject& view, const Look& look) {
        EditorScreenItem& item = *view.Find<EditorScreenItem>();
        item.Init(look.id, look.icon, m_clicked);
        item.UpdateView(m_selected);
      }) {}

void EditorScreenItems::Show(const std::vector<const PlayerSkinContainer::IBodyPart*>& parts,
                             const PlayerSkinContainer::IBodyPart& head, EditorScreenItem::Clicked clicked) {
  m_clicked = std::move(clicked);
  std::vector<Look> looks;
  std::size_t worn = 0;
  for (const PlayerSkinContainer::IBodyPart* part : parts) {
    if (IsWorn(part->id)) worn = looks.size();
    looks.push_back({part->id, (part->MainObject().empty() ? head : *part).icon});
  }
  m_selected = looks.empty() ? "" : looks[worn].id;
  m_looks.Init(std::move(looks), worn);
}

void EditorScreenItems::Select(std::string_view id) {
  m_selected = id;
  m_looks.UpdateCurrentItems();
}

static const Registered<EditorScreenItem> registered;

}  // namespace game
