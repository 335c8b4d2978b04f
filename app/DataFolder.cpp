#include "app/DataFolder.h"

#include <cstdlib>
#include <stdexcept>

namespace {

std::filesystem::path DataHome() {
  if (const char* home = std::getenv("XDG_DATA_HOME"); home && *home == '/') return home;
  const char* user = std::getenv("HOME");
  return std::filesystem::path(user ? user : ".") / ".local/share";
}

std::filesystem::path FreshFolder() {
  std::string name = std::filesystem::temp_directory_path() / "cinderholt-XXXXXX";
  if (!mkdtemp(name.data())) throw std::runtime_error("Can't make a folder in " + name);
  return name;
}

}  // namespace

DataFolder::DataFolder(const std::string& account, bool isFresh)
    : m_isFresh(isFresh), m_path(isFresh ? FreshFolder() : DataHome() / "cinderholt" / account) {}

DataFolder::~DataFolder() {
  std::error_code error;
  if (m_isFresh) std::filesystem::remove_all(m_path, error);
}
