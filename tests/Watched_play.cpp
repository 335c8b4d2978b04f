// The game's own program, with a Watcher that looks on while it plays by itself.
#include "app/Options.h"
#include "app/Play.h"
#include "tests/watch/Watcher.h"

int main(int count, char** words) {
  const std::optional<Options> options = ReadOptions({words + 1, static_cast<std::size_t>(count - 1)});
  static engine::Global<game::Watcher> watcher;  // logs what it finds as errors: then Play returns false
  return options && Play(*options, [] { *watcher; }) ? 0 : 1;
}
