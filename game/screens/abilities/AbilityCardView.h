#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Animator;
class CanvasGroup;
class Image;
class SpriteRenderer;
class Text;
}  // namespace engine

namespace game {

struct ActiveAbility;
struct LevelIconsContainer;
struct PlayerDynamicInfo;

// An ability as a card in the scene. The back of the card tells what the ability does.
class AbilityCardView : public Component {
 public:
  void Init(ActiveAbility&);
  Ref<ActiveAbility> AbilityModel() const { return m_ability; }
  bool IsRotated() const { return m_isRotated; }
  void SetRotation(bool toBack, float speed);
  void SetFade(float toDark, float alpha);

  void OnRotation();  // called by the animation, once the card stands on edge

  static void Fields(auto&& field) {
    using T = AbilityCardView;
    field(Names<&T::m_spriteRenderer, &T::m_size, &T::m_fadeColor, &T::m_nameText, &T::m_headerText,
                &T::m_descriptionText, &T::m_animator, &T::m_backCanvasGroup, &T::m_frontCanvasGroup,
                &T::m_levelIconsContainer, &T::m_levelIcon, &T::m_abilityIcon, &T::OnRotation>);
  }

 private:
  void OnPlayerUpdated(const PlayerDynamicInfo&);

  Ref<engine::SpriteRenderer> m_spriteRenderer;
  Vec2 m_size{0};  // pixels to which the card's picture is scaled
  Color m_fadeColor;
  Ref<engine::Text> m_nameText, m_headerText, m_descriptionText;
  Ref<engine::Animator> m_animator;
  Ref<engine::CanvasGroup> m_backCanvasGroup, m_frontCanvasGroup;
  Ref<LevelIconsContainer> m_levelIconsContainer;
  Ref<engine::Image> m_levelIcon, m_abilityIcon;

  Ref<ActiveAbility> m_ability;
  bool m_isRotated = false, m_isClosed = false;
};

}  // namespace game
