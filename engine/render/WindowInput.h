#pragma once
#include <cstdint>
#include <map>

#include "engine/core/Math.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

// Hands the window's events on to Input, and holds the cursor while Input::cursorLocked or cursorFenced is set.
class WindowInput {
 public:
  void Take(const SDL_Event&);
  void LetGo();  // releases all keys and fingers, since another window may hear when they are lifted
  void Synchronise(SDL_Window*);

 private:
  int FingerOf(std::int64_t id);
  void FindCursor(SDL_Window*);

  Vec2 m_mouse{0};
  bool m_isLocked = false;
  std::map<std::int64_t, int> m_fingers;  // from the system's ids to ours
};

}  // namespace engine
