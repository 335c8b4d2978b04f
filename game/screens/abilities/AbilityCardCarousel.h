#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Camera;
class UiRect;
}  // namespace engine

namespace game {

class AbilityCardView;
class CustomHorizontalScroller;
struct ActiveAbility;

// All abilities as cards on a ring; the nearest card is selected. The ring has a camera of its own, and a dialog shows
// that camera's picture.
class AbilityCardCarousel : public Component {
 public:
  static Ref<AbilityCardCarousel> Instance();  // the one that was initialised last

  // The ring stays hidden until Show. `picture`: where the ring is seen and touched.
  void Init(Ref<UiRect> picture, Ref<CustomHorizontalScroller>, Ref<ActiveAbility> selectedCard);
  void Show();
  void Hide();
  void HideAtOnce();
  bool IsOpened() const { return m_currentState != State::Hidden; }
  bool IsShowing() const { return m_currentState == State::Showing; }

  Event<Ref<ActiveAbility>> SelectedCardChanged;
  Ref<ActiveAbility> SelectedCard() const { return m_selectedAbility; }
  void SetSelectedCard(Ref<ActiveAbility>);
  // The equipped card. Hiding the ring selects it again.
  Ref<ActiveAbility> CurrentCard() const { return m_currentCard; }
  void ApplyCurrentCard();

  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = AbilityCardCarousel;
    field(Names<&T::m_abilityCardPrefab, &T::m_camera, &T::m_cardsParent, &T::m_cameraDistance, &T::m_angleStep,
                &T::m_distanceBetweenCards, &T::m_angleMultiplier, &T::m_selectedCardPositionMultiplier,
                &T::m_fadeMultiplier, &T::m_vibrationThreshold>);
    field(Names<&T::m_openingTime, &T::m_closingTime, &T::m_hideOffset, &T::m_cardClosingSpeed>);
  }

 private:
  enum class State { Opening, Showing, Closing, Hidden };
  struct Place {
    Vec3 position{0};  // relative to the cards' parent
    Quat rotation{1, 0, 0, 0};
  };

  void MakeCards();
  void Begin(State);
  void StepOpening();
  void StepShowing();
  void StepClosing();
  void Select(Ref<ActiveAbility>);
  void Snap(std::size_t card);
  void Follow(const AbilityCardView& nearest, float distance);
  void OnClick(Vec2 pixels);
  void OnNextScroll(float direction);
  std::size_t IndexOf(const Ref<ActiveAbility>&) const;  // unknown: 0
  float ScrollOf(std::size_t card) const;
  float DistanceOf(std::size_t card) const;  // in cards, the short way round the ring
  Place PlaceAt(float distance) const;
  float FadeAt(float distance) const;

  Ref<SceneObject> m_abilityCardPrefab, m_cardsParent;
  Ref<Camera> m_camera;
  float m_cameraDistance = 1;
  float m_angleStep = 1;             // radians between neighbours
  float m_distanceBetweenCards = 1;  // along the ring
  float m_angleMultiplier = 0;       // degrees that a card is turned for each place between it and the front
  float m_selectedCardPositionMultiplier = 1.6f, m_fadeMultiplier = 1, m_vibrationThreshold = 0.3f;
  float m_openingTime = 0.2f, m_closingTime = 0.2f;
  Vec3 m_hideOffset{0};
  float m_cardClosingSpeed = 7;

  std::vector<Ref<AbilityCardView>> m_abilityCards;
  Ref<CustomHorizontalScroller> m_scroller;
  Ref<UiRect> m_renderTextureTransform;
  Ref<ActiveAbility> m_selectedAbility, m_currentCard;
  Ref<ActiveAbility> m_lastCard, m_lastVibratedCard;
  Ref<ActiveAbility> m_grabbedCard;  // the card that was in front when the finger landed
  Ref<ActiveAbility> m_lockedCard;   // the card on its way to the front
  State m_currentState = State::Hidden;
  double m_animationStartTime = 0;
};

}  // namespace game
