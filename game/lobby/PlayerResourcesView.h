#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/data/IconContainers.h"
#include "game/meta/PlayerState.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

class FlyingIcon;

// Experience and money. Follows the profile until EnableUpdate(false).
class PlayerResourcesView : public Component {
 public:
  void Init();
  void EnableUpdate(bool);
  void SetResources(const PlayerResources&);
  void ModifyResources(const PlayerResources& delta);
  void FlyCoinsIn(Vec3 from);  // only the picture: SetResources changes the number

  static void Fields(auto&& field) {
    using T = PlayerResourcesView;
    field(Names<&T::m_labelExp, &T::m_labelSoft, &T::m_labelHard, &T::m_iconExp, &T::m_iconSoft, &T::m_iconHard,
                &T::m_flyingCoin>,
          Optional);
    field(Names<&T::m_iconContainer>);
  }

 private:
  Routine FlyIn(Vec3 from);

  Ref<Text> m_labelExp, m_labelSoft, m_labelHard;
  Ref<Image> m_iconExp, m_iconSoft, m_iconHard;
  Ref<ResourceIconContainer> m_iconContainer;
  Ref<FlyingIcon> m_flyingCoin;  // template
  PlayerResources m_currentResources;
  bool m_updateEnabled = false;
};

}  // namespace game
