// make-content SOURCE OUTPUT: turns what people wrote into what the game reads.
// make-content SOURCE --pictures FOLDER: draws every shape, map and look, for people to judge.
#include <cstdio>
#include <exception>
#include <filesystem>
#include <string_view>

#include "content/make/Build.h"
#include "content/make/Gallery.h"

int main(int count, char** arguments) {
  const std::vector<std::string_view> words(arguments + 1, arguments + count);
  try {
    if (words.size() == 2) return make::Build(words[0], words[1]) ? 0 : 1;
    if (words.size() == 3 && words[1] == "--pictures") return make::DrawGallery(words[0], words[2]) ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  std::fputs("usage: make-content SOURCE OUTPUT\n       make-content SOURCE --pictures FOLDER\n", stderr);
  return 2;
}
