#include "app/DataFolder.h"

#include <cstdlib>

namespace {

std::filesystem::path DataHome() {
  if (const char* home = std::getenv("XDG_DATA_HOME"); home && *home == '/') return home;
  const char* user = std::getenv("HOME");
  return std::filesystem::path(user ? user : ".") / ".local/share";
}

}  // namespace

DataFolder::DataFolder(const std::string& account, bool isFresh) {
  if (isFresh) m_fresh.emplace();
  m_path = isFresh ? m_fresh->Path() : DataHome() / "cinderholt" / account;
}
