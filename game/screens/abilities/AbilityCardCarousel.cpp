#include "game/screens/abilities/AbilityCardCarousel.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiRect.h"
#include "game/data/abilities/ActiveAbility.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/settings/Vibration.h"
#include "game/foundation/TheGame.h"
#include "game/gui/widgets/scrolling/CustomHorizontalScroller.h"
#include "game/meta/AbilityList.h"
#include "game/meta/IGameModel.h"
#include "game/screens/abilities/AbilityCardView.h"

namespace game {
namespace {

constexpr Vec3 Upwards{0, 1, 0};

Ref<AbilityCardCarousel> instance;

std::vector<Ref<ActiveAbility>> AbilitiesByLevel() {
  std::vector<Ref<ActiveAbility>> abilities;
  const Ref<IAbilitiesData> data = TheGame::ioc().getClass<IAbilitiesData>();
  for (const CS_Ability& known : Model().Abilities().Models) {
    if (const Ref<ActiveAbility> ability = data->GetActiveAbilityByPresetId(known.sid)) abilities.push_back(ability);
  }
  std::ranges::stable_sort(abilities, {}, [](const Ref<ActiveAbility>& ability) { return ability->Level; });
  return abilities;
}

}  // namespace

Ref<AbilityCardCarousel> AbilityCardCarousel::Instance() { return instance; }

void AbilityCardCarousel::Init(Ref<UiRect> picture, Ref<CustomHorizontalScroller> scroller,
                               Ref<ActiveAbility> selectedCard) {
  instance = this;
  m_renderTextureTransform = picture;
  m_scroller = scroller;
  m_scroller->Click += {this, &AbilityCardCarousel::OnClick};
  m_scroller->ScrollToNext += {this, &AbilityCardCarousel::OnNextScroll};
  MakeCards();
  m_currentCard = selectedCard;
  HideAtOnce();
}

void AbilityCardCarousel::MakeCards() {
  const std::vector<Ref<ActiveAbility>> abilities = AbilitiesByLevel();
  if (std::ranges::equal(abilities, m_abilityCards, {}, {}, &AbilityCardView::AbilityModel)) return;
  for (const Ref<AbilityCardView>& card : m_abilityCards) card->Object().Destroy();
  m_abilityCards.clear();
  for (const Ref<ActiveAbility>& ability : abilities) {
    SceneObject& card = SceneObject::Copy(*m_abilityCardPrefab, {.parent = m_cardsParent});
    m_abilityCards.push_back(card.Find<AbilityCardView>());
    m_abilityCards.back()->Init(*ability);
  }
}

void AbilityCardCarousel::Begin(State state) {
  m_currentState = state;
  m_animationStartTime = Clock::Now();
}

void AbilityCardCarousel::Show() {
  Object().SetActive(true);
  Begin(State::Opening);
}

void AbilityCardCarousel::Hide() {
  constexpr float Hasty = 4;
  for (const Ref<AbilityCardView>& card : m_abilityCards) card->SetRotation(false, Hasty);
  Begin(State::Closing);
}

void AbilityCardCarousel::HideAtOnce() {
  m_currentState = State::Hidden;
  SetSelectedCard(m_currentCard);
}

void AbilityCardCarousel::OnFrame() {
  switch (m_currentState) {
    case State::Opening: StepOpening(); break;
    case State::Showing: StepShowing(); break;
    case State::Closing: StepClosing(); break;
    case State::Hidden: break;
  }
  const float radius = m_distanceBetweenCards / m_angleStep;
  m_camera->Object().SetLocalPosition({radius + m_cameraDistance, 0, 0});
}

void AbilityCardCarousel::StepOpening() {
  const auto passed = static_cast<float>(Clock::Now() - m_animationStartTime);
  const float part = m_openingTime > 0 ? std::min(passed / m_openingTime, 1.0f) : 1;
  m_scroller->SetPosition(ScrollOf(IndexOf(m_selectedAbility)));
  for (std::size_t i = 0; i < m_abilityCards.size(); ++i) {
    const float distance = DistanceOf(i);
    const float way = m_abilityCards[i]->AbilityModel() == m_selectedAbility ? 1 : part;
    const Place place = PlaceAt(distance);
    SceneObject& card = m_abilityCards[i]->Object();
    card.SetActive(true);
    card.SetLocalPosition(place.position * way);
    card.SetLocalRotation(Slerp(AngleAxis(180, Upwards), place.rotation, way));
    m_abilityCards[i]->SetFade(FadeAt(distance), 1);
  }
  if (part >= 1) m_currentState = State::Showing;
}

void AbilityCardCarousel::StepShowing() {
  constexpr float ReadableVelocity = 0.1f;
  Ref<AbilityCardView> nearest;
  float nearestDistance = 0;
  for (std::size_t i = 0; i < m_abilityCards.size(); ++i) {
    AbilityCardView& card = *m_abilityCards[i];
    const float distance = DistanceOf(i);
    const Place place = PlaceAt(distance);
    card.Object().SetLocalPosition(place.position);
    card.Object().SetLocalRotation(place.rotation);
    card.SetFade(FadeAt(distance), 1);
    card.SetRotation(card.IsRotated() && std::abs(m_scroller->Velocity()) <= ReadableVelocity, 1);
    if (nearest && std::abs(distance) >= nearestDistance) continue;
    nearest = card;
    nearestDistance = std::abs(distance);
  }
  if (nearest) Follow(*nearest, nearestDistance);
}

void AbilityCardCarousel::Follow(const AbilityCardView& nearest, float distance) {
  const Ref<ActiveAbility> ability = nearest.AbilityModel();
  Select(ability);
  if (m_scroller->IsDragged()) {
    m_lockedCard = nullptr;
  } else {
    m_grabbedCard = ability;
  }
  if ((!m_lockedCard || m_lockedCard == ability) && m_lastCard != ability) {
    m_scroller->SetMagnetPosition(ScrollOf(IndexOf(ability)));
    m_lockedCard = nullptr;
  }
  m_lastCard = ability;
  if (m_scroller->HighVelocity() || distance > m_vibrationThreshold || m_lastVibratedCard == ability) return;
  constexpr int Milliseconds = 10;
  Vibration::Vibrate(Milliseconds);
  m_lastVibratedCard = ability;
}

// Moves the cards away, one side of the ring first.
void AbilityCardCarousel::StepClosing() {
  const auto passed = static_cast<float>(Clock::Now() - m_animationStartTime);
  if (passed >= m_closingTime || m_abilityCards.empty()) return HideAtOnce();
  const auto count = static_cast<float>(m_abilityCards.size());
  const float slot = m_closingTime / count;
  const Vec3 away = m_cardsParent->Position() + m_hideOffset;
  for (std::size_t i = 0; i < m_abilityCards.size(); ++i) {
    const float distance = DistanceOf(i);
    const Place place = PlaceAt(distance);
    const float part = passed / slot - m_cardClosingSpeed * (distance / count + 0.5f);
    SceneObject& card = m_abilityCards[i]->Object();
    card.SetPosition(Lerp(m_cardsParent->ToWorld(place.position), away, part));
    card.SetLocalRotation(Slerp(place.rotation, AngleAxis(90, Upwards), part));
    m_abilityCards[i]->SetFade(FadeAt(distance), 1 - part);
  }
}

void AbilityCardCarousel::SetSelectedCard(Ref<ActiveAbility> card) {
  Select(card);
  if (m_scroller) m_scroller->SetPosition(ScrollOf(IndexOf(card)));
  if (IsOpened()) return;
  m_lastCard = m_lastVibratedCard = card;
  m_lockedCard = nullptr;
  Object().SetActive(false);
}

void AbilityCardCarousel::ApplyCurrentCard() {
  m_currentCard = m_selectedAbility;
  SetSelectedCard(m_currentCard);
}

void AbilityCardCarousel::Select(Ref<ActiveAbility> card) {
  const bool isNew = m_selectedAbility != card;
  m_selectedAbility = card;
  if (isNew) SelectedCardChanged.Raise(card);
}

void AbilityCardCarousel::OnClick(Vec2 pixels) {
  if (!IsShowing() || !m_renderTextureTransform->Contains(pixels)) return;
  const Rect area = m_renderTextureTransform->Area();
  const Ray ray = m_camera->ViewportRay((*m_renderTextureTransform->ToLocal(pixels) - area.min) / area.size);
  const std::optional<RayHit> hit =
      Physics::Cast(ray, Physics::Endless, Layers::GetLayerMasks({"WeaponTextureRenderer"}), Triggers::Report);
  const Ref<AbilityCardView> card = hit ? hit->Object().Find<AbilityCardView>() : nullptr;
  if (!card) return;
  if (card->AbilityModel() == m_selectedAbility) return card->SetRotation(!card->IsRotated(), 1);
  Snap(IndexOf(card->AbilityModel()));
}

// A flick leads to the next card. If the finger has already brought that card to the front, it stays there.
void AbilityCardCarousel::OnNextScroll(float direction) {
  const std::size_t count = m_abilityCards.size();
  if (!IsShowing() || count == 0) return;
  const std::size_t selected = IndexOf(m_selectedAbility);
  const bool isThere = m_selectedAbility != m_grabbedCard;
  Snap(isThere ? selected : (selected + (direction > 0 ? 1 : count - 1)) % count);
}

void AbilityCardCarousel::Snap(std::size_t card) {
  m_lockedCard = m_abilityCards[card]->AbilityModel();
  m_scroller->SetMagnetPosition(ScrollOf(card));
}

std::size_t AbilityCardCarousel::IndexOf(const Ref<ActiveAbility>& ability) const {
  const auto found = std::ranges::find(m_abilityCards, ability, &AbilityCardView::AbilityModel);
  return found == m_abilityCards.end() ? 0 : static_cast<std::size_t>(found - m_abilityCards.begin());
}

float AbilityCardCarousel::ScrollOf(std::size_t card) const {
  return m_abilityCards.empty() ? 0 : static_cast<float>(card) / static_cast<float>(m_abilityCards.size());
}

float AbilityCardCarousel::DistanceOf(std::size_t card) const {
  const float turns = ScrollOf(card) - m_scroller->NormalizedValue;
  return (turns - std::round(turns)) * static_cast<float>(m_abilityCards.size());
}

AbilityCardCarousel::Place AbilityCardCarousel::PlaceAt(float distance) const {
  const float angle = m_angleStep * distance, radius = m_distanceBetweenCards / m_angleStep;
  const Vec3 onRing = radius * Vec3(std::cos(angle), 0, std::sin(angle));
  const float outwards = Lerp(m_selectedCardPositionMultiplier, 1, std::abs(distance));
  return {onRing * outwards, AngleAxis(m_angleMultiplier * distance, Upwards) * LookRotation(onRing)};
}

float AbilityCardCarousel::FadeAt(float distance) const {
  return distance * distance * m_fadeMultiplier / static_cast<float>(m_abilityCards.size());
}

static const Registered<AbilityCardCarousel> registered;

}  // namespace game
