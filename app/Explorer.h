#pragma once
#include <map>
#include <string>
#include <tuple>

#include "engine/core/Ref.h"

namespace engine {
class SceneObject;
class Widget;
}  // namespace engine

// Somebody who knows no way and comes to every screen: presses everything once, the newest first, and remembers where
// it led, to get back to what is still to be tried.
class Explorer {
 public:
  void PressSomething();

 private:
  struct Button {
    std::string screen;
    int seen;  // at which look first
    int presses = 0;
    std::string leadsTo = {};  // another screen
  };
  using Rank = std::tuple<int, int, int, int>;
  engine::Ref<engine::SceneObject> Choose();
  Rank RankOf(const engine::Widget&, const Button&, bool isOfScreen) const;
  int StepsToNews(const std::string& screen) const;

  std::map<std::string, Button> m_buttons;  // by screen, path and label
  int m_look = 0;
  Button* m_last = nullptr;
  engine::Ref<engine::SceneObject> m_scrolledTo;  // and will be pressed next
};
