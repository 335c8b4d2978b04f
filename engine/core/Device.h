#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace engine {

struct Device {  // filled at start; tests and the window overwrite fields
  std::string version, model, system, processor, language = "English", id;
  int memoryMB = 0, graphicsMemoryMB = 0, shaderLevel = 45;
  bool astcTextures = false, charging = true;
  float battery = 1;
  int screenWidth = 1920, screenHeight = 1080;
  float dpi = 160;
  Rect safeArea{{0, 0}, {1920, 1080}};  // never 0
  std::function<void(std::string_view url)> openUrl;
  std::function<void(int milliseconds)> vibrate;  // may be empty
  static Device& Current();
};

}  // namespace engine
