#include "engine/assets/files/BuiltInFiles.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/core/Files.h"

namespace engine {

namespace {

std::map<std::string, std::string, std::less<>> putFiles;

std::filesystem::path Root() { return Folders::Content() / "resources"; }

// Listed once: other players can ask for any number of names, and write one in many ways, like "Gui/./Art".
struct Listing {
  const std::vector<std::string> files = BuiltInFiles().FilesBelow("");
};
Global<Listing> listing;

bool LeavesTheFolder(std::string_view path) { return path.starts_with('/') || path.find("..") != path.npos; }

bool IsAt(std::string_view file, std::string_view path) {
  return file.size() > path.size() && file.starts_with(path) && file.rfind('.') == path.size();
}

}  // namespace

void PutFile(std::string_view file, std::string bytes) {
  putFiles.insert_or_assign(std::string(file), std::move(bytes));
}
void ClearPutFiles() { putFiles.clear(); }

std::vector<std::string> BuiltInFiles::FilesAt(std::string_view path) const {
  std::vector<std::string> files;
  for (auto put = putFiles.lower_bound(path); put != putFiles.end() && put->first.starts_with(path); ++put) {
    if (IsAt(put->first, path)) files.push_back(put->first);
  }
  const std::vector<std::string>& all = listing->files;
  for (auto file = std::ranges::lower_bound(all, path); file != all.end() && file->starts_with(path); ++file) {
    if (IsAt(*file, path) && !putFiles.contains(*file)) files.push_back(*file);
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
