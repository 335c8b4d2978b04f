#include "app/DataFolder.h"

DataFolder::DataFolder(const std::string& account, bool isFresh) {
  if (isFresh) m_fresh.emplace();
  m_path = isFresh ? m_fresh->Path() : engine::UserDataHome() / "cinderholt" / account;
}
