#include "game/screens/profile/AvatarDialog.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Widgets.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/server/Request.h"

namespace game {
namespace {

bool IsOwned(int avatar) {
  const auto* row = FindBy(Model().GameConfig().skin_avatar, std::to_string(avatar), &RemoteCharacterSkin::sid);
  return row && std::ranges::count(Profile().PlayerDynamicInfo().Avatars, row->id) > 0;
}

}  // namespace

// One avatar to choose from.
class AvatarObject : public Component {
 public:
  void Init(Ref<engine::Sprite> avatar, int id, std::function<void()> clicked) {
    m_image->sprite = avatar;
    m_id = id;
    Object().Find<engine::Button>()->clicked += {this, std::move(clicked)};
  }
  void SetSelected(bool selected) { m_selectedImage->SetActive(selected); }
  int Id() const { return m_id; }

  static void Fields(auto&& field) { field(Names<&AvatarObject::m_image, &AvatarObject::m_selectedImage>); }

 private:
  Ref<Image> m_image;
  Ref<SceneObject> m_selectedImage;
  int m_id = 0;
};
static const Registered<AvatarObject> registered;

void ChooseAvatar(int index) {
  Profile().SetAvatarIndex(index);
  ClientServerController::Request().Player_Update(ClientServerCommands::player_set_avatar, index);
}

AvatarDialog::AvatarDialog(const Settings& settings) : m_settings(settings) {
  for (int avatar = 0; avatar < static_cast<int>(settings.avatars->avatars.size()); ++avatar) {
    if (!IsOwned(avatar)) continue;
    SceneObject& copy = SceneObject::Copy(*settings.prefab, {.parent = settings.content});
    m_avatarObjects.push_back(copy.Find<AvatarObject>());
    m_avatarObjects.back()->Init(settings.avatars->At(avatar), avatar, [this, avatar] { SelectAvatar(avatar); });
  }
  settings.hint->SetActive(m_avatarObjects.size() < settings.avatars->avatars.size());
  if (!m_avatarObjects.empty()) Reset();
}

void AvatarDialog::SelectAvatar(int index) {
  m_selectedAvatarIndex = index;
  for (const Ref<AvatarObject>& avatar : m_avatarObjects) avatar->SetSelected(avatar->Id() == index);
}

void AvatarDialog::Reset() { SelectAvatar(Profile().AvatarIndex()); }

void AvatarDialog::Open() {
  if (!std::exchange(m_isOpened, true)) m_settings.animator->Play("open");
}

void AvatarDialog::Close() {
  if (std::exchange(m_isOpened, false)) m_settings.animator->Play("close");
}

void AvatarDialog::Save() {
  ChooseAvatar(m_selectedAvatarIndex);
  Close();
}

}  // namespace game
