#pragma once
#include <cstdint>
#include <map>

#include "engine/core/Math.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

// Turns the window's events into what the hands did, and holds the cursor when the game says so.
class WindowInput {
 public:
  void Take(const SDL_Event&);
  void LetGo();  // all that is held: another window hears when it is lifted
  void Synchronise(SDL_Window*);

 private:
  int FingerOf(std::int64_t id);
  void HoldCursor(SDL_Window*, bool hold);

  Vec2 m_mouse{0};
  bool m_isLocked = false;
  std::map<std::int64_t, int> m_fingers;  // the system's ids, and ours
};

}  // namespace engine
