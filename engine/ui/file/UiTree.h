#pragma once
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/ui/UiFile.h"
#include "engine/ui/file/UiLines.h"

namespace engine {

// Where something was written: for messages, and to know which elements come from the same use of a piece.
struct UiSpot {
  std::string file;
  int line = 0;
  std::string use;  // where the line's piece is used, like " (used in Gui/Dialogs/SimpleDialog.ui:4)"
  int piece = 0;    // number of the piece's use; 0: the line isn't in a piece
};

struct UiField {
  const TypeInfo::Member* member;
  std::string value;
  UiSpot spot;
};

struct UiPart {
  const TypeInfo* type;
  std::vector<UiField> fields;
  UiSpot spot;
};

// The place of an element as its line gives it. What the line lacks comes from the piece of which the element is made.
struct UiPlacement {
  std::optional<Vec2> corner;  // {0, 0}: the parent's lower left, {1, 1}: its upper right
  std::vector<float> distances;
  std::string size;
  std::optional<Vec2> pivot;

  void AddFrom(const UiPlacement& piece);
};

struct UiElement {
  std::string name;
  std::string boundTo;  // the field that refers to it, in a component of an element above
  UiSpot spot;
  bool isOff = false;
  bool hasUnknown = false;  // one of its components is of no known type
  int times = 1;
  std::string templatePath, layer = "UI", tag;
  std::optional<float> scale, rotation;
  UiPlacement placement;
  std::vector<UiPart> parts;
  std::vector<std::unique_ptr<UiElement>> children;
  UiElement* parent = nullptr;
  UiElement* slot = nullptr;  // the element of a piece that gets the children written where the piece is used
};

using UiNames = std::map<std::string, std::string, std::less<>>;  // $name to value

// What the files in UiPieces declare for all other .ui files.
struct UiKit {
  using Files = std::map<std::string, std::string>;  // name to text
  explicit UiKit(const Files& files);

  struct Piece {
    UiSpot spot;
    std::vector<UiWord> parameters;  // with their defaults
    std::vector<UiLine> lines;
  };
  std::map<std::string, Piece, std::less<>> pieces;
  UiNames lets;
  std::vector<UiProblem> problems;

 private:
  void Read(const std::string& file, std::string_view text);
  bool FillIn(UiWord& word, const UiSpot& spot);
  void Fail(const UiSpot& spot, std::string text);
};

// Reads a .ui file into elements, and puts the kit's pieces in. The kit may go afterwards.
class UiTree {
 public:
  UiTree(std::string_view file, std::string_view text, const UiKit& kit);

  UiElement* Top() { return m_top.children.empty() ? nullptr : m_top.children[0].get(); }
  std::vector<UiProblem> problems;
  void Fail(const UiSpot& spot, std::string text);

 private:
  struct Scope {
    UiSpot spot;
    UiNames names;
    // The pieces in which these lines stand. In the piece X, the word X means the component X, not the piece again.
    std::vector<std::string_view> open;
  };
  // The component or piece to which the next words of the line belong.
  struct Item {
    UiPart* part = nullptr;
    const UiKit::Piece* piece = nullptr;
    std::string_view pieceName;
    std::vector<UiWord> given;
  };

  void AddElements(std::span<const UiLine> lines, UiElement& parent, Scope& scope);
  void AddElement(const UiLine& line, std::span<const UiLine> below, int number, UiElement& parent, Scope& scope);
  void ReadWords(UiElement& element, std::span<const UiWord> words, Scope& scope);
  Item Begin(UiElement& element, std::string_view typeOrPiece, const Scope& scope);
  void PutIn(UiElement& element, const Item& item, const Scope& scope);
  void SetAtRoot(UiElement& made, const Item& item, const UiWord& word, const UiSpot& spot);
  void ReadOwnWord(UiElement& element, const UiWord& word, const UiSpot& spot);
  bool ReadOwnValue(UiElement& element, const UiWord& word);
  void AddField(UiPart& part, const UiWord& word, const UiSpot& spot);
  bool FillIn(UiWord& word, const Scope& scope);

  const UiKit& m_kit;
  int m_uses = 0;
  UiElement m_top;
};

std::optional<std::vector<float>> ReadUiNumbers(std::string_view text);  // "1,2.5"

}  // namespace engine
