#pragma once
#include <map>
#include <string>
#include <tuple>

#include "engine/core/Ref.h"

namespace engine {
class SceneObject;
class Widget;
}  // namespace engine

// Somebody who knows no way and comes to every screen: presses everything once, first what is like nothing he has pressed
// yet, and remembers where it led, to get back to what is still to be tried.
class Explorer {
 public:
  void PressSomething();

 private:
  struct Button {
    std::string screen;
    std::string kind;  // rows of a list, and the bar's buttons on all screens, are alike
    int seen;          // number of the look that found it
    int presses = 0;
    int passed = 0;            // how often the explorer left the screen before its turn: perhaps it can't be pressed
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

  std::map<std::string, Button> m_buttons;    // by screen and place
  std::map<std::string, unsigned> m_pressed;  // how often, by kind
  int m_look = 0;
  Button* m_last = nullptr;
  engine::Ref<engine::SceneObject> m_scrolledTo;  // the button that was brought into view, and is pressed next
};
