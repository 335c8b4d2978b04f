#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/data/IconContainers.h"

namespace engine {
class Animator;
}

namespace game {

class AvatarObject;

void ChooseAvatar(int index);

// The sheet of the profile on which the player chooses one of the owned avatars.
class AvatarDialog : public Tracked {
 public:
  struct Settings {
    Ref<Animator> animator;  // with states "open" and "close"
    Ref<AvatarContainer> avatars;
    Ref<SceneObject> content;  // gets a copy of `prefab` for each avatar
    Ref<SceneObject> prefab;
    Ref<SceneObject> hint;  // tells where more avatars come from
  };
  explicit AvatarDialog(const Settings&);

  bool IsOpened() const { return m_isOpened; }
  void Open();
  void Close();
  void Reset();  // selects the profile's avatar again
  void Save();   // keeps the chosen avatar, and closes
  void SelectAvatar(int index);
  Ref<Sprite> AvatarSprite() const { return m_settings.avatars->At(m_selectedAvatarIndex); }

 private:
  const Settings m_settings;
  std::vector<Ref<AvatarObject>> m_avatarObjects;
  int m_selectedAvatarIndex = 0;
  bool m_isOpened = false;
};

}  // namespace game
