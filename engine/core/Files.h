#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// The engine's folders; see EngineSettings.
struct Folders {
  static std::filesystem::path Content();
  static std::filesystem::path Streaming();  // inside of Content
  static std::filesystem::path Data();
};

std::optional<std::string> ReadFile(const std::filesystem::path& path);
// Also makes the folders above it. The file is written whole or not at all: until then the old one stays. False: it
// failed, and an error line has said so.
bool WriteFile(const std::filesystem::path& path, std::string_view bytes);

std::string Md5(std::string_view bytes);                       // 32 lower-case digits
bool HasMd5(std::string_view bytes, std::string_view digits);  // the digits may be in any case

// The folder in which this user's programs keep what lasts.
std::filesystem::path UserDataHome();

// A new folder for as long as this object lives.
class TemporaryFolder {
 public:
  TemporaryFolder();
  ~TemporaryFolder();
  TemporaryFolder(const TemporaryFolder&) = delete;
  const std::filesystem::path& Path() const { return m_path; }

 private:
  std::filesystem::path m_path;
};

}  // namespace engine
