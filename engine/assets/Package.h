#pragma once
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"

namespace engine {

class AssetStore;

// A ZIP of assets, laid out like the built-in folder below "Assets/Bundles/". While it is open, documents also find its
// assets.
class Package {
 public:
  // Null: missing, damaged or unsafe, with an error line.
  static std::shared_ptr<Package> Open(const std::filesystem::path& path);
  static std::shared_ptr<Package> FromMemory(std::string bytes);
  ~Package();

  // Names like "Assets/Bundles/Weapons/N/N_FPS.prefab", in the package's order.
  const std::vector<std::string>& Names() const { return m_names; }

  // `name` may be in any case, with or without "Assets/Bundles/" and extension. T: as in Resources::Load.
  template <class T> Ref<T> Load(std::string_view name) {
    Tracked* loaded = Find(name, &IsLoadedAs<T>);
    return loaded ? LoadedAs<T>(*loaded) : nullptr;
  }
  template <class T> std::vector<Ref<T>> LoadAll() {
    std::vector<Ref<T>> all;
    for (Tracked* loaded : FindAll(&IsLoadedAs<T>)) all.push_back(LoadedAs<T>(*loaded));
    return all;
  }

  // Like Load, but `fits` tells which objects are wanted.
  Tracked* Find(std::string_view name, bool (*fits)(Tracked& loaded));

  // Closes the package. What was loaded from it ends now if `destroyObjects`, otherwise with the engine.
  void Unload(bool destroyObjects);

 private:
  Package() = default;
  static std::shared_ptr<Package> FromMemory(std::string bytes, const std::string& place);
  std::vector<Tracked*> FindAll(bool (*fits)(Tracked& loaded));

  std::vector<std::string> m_names;
  std::shared_ptr<AssetStore> m_store;  // none: unloaded
};

// Downloaded packages in the data folder, one version for each address.
struct PackageCache {
  static std::optional<std::filesystem::path> Find(std::string_view url, std::string_view md5);
  // False: the bytes have another digest, or can't be written.
  static bool Store(std::string_view url, std::string_view md5, std::string_view bytes);
};

}  // namespace engine
