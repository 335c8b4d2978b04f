#pragma once
#include <filesystem>
#include <string>

// Where the game keeps what lasts between its runs: a folder for each account in the user's data home. Without a window
// it is a fresh one that ends with this object, so that every run begins alike.
class DataFolder {
 public:
  DataFolder(const std::string& account, bool isFresh);
  ~DataFolder();
  DataFolder(const DataFolder&) = delete;
  const std::filesystem::path& Path() const { return m_path; }

 private:
  bool m_isFresh;
  std::filesystem::path m_path;
};
