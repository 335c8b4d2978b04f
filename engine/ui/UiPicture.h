#pragma once
#include <filesystem>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

struct UiPictureSettings {
  std::filesystem::path folder = "pictures";
  std::vector<Vec2> screens{{1280, 720}, {1600, 720}, {2560, 720}, {960, 720}};  // 16:9, 20:9, 32:9 and 4:3
  bool boxes = false;  // with the rectangles and names of all elements
  bool saves = true;   // false: only looks for faults, and needs no window
};

// Draws screens from their .ui files, without running the game's code. `name` is one screen, like "SimpleDialog", in
// whatever folder it is; or "all", which adds a picture of all screens side by side. Prints what CheckUi and
// CheckLayout find, and returns the number of faults. To save pictures it needs an open Window: Output::Memory
// suffices.
int DrawUiPictures(std::string_view name, const UiPictureSettings& settings = {});

}  // namespace engine
