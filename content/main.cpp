// content-make SOURCE OUTPUT: turns what people wrote into what the game reads.
// content-make SOURCE --pictures FOLDER: draws every shape, map and look, for people to judge.
#include <cstdio>
#include <filesystem>
#include <string_view>

#include "content/make/Build.h"
#include "content/make/Gallery.h"

int main(int count, char** arguments) {
  const std::vector<std::string_view> words(arguments + 1, arguments + count);
  if (words.size() == 2) return make::Build(words[0], words[1]) ? 0 : 1;
  if (words.size() == 3 && words[1] == "--pictures") return make::DrawGallery(words[0], words[2]) ? 0 : 1;
  std::fputs("usage: content-make SOURCE OUTPUT\n       content-make SOURCE --pictures FOLDER\n", stderr);
  return 2;
}
