#include <cstdio>
#include <exception>

#include "app/Options.h"
#include "app/Play.h"
#include "app/ScreenPictures.h"

int main(int count, char** words) {
  const std::optional<Options> options = ReadOptions({words + 1, static_cast<std::size_t>(count - 1)});
  if (!options) return 2;
  try {
    const bool isFine = options->picture.empty() ? Play(*options) : DrawScreenPictures(*options);
    return isFine ? 0 : 1;
  } catch (const std::exception& fault) {
    std::fprintf(stderr, "%s\n", fault.what());
    return 1;
  }
}
