#pragma once
#include <string>
#include <string_view>

namespace engine {

struct Preferences {  // readers see a write at once; on disk at Save, pause, quit and within 5 s
  static bool Has(std::string_view key);
  static void Delete(std::string_view key);
  static void DeleteAll();
  static void Save();
  static int GetInt(std::string_view key, int otherwise = 0);
  static float GetFloat(std::string_view key, float otherwise = 0);
  static std::string GetText(std::string_view key,
                             std::string_view otherwise = "");  // another kind reads as the default
  static void Set(std::string_view key, int);
  static void Set(std::string_view key, float);
  static void Set(std::string_view key, std::string_view);
};

}  // namespace engine
