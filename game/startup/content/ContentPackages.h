#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Package.h"
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

// One package of the content's manifest.
struct BundleInfo {
  enum class BundleType { Remote, Local };
  std::string Name, Url, Md5;            // Url: within the packages' folder, as "default/NAME.zip"
  std::int64_t Size = 0;                 // bytes
  BundleType Type = BundleType::Remote;  // not stored: says which manifest lists the package

  static void Fields(auto&& field) {
    using T = BundleInfo;
    field(Names<&T::Name, &T::Url, &T::Md5, &T::Size>);
  }
};

// All packages that the manifests list.
struct IAssetsCatalogue {
  virtual ~IAssetsCatalogue() = default;
  virtual void read(std::string_view manifest, BundleInfo::BundleType) = 0;  // replaces what was there
  virtual void add(std::string_view manifest, BundleInfo::BundleType) = 0;   // replaces old versions at the same Url
  // The packages of `level` and of all levels before it.
  virtual std::vector<BundleInfo> bundlesForLevel(std::string_view level) const = 0;
};

// The packages that are open. Assets are found by name in upper or lower case, with or without "Assets/Bundles/".
struct IBundlesManager {
  virtual ~IBundlesManager() = default;
  virtual void LoadBundle(std::string name, std::string path, std::shared_ptr<Package> bundle) = 0;
  virtual bool IsBundleLoaded(std::string_view path) const = 0;
  virtual std::shared_ptr<Package> FindPackage(std::string_view assetPath) const = 0;  // null: no such asset
  // All assets whose names contain `path`, package by package.
  virtual std::vector<Tracked*> GetResourceAll(std::string_view path, bool (*fits)(Tracked& loaded)) const = 0;
  virtual std::string GetBundleURL(std::string_view path, bool isLocal) const = 0;
  virtual void UnloadAllBundles(bool unloadAllObjects) = 0;
};

// Where packages and their manifest lie. Devices with little memory have a folder of their own.
struct BundlesHelper {
  static std::string GetLocalBundlePath();   // a folder within the streaming assets
  static std::string GetRemoteBundlePath();  // the folder's address on the content server
};

// Files that came with the game, by name within "streaming".
struct IStreamingAssetsStorage {
  virtual ~IStreamingAssetsStorage() = default;
  virtual std::optional<std::string> readFile(std::string_view name) const = 0;
};

}  // namespace game
