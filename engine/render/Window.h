#pragma once
#include <string>

namespace engine {

class Texture;

// Where pictures go. Memory: real pictures without a display.
enum class Output { None, Memory, Window };

// Never opened (unit tests, most headless runs): everything in this folder works, and nothing is drawn.
struct Window {
  // Before the first scene; its input then counts in the same frame. Without a display or a recent OpenGL an error line
  // says so, and the best that works is opened instead and returned.
  static Output Open(Output, int width = 1280, int height = 720);
  static void Resize(int width, int height);  // unopened too: how tests try other screens
  static std::string Picture();               // the last finished frame, UI included, as PNG; nothing drawn: ""
  static void SetDrawing(bool on);            // off: frames take no time, and leave the picture as it was
  static void SetTitle(const std::string&);
  static void Copy(const std::string& text);  // for other programs to paste
  static std::string Copied();                // by whichever program; one that hangs holds up the frame for a second
  static void Show(Texture&);                 // a frame; the renderer calls it
};

}  // namespace engine
