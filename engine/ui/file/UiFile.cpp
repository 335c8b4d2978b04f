#include "engine/ui/UiFile.h"

#include <algorithm>
#include <set>

#include "engine/assets/files/BuiltInFiles.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/ui/file/UiDocument.h"

namespace engine {
namespace {

UiKit ReadKit() {
  const BuiltInFiles files;
  UiKit::Files pieces;
  for (const std::string& file : files.FilesBelow(UiPieces)) pieces[file] = files.Read(file).value_or("");
  return UiKit(pieces);
}

struct LoadedKit : UiKit {
  LoadedKit() : UiKit(ReadKit()) {}
};
Global<LoadedKit> loaded;

// Turns a .ui file into the document of a template. What can't be understood is left out, and reported.
Json ToTemplate(std::string_view path, std::string_view text) {
  UiTree tree(std::string(path) + ".ui", text, *loaded);
  Json document = UiDocument(tree, UiDocument::Purpose::Load).Make();
  for (const UiProblem& problem : tree.problems) Log::Error(problem.Text());
  return document;
}

const DocumentFormat format("ui", ToTemplate);

}  // namespace

std::vector<UiProblem> CheckUi(std::string_view path) {
  const BuiltInFiles files;
  std::vector<std::string> paths{std::string(path)};
  if (path.empty()) {
    paths = files.FilesBelow("");
    std::erase_if(paths, [](const std::string& file) { return !file.ends_with(".ui"); });
  }
  const UiKit kit = ReadKit();
  std::vector<UiProblem> problems;
  std::set<std::string> told;  // a fault in a piece is found at each use of it, but told once
  for (const std::string& file : paths) {
    const std::optional<std::string> text = files.Read(file);
    if (!text) {
      problems.push_back({file, 0, "there is no such file"});
      continue;
    }
    UiTree tree(file, *text, kit);
    UiDocument(tree, UiDocument::Purpose::Check).Make();
    std::ranges::stable_sort(tree.problems, {},
                             [&](const UiProblem& problem) { return std::pair(problem.file != file, problem.line); });
    for (UiProblem& problem : tree.problems) {
      const std::string place = problem.file + ":" + std::to_string(problem.line) + problem.text;
      if (told.insert(place).second) problems.push_back(std::move(problem));
    }
  }
  return problems;
}

}  // namespace engine
