#include "engine/assets/files/BuiltInFiles.h"

#include <algorithm>

#include "engine/core/Files.h"

namespace engine {

namespace {

std::map<std::string, std::string, std::less<>> putFiles;

std::filesystem::path Root() { return Folders::Content() / "resources"; }

bool LeavesTheFolder(std::string_view path) { return path.starts_with('/') || path.find("..") != path.npos; }

bool IsAt(std::string_view file, std::string_view path) {
  return file.size() > path.size() && file.starts_with(path) && file.rfind('.') == path.size();
}

}  // namespace

void PutFile(std::string_view file, std::string bytes) {
  putFiles.insert_or_assign(std::string(file), std::move(bytes));
}
void ClearPutFiles() { putFiles.clear(); }

const std::vector<std::string>& BuiltInFiles::FilesIn(const std::string& folder) const {
  const auto [known, isNew] = m_folders.try_emplace(folder);
  if (!isNew) return known->second;
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(Root() / folder, missing)) {
    if (entry.is_regular_file()) known->second.push_back(folder + entry.path().filename().string());
  }
  std::sort(known->second.begin(), known->second.end());
  return known->second;
}

std::vector<std::string> BuiltInFiles::FilesAt(std::string_view path) const {
  if (path.empty() || LeavesTheFolder(path)) return {};
  std::vector<std::string> files;
  for (auto put = putFiles.lower_bound(path); put != putFiles.end() && put->first.starts_with(path); ++put) {
    if (IsAt(put->first, path)) files.push_back(put->first);
  }
  for (const std::string& file : FilesIn(std::string(path.substr(0, path.rfind('/') + 1)))) {
    if (IsAt(file, path) && !putFiles.contains(file)) files.push_back(file);
  }
  return files;
}

std::vector<std::string> BuiltInFiles::FilesBelow(std::string_view folder) const {
  if (LeavesTheFolder(folder)) return {};
  std::string prefix(folder);
  if (!prefix.empty() && prefix.back() != '/') prefix += '/';
  std::vector<std::string> files;
  for (const auto& [file, bytes] : putFiles) {
    if (file.starts_with(prefix)) files.push_back(file);
  }
  std::error_code missing;
  const std::filesystem::path root = Root();
  for (const auto& entry : std::filesystem::recursive_directory_iterator(root / prefix, missing)) {
    if (entry.is_regular_file()) files.push_back(entry.path().lexically_relative(root).generic_string());
  }
  std::sort(files.begin(), files.end());
  files.erase(std::unique(files.begin(), files.end()), files.end());
  return files;
}

std::optional<std::string> BuiltInFiles::Read(std::string_view file) const {
  if (const auto put = putFiles.find(file); put != putFiles.end()) return put->second;
  return ReadFile(Root() / file);
}

}  // namespace engine
