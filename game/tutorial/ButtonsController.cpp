#include "game/tutorial/ButtonsController.h"

#include <algorithm>
#include <ranges>

#include "engine/assets/Asset.h"
#include "engine/core/Engine.h"
#include "engine/ui/UiRect.h"
#include "game/tutorial/SpecialButton.h"

namespace game {
namespace {

Global<ButtonsController> instance;

struct ArrowPlace {
  Vec2 tip;    // the arrow's point that touches the button, 0..1 of its rectangle
  float turn;  // degrees
};
constexpr ArrowPlace ArrowPlaces[] = {{{0.5f, 0}, 0}, {{1, 0.5f}, 90}};  // in the order of ArrowTarget

}  // namespace

ButtonsController& ButtonsController::Instance() { return *instance; }

void ButtonsController::AddButtonArrow(std::string_view name, ArrowTarget target) {
  Add({std::string(name), [this, target](SpecialButton& button) { PlaceArrow(button, target); }});
}

void ButtonsController::AddButtonListener(std::string_view name, Delegate<> onClick) {
  Add({std::string(name), [onClick](SpecialButton& button) { button.clicked += onClick; }});
}

void ButtonsController::Add(SetupButton setup) {
  const auto isNamed = [&](const Ref<SpecialButton>& button) { return button->TutorialName == setup.name; };
  const auto last = std::ranges::find_if(m_buttons | std::views::reverse, isNamed);
  if (last != m_buttons.rend()) setup.apply(**last);
  m_setupButtons.push_back(std::move(setup));
}

void ButtonsController::RegisterButton(SpecialButton& button) {
  m_buttons.emplace_back(button);
  for (const SetupButton& setup : m_setupButtons) {
    if (setup.name == button.TutorialName) setup.apply(button);
  }
}

void ButtonsController::UnregisterButton(SpecialButton& button) {
  std::erase(m_buttons, Ref(button));
  const auto arrow = m_arrows.extract(button.Id());
  if (arrow && arrow.mapped()) arrow.mapped()->Destroy();
}

// The arrow's anchor comes to lie on the opposite point of the button.
void ButtonsController::PlaceArrow(SpecialButton& button, ArrowTarget target) {
  const auto [tip, turn] = ArrowPlaces[static_cast<int>(target)];
  const Ref<SceneObject> original = Resources::Load<SceneObject>("Gui/Parts/TutorialArrow");
  SceneObject& arrow = SceneObject::Copy(*original, {.parent = button.Object()});
  arrow.SetLocalRotation(AngleAxis(turn, {0, 0, 1}));
  UiRect& rect = *RectOf(arrow);
  rect.SetAnchors(Vec2(1) - tip, Vec2(1) - tip);
  rect.SetAnchoredPosition(rect.Size() * (rect.Pivot() - tip));
  m_arrows[button.Id()] = arrow;
}

void ButtonsController::ClearCurrentSetups() {
  m_setupButtons.clear();
  for (const auto& [button, arrow] : std::exchange(m_arrows, {})) {
    if (arrow) arrow->Destroy();
  }
}

}  // namespace game
