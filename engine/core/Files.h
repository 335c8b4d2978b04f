#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct Folders {
  static std::filesystem::path Content(), Data(), Streaming();
};  // Streaming = content/streaming
std::optional<std::string> ReadFile(const std::filesystem::path&);
bool WriteFile(const std::filesystem::path&, std::string_view bytes);  // makes folders; whole or not at all
std::string Md5(std::string_view bytes);                               // 32 lower-case digits
bool HasMd5(std::string_view bytes, std::string_view digits);          // in any case

}  // namespace engine
