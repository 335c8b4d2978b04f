#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace engine {

// The machine and its screen. Filled as the engine starts; the window and tests write over fields.
struct Device {
  std::string version;  // of the game
  std::string model, system, processor;
  std::string language = "English";  // by its English name
  std::string id;                    // the same at every start; it signs the player in, so it never goes to the log
  int memoryMB = 0, graphicsMemoryMB = 0, shaderLevel = 45;
  bool astcTextures = false, charging = true;
  float battery = 1;

  int screenWidth = 1920, screenHeight = 1080;  // never 0, like the two below
  float dpi = 160;
  int refreshRate = 0;  // above 0: showing a picture waits for the display, so many times a second
  Rect safeArea{{0, 0}, {1920, 1080}};
  bool hasTouchScreen = true, hasKeyboard = true;

  void Open(std::string_view url) const;  // in the player's web browser

  // Where one of these functions isn't set, nothing happens.
  std::function<void(std::string_view url)> openUrl;
  std::function<void(int milliseconds)> vibrate;

  static Device& Current();
};

}  // namespace engine
