#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace engine {

// The machine and its screen. Filled at first use; the window and tests overwrite some fields.
struct Device {
  std::string version;  // of the game
  std::string model, system, processor;
  std::string language = "English";  // by its English name
  std::string id;                    // the same at every start; it signs the player in, so it never goes to the log
  int memoryMB = 0, graphicsMemoryMB = 0, shaderLevel = 45;
  bool astcTextures = false, charging = true;
  float battery = 1;

  int screenWidth = 1920, screenHeight = 1080;  // always above 0
  float dpi = 160;
  int refreshRate = 0;  // frames a second to which the display limits the game; 0: no limit
  Rect safeArea{{0, 0}, {1920, 1080}};
  bool hasTouchScreen = true, hasKeyboard = true;

  void Open(std::string_view url) const;  // in the player's web browser

  // Either function is empty if the machine can't do what it is for.
  std::function<void(std::string_view url)> openUrl;
  std::function<void(int milliseconds)> vibrate;

  static Device& Current();
};

}  // namespace engine
