#pragma once
#include "engine/assets/files/AssetStore.h"

struct zip;

namespace engine {

// The files of a ZIP in memory. Names match in any case.
class PackageFiles final : public AssetSource {
 public:
  // Null: damaged or unsafe, with the reason in `fault`.
  static std::unique_ptr<PackageFiles> Open(std::string bytes, std::string& fault);
  ~PackageFiles() override;

  const std::vector<std::string>& Names() const { return m_names; }
  std::vector<std::string> FilesAt(std::string_view path) const override;
  std::vector<std::string> FilesBelow(std::string_view folder) const override;
  std::optional<std::string> Read(std::string_view file) const override;

 private:
  PackageFiles() = default;
  std::string NameAt(std::size_t number) const;  // without "Assets/Bundles/"
  std::string ReadIndex();                       // gives the fault, if any

  std::string m_bytes;
  zip* m_archive = nullptr;
  std::vector<std::string> m_names;                           // by their number in the archive
  std::map<std::string, std::size_t, std::less<>> m_numbers;  // by name in lower case, without "Assets/Bundles/"
};

}  // namespace engine
