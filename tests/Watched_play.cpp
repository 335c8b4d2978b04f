// The game's own program, and somebody who looks on while it plays by itself.
#include "app/Options.h"
#include "app/Play.h"
#include "tests/watch/Watcher.h"

int main(int count, char** words) {
  const std::optional<Options> options = ReadOptions({words + 1, static_cast<std::size_t>(count - 1)});
  static engine::Global<game::Watcher> watcher;  // its faults are in the log, which is to be clean
  return options && Play(*options, [] { *watcher; }) ? 0 : 1;
}
