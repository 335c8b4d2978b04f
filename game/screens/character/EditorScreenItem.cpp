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

void EditorScreenItem::Init(std::string id, const std::string& icon, Clicked clicked) {
  Object().SetActive(true);
  m_bodyPartId = std::move(id);
  m_clicked = std::move(clicked);
  if (!icon.empty()) {
    const Ref<Sprite> picture = TheGame::ioc().getClass<IResourceManager>()->GetResource<Sprite>(icon);
    if (picture) m_iconImage->sprite = picture;
  }
  UpdateUsageView();
  m_selectedOutline->Object().SetActive(IsCurrentlyInUse());
}

bool EditorScreenItem::IsCurrentlyInUse() const {
  const PlayerAppearance& worn = Profile().SkinConfiguration();
  return worn.HelmetId == m_bodyPartId || worn.HeadId == m_bodyPartId || worn.BodyId == m_bodyPartId;
}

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

EditorScreenItems::EditorScreenItems(EditorScreenItem& example) : m_example(example) {
  example.Object().SetActive(false);
}

void EditorScreenItems::Show(const std::vector<const PlayerSkinContainer::IBodyPart*>& parts,
                             const PlayerSkinContainer::IBodyPart& head, const EditorScreenItem::Clicked& clicked) {
  for (const Ref<EditorScreenItem>& item : m_items) item->Object().Destroy();
  m_items.clear();
  for (const PlayerSkinContainer::IBodyPart* part : parts) {
    SceneObject& copy = SceneObject::Copy(m_example->Object(), {.parent = m_example->Object().Parent()});
    m_items.push_back(copy.Find<EditorScreenItem>());
    m_items.back()->Init(part->id, (part->MainObject().empty() ? head : *part).icon, clicked);
  }
}

void EditorScreenItems::Select(std::string_view id) {
  for (const Ref<EditorScreenItem>& item : m_items) item->UpdateView(id);
}

static const Registered<EditorScreenItem> registered;

}  // namespace game
