#include "engine/assets/Package.h"

#include "engine/assets/files/AssetStore.h"
#include "engine/assets/files/PackageFiles.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine {

std::shared_ptr<Package> Package::Open(const std::filesystem::path& path) {
  std::optional<std::string> bytes = ReadFile(path);
  if (!bytes) Log::Error("There is no package " + path.string());
  return bytes ? FromMemory(std::move(*bytes), path.filename().string()) : nullptr;
}

std::shared_ptr<Package> Package::FromMemory(std::string bytes) { return FromMemory(std::move(bytes), "Package"); }

std::shared_ptr<Package> Package::FromMemory(std::string bytes, const std::string& place) {
  std::string fault;
  std::unique_ptr<PackageFiles> files = PackageFiles::Open(std::move(bytes), fault);
  if (!files) {
    Log::Error(place + ": " + fault);
    return nullptr;
  }
  std::shared_ptr<Package> package(new Package);
  package->m_names = files->Names();
  package->m_store = std::make_shared<AssetStore>(std::move(files));
  AssetStore::Open(package->m_store);
  return package;
}

Package::~Package() { Unload(false); }

void Package::Unload(bool destroyObjects) {
  if (!m_store) return;
  m_names.clear();
  if (destroyObjects) m_store->EndAll();
  AssetStore::Close(std::exchange(m_store, nullptr));
}

Tracked* Package::Find(std::string_view name, bool (*fits)(Tracked& loaded)) {
  return m_store ? m_store->Load(name, fits) : nullptr;
}
std::vector<Tracked*> Package::FindAll(bool (*fits)(Tracked& loaded)) {
  return m_store ? m_store->LoadBelow("", fits) : std::vector<Tracked*>();
}

namespace {

std::filesystem::path PlaceOf(std::string_view url) { return Folders::Data() / "packages" / (Md5(url) + ".zip"); }

}  // namespace

std::optional<std::filesystem::path> PackageCache::Find(std::string_view url, std::string_view md5) {
  const std::filesystem::path path = PlaceOf(url);
  const std::optional<std::string> bytes = ReadFile(path);
  return bytes && HasMd5(*bytes, md5) ? std::optional(path) : std::nullopt;
}

bool PackageCache::Store(std::string_view url, std::string_view md5, std::string_view bytes) {
  return HasMd5(bytes, md5) && WriteFile(PlaceOf(url), bytes);
}

}  // namespace engine
