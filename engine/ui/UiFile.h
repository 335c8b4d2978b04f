#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class UiRect;

constexpr std::string_view UiPieces = "Gui/Pieces/";  // the folder of files with pieces

// Screens are written as .ui files, one line for each element; Resources loads them as templates:
//
//   SimpleDialog View SimpleDialog defaultSize=930,710
//     @mainFrame center 930x710 Panel
//       @_title top 110,34 *x70 Title "error_title"
//       @_okButton bottom 0,40 Button "ok_button" clicked=OnOk
//
// A line has, in this order:
// - the element's name. An @ before it: the nearest component above with a field of this name refers to the element
// - the corner, edge or middle of the parent to which it keeps; its distance from there inwards; its size
// - its components and pieces, each followed by its fields
//
// Pieces are the common look, and stand in files of their own. The README beside this file tells all words.

// A fault in a .ui file. If CheckLayout has found it, `file` is the path of the object, and `line` is 0.
struct UiProblem {
  std::string file;
  int line = 0;
  std::string text;
  std::string use = {};  // for a problem in a piece: " (used in Gui/Dialogs/SimpleDialog.ui:4)"

  std::string Text() const { return file + ":" + std::to_string(line) + ": " + text + use; }
};

// Finds what is wrong in one file, "Gui/Dialogs/SimpleDialog.ui"; without a path in every .ui file.
std::vector<UiProblem> CheckUi(std::string_view path = {});

// Call it after a frame. Finds text that doesn't fit or lies over another, groups too small for their members, and
// widgets off the screen, covered or of no size.
std::vector<UiProblem> CheckLayout(const UiRect& root);

}  // namespace engine
