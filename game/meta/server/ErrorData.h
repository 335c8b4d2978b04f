#pragma once
#include <functional>
#include <string>
#include "game/foundation/Game.h"

namespace game {

// An error to show, raised on the broadcaster: what the player reads, and what happens afterwards.
struct ErrorData {
  std::string Title;              // a key or a text; with a countdown "{0}" is the time left
  int Seconds = 0;                // length of the countdown; 0: there is none
  std::function<void()> Handler;  // called once the dialog is done; empty: the game connects again
};

struct IErrorListener {
  virtual ~IErrorListener() = default;
  virtual void init() = 0;
};

}  // namespace game
