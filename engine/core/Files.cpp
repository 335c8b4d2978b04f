#include "engine/core/Files.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <unistd.h>

#include <array>
#include <cstdlib>
#include <fstream>
#include <stdexcept>

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/core/PlainText.h"

namespace engine {

std::filesystem::path Folders::Content() { return Engine::Current().Settings().content; }
std::filesystem::path Folders::Data() { return Engine::Current().Settings().data; }
std::filesystem::path Folders::Streaming() { return Content() / "streaming"; }

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  if (!file || std::filesystem::is_directory(path)) return std::nullopt;
  std::string bytes(static_cast<std::size_t>(file.tellg()), 0);
  file.seekg(0).read(bytes.data(), std::ssize(bytes));
  return file ? std::optional(std::move(bytes)) : std::nullopt;
}

// The bytes are written beside the file, and put in its place once they are whole and on the disk: a kill or a full
// disk leaves the old file.
bool WriteFile(const std::filesystem::path& path, std::string_view bytes) {
  std::error_code error;
  if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path(), error);
  const std::filesystem::path fresh = path.string() + ".new";
  const int file = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
  std::string_view rest = bytes;
  while (!rest.empty()) {
    const ssize_t written = write(file, rest.data(), rest.size());
    if (written <= 0) break;
    rest.remove_prefix(static_cast<std::size_t>(written));
  }
  const bool isOnDisk = rest.empty() && fsync(file) == 0;
  const bool isWhole = close(file) == 0 && isOnDisk;
  if (isWhole) std::filesystem::rename(fresh, path, error);
  if (isWhole && !error) return true;
  std::filesystem::remove(fresh, error);
  Log::Error(path.string() + " can't be written");
  return false;
}

std::string Md5(std::string_view bytes) {
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
  unsigned int length = 0;
  EVP_Digest(bytes.data(), bytes.size(), digest.data(), &length, EVP_md5(), nullptr);
  std::string text;
  for (unsigned int i = 0; i < length; ++i) {
    text += "0123456789abcdef"[digest[i] >> 4];
    text += "0123456789abcdef"[digest[i] & 15];
  }
  return text;
}

bool HasMd5(std::string_view bytes, std::string_view digits) { return IsSameIgnoringCase(Md5(bytes), digits); }

std::filesystem::path UserDataHome() {
  if (const char* home = std::getenv("XDG_DATA_HOME"); home && *home == '/') return home;
  const char* user = std::getenv("HOME");
  return std::filesystem::path(user ? user : ".") / ".local/share";
}

TemporaryFolder::TemporaryFolder() {
  std::string name = std::filesystem::temp_directory_path() / "engine-XXXXXX";
  if (!mkdtemp(name.data())) throw std::runtime_error("Can't make a folder like " + name);
  m_path = name;
}

TemporaryFolder::~TemporaryFolder() {
  std::error_code error;
  std::filesystem::remove_all(m_path, error);
}

}  // namespace engine
