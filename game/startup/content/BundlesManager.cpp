#include "game/startup/content/BundlesManager.h"

#include "engine/core/Device.h"
#include "engine/core/Files.h"
#include "engine/core/PlainText.h"
#include "game/data/Config.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/FileUtility.h"

namespace game {
namespace {

constexpr std::string_view BundlesFolder = "Assets/Bundles";
constexpr int LowMemoryMB = 1025;

std::string_view DeviceClass() {
  const Device& device = Device::Current();
  return !device.astcTextures && device.memoryMB <= LowMemoryMB ? "low" : "high";
}

}  // namespace

std::string BundlesHelper::GetLocalBundlePath() { return FileUtility::appendToPath("bundles", DeviceClass()); }

std::string BundlesHelper::GetRemoteBundlePath() {
  const Config& config = Config::Instance();
  return FileUtility::appendToPath(FileUtility::appendToPath(config.CdnUrl, config.PhotonRoom), DeviceClass());
}

void BundlesManager::LoadBundle(std::string name, std::string path, std::shared_ptr<Package> bundle) {
  const auto [entry, isNew] = m_bundles.try_emplace(std::move(path), Bundle{std::move(name), std::move(bundle)});
  if (!isNew || !entry->second.package) return;
  for (const std::string& asset : entry->second.package->Names()) {
    const auto [link, isFree] = m_ofResource.try_emplace(ToLower(asset), &entry->second);
    if (!isFree) {
      CinderLog::LogWarning("Warning: asset with name {0} is already linked to {1}", link->first, link->second->name);
    }
  }
}

std::shared_ptr<Package> BundlesManager::FindPackage(std::string_view assetPath) const {
  auto link = m_ofResource.find(ToLower(assetPath));
  if (link == m_ofResource.end())
    link = m_ofResource.find(ToLower(FileUtility::appendToPath(BundlesFolder, assetPath)));
  return link == m_ofResource.end() ? nullptr : link->second->package;
}

std::vector<Tracked*> BundlesManager::GetResourceAll(std::string_view path, bool (*fits)(Tracked& loaded)) const {
  std::vector<Tracked*> all;
  for (const auto& [bundlePath, bundle] : m_bundles) {
    if (!bundle.package) continue;
    for (const std::string& asset : bundle.package->Names()) {
      const std::string name = ToLower(asset);
      const bool isBelow = name.find(ToLower(path)) != std::string::npos;
      Tracked* loaded = isBelow && m_ofResource.at(name) == &bundle ? bundle.package->Find(asset, fits) : nullptr;
      if (loaded) all.push_back(loaded);
    }
  }
  return all;
}

std::string BundlesManager::GetBundleURL(std::string_view path, bool isLocal) const {
  const std::string folder =
      isLocal ? FileUtility::appendToPath(Folders::Streaming().string(), BundlesHelper::GetLocalBundlePath())
              : BundlesHelper::GetRemoteBundlePath();
  return FileUtility::appendToPath(folder, path);
}

void BundlesManager::UnloadAllBundles(bool unloadAllObjects) {
  m_ofResource.clear();
  for (const auto& [path, bundle] : m_bundles) {
    if (bundle.package) bundle.package->Unload(unloadAllObjects);
  }
  m_bundles.clear();
}

}  // namespace game
