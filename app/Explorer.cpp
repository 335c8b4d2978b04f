#include "app/Explorer.h"

#include <algorithm>
#include <bit>

#include "engine/ui/Canvas.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/TheGame.h"
#include "game/gui/GuiController.h"

namespace {

using engine::SceneObject;

constexpr int NothingNew = 1000;  // counts as the steps to a new button where no way leads to one
// A button that opened nothing counts as so many steps away for each time it was pressed: others come first.
constexpr int RetryAfter = 8;

// All open screens, from the lowest to the topmost. Persistent views are left out: these are there on every screen.
std::vector<engine::Ref<game::GuiControllerBase>> OpenScreens() {
  game::IIoC& services = game::TheGame::ioc();
  if (!services.containClass<game::IGuiManager>()) return {};
  auto screens = services.getClass<game::IGuiManager>()->GetAll<game::GuiControllerBase>();
  std::erase_if(screens, [](const auto& view) { return view->DisplayMode() == game::DisplayMode::Persistent; });
  return screens;
}

// The text on the button, which tells what it does now: "Buy", "Equip".
std::string LabelOf(const SceneObject& button) {
  const auto text = button.FindInChildren<engine::Text>();
  return text ? text->text : "";
}

// The names from the button up to its screen, each with its place among its siblings: a list's rows are named alike.
std::string PlaceOf(const SceneObject& button) {
  std::string place;
  for (const SceneObject* at = &button; at->Parent() && at->Parent()->Parent(); at = at->Parent().Get()) {
    place += at->name + std::to_string(at->SiblingIndex()) + "/";
  }
  return place;
}

// The sorting order of the canvas that draws the button: an open drop-down list lies in front of all others.
int OrderOf(const SceneObject& button) {
  for (engine::Ref<SceneObject> above = button.Parent(); above; above = above->Parent()) {
    if (const auto canvas = above->Find<engine::Canvas>(); canvas && canvas->overrideSorting)
      return canvas->sortingOrder;
  }
  return 0;
}

bool IsInReach(const engine::Widget& widget) {
  return dynamic_cast<const engine::PointerClick*>(&widget) && widget.IsInteractable() &&
         (engine::CanTap(widget.Object()) || engine::CanScrollTo(widget.Object()));
}

std::string KindOf(const SceneObject& button, const std::string& screen) {
  return screen + " " + button.name.substr(0, button.name.find_last_not_of("0123456789") + 1);
}

bool LeadsBack(const SceneObject& button) {
  constexpr std::string_view Names[] = {"close", "_closeButton", "cancel", "_backButton"};
  return std::ranges::count(Names, button.name) > 0;
}

}  // namespace

// Steps that are added to the way to a new button: more if buttons of its kind were pressed often.
int Explorer::Boredom(const Button& button) const {
  const auto pressed = m_pressed.find(button.kind);
  return pressed == m_pressed.end() ? 0 : std::bit_width(pressed->second) / 2;
}

// Presses from `screen` to the nearest new button, plus its Boredom() and `passed`.
int Explorer::StepsToNews(const std::string& screen) const {
  std::vector<std::string> screens{screen};
  std::vector<int> steps{0};
  int nearest = NothingNew;
  for (std::size_t i = 0; i < screens.size(); ++i) {
    for (const auto& [name, button] : m_buttons) {
      if (button.screen != screens[i]) continue;
      if (button.presses == 0) nearest = std::min(nearest, steps[i] + button.passed + Boredom(button));
      if (button.leadsTo.empty() || std::ranges::count(screens, button.leadsTo) > 0) continue;
      screens.push_back(button.leadsTo);
      steps.push_back(steps[i] + 1);
    }
  }
  return nearest;
}

// The button with the lowest rank is pressed first: a new one, then one that leads to new ones, then the way back.
Explorer::Rank Explorer::RankOf(const engine::Widget& widget, const Button& button, bool isOfScreen) const {
  const SceneObject& object = widget.Object();
  const bool hasDoneNothing = button.presses > 0 && button.leadsTo.empty();
  const int steps = hasDoneNothing       ? RetryAfter * button.presses
                    : button.presses > 0 ? button.presses + StepsToNews(button.leadsTo)
                    : LeadsBack(object)  ? 3
                                         : Boredom(button) + (isOfScreen ? 0 : 3);
  return {steps, -OrderOf(object), -button.seen, dynamic_cast<const engine::Button*>(&widget) ? 0 : 1};
}

Explorer::Button& Explorer::Remember(const SceneObject& object, const std::string& screen, bool isOfScreen) {
  const std::string front = isOfScreen ? screen.substr(screen.rfind('/') + 1) : "";
  const std::string label = isOfScreen ? LabelOf(object) : "";
  const std::string id = screen + " " + PlaceOf(object) + " " + label;
  return m_buttons.try_emplace(id, screen, KindOf(object, front), m_look).first->second;
}

engine::Ref<SceneObject> Explorer::Choose() {
  const auto screens = OpenScreens();
  // Names all open screens, the lowest first: where a way back leads depends on those below.
  std::string screen;
  for (const auto& open : screens) screen += "/" + std::string(engine::NameOf(*open));
  if (m_last && screen != m_last->screen) m_last->leadsTo = screen;
  ++m_look;
  engine::Ref<SceneObject> choice;
  Rank best;
  for (const engine::Ref<engine::Widget>& widget : engine::Scenes::FindAll<engine::Widget>()) {
    const SceneObject& object = widget->Object();
    if (!IsInReach(*widget)) continue;
    const bool isOfScreen = !screens.empty() && object.IsAtOrBelow(screens.back()->Object());
    Button& button = Remember(object, screen, isOfScreen);
    const Rank rank = RankOf(*widget, button, isOfScreen);
    if (choice && rank >= best) continue;
    best = rank;
    choice = widget->Object();
    m_last = &button;
  }
  if (!choice || std::get<0>(best) < NothingNew) return choice;
  ForgetAll();
  return nullptr;
}

// Once everything has been pressed the explorer begins anew: by now it may have the money for what was refused.
void Explorer::ForgetAll() {
  m_buttons.clear();
  m_last = nullptr;
}

void Explorer::PassBy(const std::string& screen) {
  for (auto& [name, button] : m_buttons) {
    if (button.screen == screen && button.presses == 0) ++button.passed;
  }
}

void Explorer::PressSomething() {
  engine::Ref<SceneObject> button = std::exchange(m_scrolledTo, nullptr);
  if (!button || !engine::CanTap(*button)) {
    button = Choose();
    if (!button) return;
    if (m_last->presses > 0) PassBy(m_last->screen);
    ++m_last->presses;
    ++m_pressed[m_last->kind];
  }
  if (engine::CanTap(*button)) return engine::Tap(*button);
  engine::ScrollTo(*button);
  m_scrolledTo = button;
}
