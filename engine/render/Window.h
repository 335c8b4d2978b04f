#pragma once
#include <string>

namespace engine {

// Where pictures go. Never opened (unit tests, most headless runs): all below works, nothing is drawn.
enum class Output { None, Memory, Window };  // Memory: real pictures without a display
struct Window {
  static void Open(Output, int width = 1280,
                   int height = 720);         // before the first scene; its input then counts in the same frame
  static void Resize(int width, int height);  // unopened too: how tests try other screens
  static std::string Picture();               // the last finished frame, UI included, as PNG; nothing drawn: ""
};

}  // namespace engine
