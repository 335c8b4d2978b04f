#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What core reads of the content's project.json.
struct Project {
  std::string version;
  std::vector<std::string> scenes, layers, tags;

  static const Project& Current();
  int SceneIndex(std::string_view name) const;  // unknown: -1
};

}  // namespace engine
