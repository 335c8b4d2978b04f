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
// Also makes missing folders. False: writing failed, which was logged as an error, and the old file is still there,
// whole.
bool WriteFile(const std::filesystem::path& path, std::string_view bytes);

std::string Md5(std::string_view bytes);                       // 32 lower-case digits
bool HasMd5(std::string_view bytes, std::string_view digits);  // the digits may be in any case

// The folder in which this user's programs keep their data.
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
