// The part of ButtonsController that leads the player to buttons: setups, arrows and highlights.
#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/Canvases.h"
#include "game/gui/buttons/ButtonsController.h"
#include "game/gui/buttons/SpecialButton.h"
#include "game/gui/widgets/effects/GuiEffect.h"

namespace game {
namespace {

// Negative angles turn clockwise. Right is number 2, so the arrow turns by -90 degrees, and one
// that pointed down now points left, at the button.
constexpr float ArrowTurn = -45;  // degrees from one ArrowTarget to the next

// The point of the arrow that touches the button, 0..1 of the arrow's rectangle; in the order of ArrowTarget.
constexpr Vec2 ArrowAnchors[] = {{0.5f, 0}, {0, 0}, {0, 0.5f}, {0, 1}, {0.5f, 1}, {1, 1}, {1, 0.5f}, {1, 0}, {0, 0}};

}  // namespace

// With the name "ell", Contains accepts both "sell" and "resell", while Exact accepts neither.
bool ButtonsController::SetupButton::Fits(const SpecialButton& button) const {
  if (params.buttonMatching == TutorialButtonNameMatching::Exact) return button.TutorialName == name;
  return button.TutorialName.find(name) != std::string::npos;
}

// Uses the same token as SetAllButtonsEnabled, so the later of the two calls decides. The lock of
// the whole interface has a token of its own and isn't lifted by enabling a button here.
void ButtonsController::SetButtonEnabled(std::string_view name, bool enabled, const AdditionalParams& params) {
  Add({std::string(name), params,
       [this, enabled](SpecialButton& button) { button.Lock(!enabled, m_tutorialLockToken); }});
}

void ButtonsController::AddButtonArrow(std::string_view name, ArrowTarget target, const AdditionalParams& params) {
  Add({std::string(name), params,
       [this, target, params](SpecialButton& button) { PlaceArrow(button, target, params); }});
}

void ButtonsController::AddButtonMaterial(std::string_view name, const AdditionalParams& params) {
  Add({std::string(name), params, [this](SpecialButton& button) { Highlight(button); }});
}

void ButtonsController::AddButtonListener(std::string_view name, Delegate<> onClick, const AdditionalParams& params) {
  Add({std::string(name), params, [onClick](SpecialButton& button) { button.clicked += onClick; }});
}

void ButtonsController::AddBeforeClickButtonListener(std::string_view name, Delegate<> beforeClick,
                                                     const AdditionalParams& params) {
  Add({std::string(name), params, [beforeClick](SpecialButton& button) { button.AddBeforeClickListner(beforeClick); }});
}

void ButtonsController::Add(SetupButton wish) {
  const auto setup = std::make_shared<const SetupButton>(std::move(wish));
  const Ref<SpecialButton> button = Choose(*setup);
  // A consumable setup that found its button is used up; any other is kept for buttons to come. Of
  // the buttons already there just the chosen one gets it, even if the setup isn't consumable.
  if (!button || !setup->params.consumable) m_setupButtons.push_back(setup);
  if (button) setup->apply(*button);
}

Ref<SpecialButton> ButtonsController::Choose(const SetupButton& setup) const {
  std::vector<Ref<SpecialButton>> candidates = FindVisible(setup.name);
  // FindVisible goes by parts of names, so for an exact match "buy" it may also bring "buyAll",
  // which is dropped here.
  std::erase_if(candidates, [&](const auto& button) { return !setup.Fits(*button); });
  if (candidates.empty()) return nullptr;
  // The candidates keep the order of m_buttons, so the last one is the latest to register.
  if (setup.params.buttonPriority == TutorialButtonOrderPriority::LastAdded) return candidates.back();
  // Compares the names of the scene objects, not TutorialName. Among equal names the one
  // registered first wins.
  return *std::ranges::max_element(candidates, {}, [](const auto& button) { return button->Object().name; });
}

void ButtonsController::TryApplySetupToButton(SpecialButton& button) {
  // Walks a copy, since applying a setup may add or clear setups. The copy's shared pointers also
  // keep each setup alive after it is erased from the member list.
  for (const Setup& setup : std::vector(m_setupButtons)) {
    if (!setup->Fits(button)) continue;
    // Erased before it is applied, so that a button registered in the course of apply can't use it
    // a second time.
    if (setup->params.consumable) std::erase(m_setupButtons, setup);
    setup->apply(button);
  }
}

std::vector<Ref<SpecialButton>> ButtonsController::FindNamed(std::string_view part) const {
  std::vector<Ref<SpecialButton>> found;
  for (const Ref<SpecialButton>& button : m_buttons) {
    // The set is filled at registration, so a button that had no name then isn't found until it
    // registers again with one. A reference whose button is gone is skipped before its id is read.
    const bool isNamed = button && m_namedButtons.contains(button->Id());
    if (isNamed && button->TutorialName.find(part) != std::string::npos) found.push_back(button);
  }
  return found;
}

std::vector<Ref<SpecialButton>> ButtonsController::FindVisible(std::string_view part) const {
  std::vector<Ref<SpecialButton>> found = FindNamed(part);
  std::erase_if(found, [](const auto& button) { return !button->Object().IsActive(); });
  return found;
}

void ButtonsController::RenameButtons(std::string_view oldName, std::string_view newName) {
  for (const Ref<SpecialButton>& button : FindNamed(oldName)) {
    // Renaming "buy" must not touch "buyAll", which FindNamed returns, too. Setups that wait for
    // the new name aren't tried now, but when the button registers the next time.
    if (button->TutorialName == oldName) button->SetButtonName(std::string(newName));
  }
}

void ButtonsController::RemoveButtonArrow(std::string_view name) {
  for (const Ref<SpecialButton>& button : FindVisible(name)) RemoveArrow(button->Id());
}

void ButtonsController::RemoveButtonMaterial(std::string_view name) {
  for (const Ref<SpecialButton>& button : FindVisible(name)) RemoveHighlight(button->Id());
}

void ButtonsController::RemoveButtonListener(std::string_view name, const Delegate<>& onClick) {
  for (const Ref<SpecialButton>& button : FindVisible(name)) {
    CinderLog::Log("Rem l {0}", button->TutorialName);
    button->clicked -= onClick;
  }
}

void ButtonsController::RemoveBeforeClickButtonListener(std::string_view name, const Delegate<>& beforeClick) {
  for (const Ref<SpecialButton>& button : FindNamed(name)) button->RemoveBeforeClickListner(beforeClick);
}

void ButtonsController::SetArrowPrefab(const SceneObject& arrow, float startRotation) {
  m_arrowPrefab = arrow;
  m_arrowStartRotation = startRotation;
}

void ButtonsController::SetArrowContainer(TopCanvas& canvas) { m_arrowsContainer = canvas; }

// Affects the arrows that exist now; one placed later starts out as active as its prefab.
void ButtonsController::SetArrowsVisibility(bool visible) {
  for (const auto& [button, arrow] : m_arrows) {
    if (arrow) arrow->SetActive(visible);
  }
}

// Puts the arrow beside the button, so that they touch. With ArrowTarget::Top the middle of the arrow's lower edge
// meets the middle of the button's upper edge.
void ButtonsController::PlaceArrow(SpecialButton& button, ArrowTarget target, const AdditionalParams& params) {
  // One arrow for each button: without this the entry in m_arrows would be overwritten and the old
  // arrow could no longer be removed.
  RemoveArrow(button.Id());
  // The touching point on the button mirrors that on the arrow: for Right the arrow's (0, 0.5)
  // meets the button's (1, 0.5).
  const Vec2 anchor = ArrowAnchors[static_cast<int>(target)], onButton = Vec2(1) - anchor;
  const UiRect& place = *RectOf(button.Object());
  SceneObject& parent = params.inScene ? button.Object() : m_arrowsContainer->Object();
  SceneObject& arrow = SceneObject::Copy(*m_arrowPrefab, {.parent = parent});
  const float turn = target == ArrowTarget::None ? 0 : ArrowTurn * static_cast<float>(target);
  arrow.SetLocalScale(Vec3(params.scale));
  arrow.SetLocalRotation(AngleAxis(m_arrowStartRotation + turn, {0, 0, 1}));

  UiRect& rect = *RectOf(arrow);
  // Anchored to the touching point itself, the arrow follows the button's size, and its position
  // counts from there, which is why base is zero in this case.
  if (params.inScene) rect.SetAnchors(onButton, onButton);
  const Vec2 base = params.inScene ? Vec2(0) : m_arrowsContainer->LowerLeftOf(place) + place.Size() * onButton;
  // Moves the pivot away from the touching point by its distance to the arrow's anchor. For Right,
  // a 40x20 arrow with its pivot in the middle and scale 2 gets 40 * 0.5 * 2 = 40 to the right and
  // nothing upwards.
  rect.SetAnchoredPosition(base + rect.Size() * (rect.Pivot() - anchor) * params.scale);
  m_arrows[button.Id()] = arrow;
}

void ButtonsController::Highlight(SpecialButton& button) {
  const Ref<Graphic> image = button.target ? button.target : Ref<Graphic>(button.Object().Find<Image>());
  if (!image) return;
  GuiEffect::SetCustomMaterial(image->Object(), m_tutorialMaterialToken, m_selectedButtonMaterial, false);
  // Remembers the image's object rather than the button's, because the material sits there and has
  // to be reset there.
  m_imagesWithMaterials[button.Id()] = image->Object();
}

void ButtonsController::RemoveArrow(std::uint32_t button) {
  const auto found = m_arrows.extract(button);
  // The entry may hold null, as an arrow placed with inScene is a child of its button and can be
  // destroyed along with it.
  if (found && found.mapped()) found.mapped()->Destroy();
}

void ButtonsController::RemoveHighlight(std::uint32_t button) {
  const auto found = m_imagesWithMaterials.extract(button);
  if (found && found.mapped()) GuiEffect::Reset(*found.mapped(), m_tutorialMaterialToken);
}

// Locks and listeners stay on the button. An arrow or highlight whose setup was consumed doesn't
// come back when the button is enabled again.
void ButtonsController::DropButtonEffects(SpecialButton& button) {
  RemoveArrow(button.Id());
  RemoveHighlight(button.Id());
}

// Each removal takes its entry out of the map, which is what ends the loops. Locks and listeners
// that were already applied remain.
void ButtonsController::ClearCurrentSetups() {
  m_setupButtons.clear();
  while (!m_arrows.empty()) RemoveArrow(m_arrows.begin()->first);
  while (!m_imagesWithMaterials.empty()) RemoveHighlight(m_imagesWithMaterials.begin()->first);
}

}  // namespace game
