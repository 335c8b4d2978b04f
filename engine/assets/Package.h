#pragma once
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

class Package {  // a ZIP of assets
 public:
  static std::shared_ptr<Package> Open(const std::filesystem::path&);  // bad or missing: null, with an error line
  static std::shared_ptr<Package> FromMemory(std::string bytes);
  const std::vector<std::string>& Names() const;          // "Assets/Bundles/Weapons/N/N_FPS.prefab", in package order
  template <class T> Ref<T> Load(std::string_view name);  // any case; as Resources::Load
  template <class T> std::vector<Ref<T>> LoadAll();
  void Unload(bool destroyObjects);  // true: what was loaded from it reads as none
};
struct PackageCache {  // in the data folder; one version for each address
  static std::optional<std::filesystem::path> Find(std::string_view url, std::string_view md5);
  static bool Store(std::string_view url, std::string_view md5,
                    std::string_view bytes);  // false: bytes don't match md5
};

}  // namespace engine
