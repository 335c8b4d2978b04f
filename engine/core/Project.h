#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What the engine reads of the content's project.json.
struct Project {
  std::string name, version;
  std::vector<std::string> scenes, layers;
  std::map<std::string, std::string> aliases;  // from a resource's second name to its path
  std::string pipeline;                        // the resource that says how cameras are drawn; "": the plain pipeline
  std::vector<std::string> quality{"low", "medium", "high"};

  static const Project& Current();
  int SceneIndex(std::string_view name) const;  // unknown: -1
};

}  // namespace engine
