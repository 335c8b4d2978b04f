#include "app/Explorer.h"

#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/TheGame.h"
#include "game/gui/GuiController.h"

namespace {

using engine::SceneObject;

// The front one. What is always there doesn't change where one is.
engine::Ref<game::GuiControllerBase> CurrentScreen() {
  game::IIoC& services = game::TheGame::ioc();
  if (!services.containClass<game::IGuiManager>()) return nullptr;
  engine::Ref<game::GuiControllerBase> screen;
  for (const auto& view : services.getClass<game::IGuiManager>()->GetAll<game::GuiControllerBase>()) {
    if (view->DisplayMode() != game::DisplayMode::Persistent) screen = view;
  }
  return screen;
}

std::string LabelOf(const SceneObject& button) {
  const auto text = button.FindInChildren<engine::Text>();
  return text ? text->text : "";
}

// An open list lies in front.
int OrderOf(const SceneObject& button) {
  for (engine::Ref<SceneObject> above = button.Parent(); above; above = above->Parent()) {
    if (const auto canvas = above->Find<engine::Canvas>(); canvas && canvas->overrideSorting)
      return canvas->sortingOrder;
  }
  return 0;
}

bool LeadsBack(const SceneObject& button) {
  constexpr std::string_view Names[] = {"close", "_closeButton", "cancel"};
  return std::ranges::count(Names, button.name) > 0;
}

// The list in which it is out of sight.
engine::Ref<engine::ScrollView> ListThatHides(const SceneObject& button) {
  for (engine::Ref<SceneObject> above = button.Parent(); above; above = above->Parent()) {
    const auto list = above->Find<engine::ScrollView>();
    if (list && list->IsActiveAndEnabled() && engine::CanTap(*above)) return list;
  }
  return nullptr;
}

void ScrollTo(const SceneObject& button, engine::ScrollView& list) {
  const engine::Rect area = list.content->Area();
  list.SetPosition((engine::Vec2(list.content->Object().ToLocal(button.Position())) - area.min) / area.size);
}

}  // namespace

int Explorer::StepsToNews(const std::string& screen) const {
  std::vector<std::string> screens{screen};
  std::vector<int> steps{0};
  for (std::size_t i = 0; i < screens.size(); ++i) {
    for (const auto& [name, button] : m_buttons) {
      if (button.screen != screens[i]) continue;
      if (button.presses == 0) return steps[i];
      if (button.leadsTo.empty() || std::ranges::count(screens, button.leadsTo) > 0) continue;
      screens.push_back(button.leadsTo);
      steps.push_back(steps[i] + 1);
    }
  }
  return static_cast<int>(screens.size());
}

// The lowest comes first: what is new on this screen, then the way to other news, then the way back.
Explorer::Rank Explorer::RankOf(const engine::Widget& widget, const Button& button, bool isOfScreen) const {
  const SceneObject& object = widget.Object();
  const int steps = button.presses > 0                 ? button.presses + StepsToNews(button.leadsTo)
                    : isOfScreen && !LeadsBack(object) ? 0
                                                       : 3;
  return {steps, -OrderOf(object), -button.seen, dynamic_cast<const engine::Button*>(&widget) ? 0 : 1};
}

engine::Ref<SceneObject> Explorer::Choose() {
  const auto view = CurrentScreen();
  const std::string screen(view ? engine::NameOf(*view) : "");
  if (m_last && screen != m_last->screen) m_last->leadsTo = screen;
  ++m_look;
  engine::Ref<SceneObject> choice;
  Rank best;
  for (const engine::Ref<engine::Widget>& widget : engine::Scenes::FindAll<engine::Widget>()) {
    if (!dynamic_cast<engine::PointerClick*>(widget.Get()) || !widget->IsInteractable()) continue;
    const SceneObject& object = widget->Object();
    const std::string name = screen + " " + object.Path() + " " + LabelOf(object);
    Button& button = m_buttons.try_emplace(name, screen, m_look).first->second;
    if (button.presses > 0 && button.leadsTo.empty()) continue;
    const Rank rank = RankOf(*widget, button, view && object.IsAtOrBelow(view->Object()));
    if ((choice && rank >= best) || !(engine::CanTap(object) || ListThatHides(object))) continue;
    best = rank;
    choice = widget->Object();
    m_last = &button;
  }
  return choice;
}

void Explorer::PressSomething() {
  engine::Ref<SceneObject> button = std::exchange(m_scrolledTo, nullptr);
  if (!button || !engine::CanTap(*button)) {
    button = Choose();
    if (!button) return;
    ++m_last->presses;
  }
  if (engine::CanTap(*button)) return engine::Tap(*button);
  ScrollTo(*button, *ListThatHides(*button));
  m_scrolledTo = button;
}
