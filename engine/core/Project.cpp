/*
 * Loads project.json from the content folder into one shared Project and answers lookups of scenes
 * and layers by name or index. A scene's or layer's index is its place in the list in that file,
 * so reordering a list there changes the numbers.
 */
#include "engine/core/Project.h"

#include <algorithm>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"

namespace engine {

namespace {

// Is a Project itself, so the constructor can read the file straight into its own fields. A file
// that can't be read leaves the defaults without an error; only damaged text is logged.
struct LoadedProject : Project {
  LoadedProject() {
    const std::filesystem::path path = Folders::Content() / "project.json";
    const std::optional<std::string> text = ReadFile(path);
    if (text && !ReadJson<Project>(*text, *this)) Log::Error(path.string() + " is damaged: no layers, no scenes");
  }
};
Global<LoadedProject> project;

// Gives the first match if a name occurs twice, and -1 if there is none.
int IndexOf(const std::vector<std::string>& names, std::string_view name) {
  const auto found = std::find(names.begin(), names.end(), name);
  return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

}  // namespace

const Project& Project::Current() { return *project; }

int Project::SceneIndex(std::string_view name) const { return IndexOf(scenes, name); }

int Layers::Index(std::string_view name) { return IndexOf(project->layers, name); }

// The view points into the loaded project's own string.
std::string_view Layers::Name(int index) {
  if (index < 0 || index >= std::ssize(project->layers)) return "";
  return project->layers[static_cast<std::size_t>(index)];
}

LayerMask Layers::GetLayerMasks(std::initializer_list<std::string_view> names) {
  LayerMask mask;
  // Each layer is one bit: layers 3 and 5 give 8 | 32 = 40.
  for (const std::string_view name : names) mask.bits |= 1u << (Index(name) & 31);
  return mask;
}

}  // namespace engine
