#include "engine/assets/Package.h"

#include "engine/assets/AssetStore.h"
#include "engine/assets/PackageFiles.h"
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
  m_names.clear();
  if (destroyObjects) m_store->EndAll();
  m_store->Close();
}

Tracked* Package::Find(std::string_view name, bool (*fits)(Tracked& loaded)) { return m_store->Load(name, fits); }
std::vector<Tracked*> Package::FindAll(bool (*fits)(Tracked& loaded)) { return m_store->LoadBelow("", fits); }

namespace {

bool IsDigest(std::string_view text) {
  return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

std::string Lower(std::string_view digest) {
  std::string lower(digest);
  for (char& c : lower) {
    if (c >= 'A' && c <= 'F') c = static_cast<char>(c - 'A' + 'a');
  }
  return lower;
}

std::filesystem::path FolderOf(std::string_view url) { return Folders::Data() / "packages" / Md5(url); }

}  // namespace

std::optional<std::filesystem::path> PackageCache::Find(std::string_view url, std::string_view md5) {
  const std::string digest = Lower(md5);
  if (!IsDigest(digest)) return std::nullopt;
  const std::filesystem::path path = FolderOf(url) / digest;
  const std::optional<std::string> bytes = ReadFile(path);
  return bytes && Md5(*bytes) == digest ? std::optional(path) : std::nullopt;
}

bool PackageCache::Store(std::string_view url, std::string_view md5, std::string_view bytes) {
  const std::string digest = Lower(md5);
  if (Md5(bytes) != digest) return false;
  std::error_code error;
  std::filesystem::remove_all(FolderOf(url), error);
  return WriteFile(FolderOf(url) / digest, bytes);
}

}  // namespace engine
