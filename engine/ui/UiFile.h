#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class UiRect;
// .ui files (see Data formats); templates load from them through core's Resources
struct UiProblem {
  std::string file;
  int line = 0;
  std::string text;
};
std::vector<UiProblem> CheckUi(std::string_view path = {});  // one file; none: every .ui file in content/
std::vector<UiProblem> CheckLayout(
    const UiRect& root);  // after layout: text that doesn't fit, widgets off the screen, covered or of no size

}  // namespace engine
