#include "engine/assets/files/PackageFiles.h"

#include <zip.h>

#include <algorithm>
#include <array>

#include "engine/core/PlainText.h"

namespace engine {

namespace {

constexpr std::string_view Prefix = "assets/bundles/";
constexpr std::uint64_t MostBytesOfFile = 256ull << 20, MostBytes = 1ull << 30;

std::string KeyOf(std::string_view name) {
  std::string key = ToLower(name);
  if (key.starts_with(Prefix)) key.erase(0, Prefix.size());
  return key;
}

bool IsUnsafe(std::string_view name) {
  return name.starts_with('/') || name.find('\\') != name.npos || name.find("..") != name.npos;
}

}  // namespace

std::unique_ptr<PackageFiles> PackageFiles::Open(std::string bytes, std::string& fault) {
  std::unique_ptr<PackageFiles> files(new PackageFiles);
  files->m_bytes = std::move(bytes);
  zip_error_t error;
  zip_error_init(&error);
  zip_source_t* source = zip_source_buffer_create(files->m_bytes.data(), files->m_bytes.size(), 0, &error);
  files->m_archive = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
  if (source && !files->m_archive) zip_source_free(source);
  fault = files->m_archive ? files->ReadIndex() : "this is no whole package";
  zip_error_fini(&error);
  return fault.empty() ? std::move(files) : nullptr;
}

PackageFiles::~PackageFiles() {
  if (m_archive) zip_discard(m_archive);
}

std::string PackageFiles::ReadIndex() {
  std::uint64_t total = 0;
  const zip_int64_t count = zip_get_num_entries(m_archive, 0);
  for (zip_int64_t i = 0; i < count; ++i) {
    zip_stat_t entry;
    constexpr zip_uint64_t Needed = ZIP_STAT_NAME | ZIP_STAT_SIZE;
    if (zip_stat_index(m_archive, static_cast<zip_uint64_t>(i), 0, &entry) != 0 || (entry.valid & Needed) != Needed) {
      return "its list of files is damaged";
    }
    const std::string name = entry.name;
    if (IsUnsafe(name)) return "it has a file that leads out of it";
    total += std::min(entry.size, MostBytes);
    if (entry.size > MostBytesOfFile || total > MostBytes) return "it is too large";
    if (!name.ends_with('/')) m_numbers.emplace(KeyOf(name), m_names.size());
    m_names.push_back(name);
  }
  return "";
}

std::string PackageFiles::NameAt(std::size_t number) const {
  const std::string& name = m_names[number];
  return ToLower(name).starts_with(Prefix) ? name.substr(Prefix.size()) : name;
}

std::vector<std::string> PackageFiles::FilesAt(std::string_view path) const {
  const std::string key = KeyOf(path);
  if (const auto exact = m_numbers.find(key); exact != m_numbers.end()) return {NameAt(exact->second)};
  std::vector<std::string> files;
  for (auto file = m_numbers.lower_bound(key); file != m_numbers.end() && file->first.starts_with(key); ++file) {
    if (file->first.size() > key.size() && file->first.rfind('.') == key.size()) files.push_back(NameAt(file->second));
  }
  return files;
}

std::vector<std::string> PackageFiles::FilesBelow(std::string_view folder) const {
  const std::string key = KeyOf(folder);
  std::vector<std::string> files;
  for (const auto& [file, number] : m_numbers) {
    if (key.empty() || file.starts_with(key + "/")) files.push_back(NameAt(number));
  }
  return files;
}

std::optional<std::string> PackageFiles::Read(std::string_view file) const {
  const auto number = m_numbers.find(KeyOf(file));
  if (number == m_numbers.end()) return std::nullopt;
  zip_stat_t entry;
  if (zip_stat_index(m_archive, number->second, 0, &entry) != 0) return std::nullopt;
  zip_file_t* opened = zip_fopen_index(m_archive, number->second, 0);
  if (!opened) return std::nullopt;

  // Reads piece by piece, since the size that the archive tells may be wrong, and to the end, where the checksum is
  // compared.
  std::string bytes;
  std::array<char, 65536> piece;
  zip_int64_t read = 0;
  while (bytes.size() <= entry.size && (read = zip_fread(opened, piece.data(), piece.size())) > 0) {
    bytes.append(piece.data(), static_cast<std::size_t>(read));
  }
  zip_fclose(opened);
  return read == 0 && bytes.size() == entry.size ? std::optional(std::move(bytes)) : std::nullopt;
}

}  // namespace engine
