#pragma once
#include <string>

namespace engine {

class Texture;

// Where pictures go. Memory: they are drawn, but no display shows them.
enum class Output { None, Memory, Window };

// The game's window. Where it was never opened (unit tests, most headless runs) everything in this folder works, but
// nothing is drawn.
struct Window {
  // Call it before the first scene: then the game gets input in the frame in which it comes. Without a display or a
  // recent OpenGL an error line says so; the best that works is opened instead, and returned.
  static Output Open(Output, int width = 1280, int height = 720);
  static void Resize(int width, int height);  // works without a window, too: so tests try other screens
  static std::string Picture();               // the last finished frame, UI included, as PNG; nothing drawn: ""
  // Off: nothing is drawn, so frames take less time and Picture() stays as it was. A window that is shown draws anyway.
  static void SetDrawing(bool on);
  static void SetTitle(const std::string&);
  static void Copy(const std::string& text);  // for other programs to paste
  static std::string Copied();                // text copied in any program; if that one hangs, the frame takes a second
  static char SignOf(char key);  // what stands on the player's keyboard where an English one has this capital letter
  static void Show(Texture&);    // shows a finished frame; only the renderer calls it
};

}  // namespace engine
