#pragma once
#include <map>
#include <string>
#include <tuple>

#include "engine/core/Ref.h"

namespace engine {
class SceneObject;
class Widget;
}  // namespace engine

// Comes to every screen without knowing the way: presses every button once, those of new kinds first, and remembers
// where each led, to get back to buttons that are still to be tried.
class Explorer {
 public:
  void PressSomething();

 private:
  struct Button {
    std::string screen;
    std::string kind;  // the same for all rows of a list, and for a persistent view's button on all screens
    int seen;          // `m_look` when the button was found
    int presses = 0;
    int passed = 0;            // presses of known buttons while this one had none: perhaps it can't be pressed
    std::string leadsTo = {};  // the screen that it opened
  };
  using Rank = std::tuple<int, int, int, int>;
  engine::Ref<engine::SceneObject> Choose();
  Button& Remember(const engine::SceneObject&, const std::string& screen, bool isOfScreen);
  Rank RankOf(const engine::Widget&, const Button&, bool isOfScreen) const;
  int StepsToNews(const std::string& screen) const;
  int Boredom(const Button&) const;
  void ForgetAll();
  void PassBy(const std::string& screen);

  std::map<std::string, Button> m_buttons;    // by screen, place and label
  std::map<std::string, unsigned> m_pressed;  // presses of all buttons of a kind
  int m_look = 0;
  Button* m_last = nullptr;
  engine::Ref<engine::SceneObject> m_scrolledTo;  // the button that was brought into view, and is pressed next
};
