// make-content SOURCE OUTPUT: turns what people wrote into what the game reads.
// make-content SOURCE --tactics: tells how battle maps play, for whoever draws them.
#include <cstdio>
#include <exception>
#include <string_view>

#include "content/make/Build.h"
#include "content/make/Tactics.h"

int main(int count, char** arguments) {
  const std::vector<std::string_view> words(arguments + 1, arguments + count);
  try {
    if (words.size() == 2 && words[1] == "--tactics") {
      make::TellTactics(make::ReadSources(words[0]));
      return 0;
    }
    if (words.size() == 2 && !words[1].starts_with('-')) return make::Build(words[0], words[1]) ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  std::fputs("usage: make-content SOURCE OUTPUT\n       make-content SOURCE --tactics\n", stderr);
  return 2;
}
