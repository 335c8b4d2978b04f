#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// The engine's own; see EngineSettings.
struct Folders {
  static std::filesystem::path Content();
  static std::filesystem::path Streaming();  // inside of Content
  static std::filesystem::path Data();
};

std::optional<std::string> ReadFile(const std::filesystem::path& path);
// Makes folders. Whole or not at all: until then an old file stays. False: an error line has said so.
bool WriteFile(const std::filesystem::path& path, std::string_view bytes);

std::string Md5(std::string_view bytes);                       // 32 lower-case digits
bool HasMd5(std::string_view bytes, std::string_view digits);  // in any case

// Where this user's programs keep what lasts.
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
