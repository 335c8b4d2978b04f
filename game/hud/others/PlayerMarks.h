#pragma once
#include "engine/assets/Record.h"
#include "engine/net/Values.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"
#include "game/meta/PlayerModel.h"

namespace engine {
class Animator;
class CanvasGroup;
class Text;
}  // namespace engine

namespace game {

struct IGamePlayerController;
struct IStuffManager;

// A friend's portrait, in the colour of its health.
class AnimatedAvatarBarController final : public Component {
 public:
  void Init(IGamePlayerController& player);
  void UpdateBar();
  Ref<Image> Avatar() const { return m_avatar; }

  static void Fields(auto&& field) {
    using T = AnimatedAvatarBarController;
    field(Names<&T::m_bar, &T::m_avatar, &T::m_startColor, &T::m_middleColor, &T::m_endColor, &T::m_deathColor,
                &T::m_liveAvatarColor, &T::m_deathAvatarColor, &T::m_deathAnimator>);
  }

 private:
  Ref<Image> m_bar, m_avatar;
  Color m_startColor, m_middleColor, m_endColor, m_deathColor{0, 0, 0, 1}, m_liveAvatarColor, m_deathAvatarColor;
  Ref<Animator> m_deathAnimator;
  Ref<IGamePlayerController> m_player;
  bool m_isDead = false;
};

// What somebody carries; seen through walls on whoever has the most, if that is more than one has.
class PlayerStuffCountView final : public Component {
 public:
  void Init(IGamePlayerController& player);
  Ref<Text> Count() const;  // none: it isn't shown
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = PlayerStuffCountView;
    field(Names<&T::m_group, &T::m_text, &T::m_defaultColor, &T::m_friendColor, &T::m_enemyColor>);
  }

 private:
  bool HasMost(int count) const;

  Ref<CanvasGroup> m_group;
  Ref<Text> m_text;
  Color m_defaultColor, m_friendColor, m_enemyColor;
  Ref<IStuffManager> m_stuffManager;
  Ref<IGamePlayerController> m_player;
};

}  // namespace game
