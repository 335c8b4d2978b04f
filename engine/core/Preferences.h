#pragma once
#include <string>
#include <string_view>

namespace engine {

// Settings that outlive the program. A value that was set can be read at once. It is written to the disk at Save, when
// the engine pauses or ends, and at the latest after 5 s.
struct Preferences {
  // `otherwise` is what one gets if there is no such key, or its value is of another kind.
  static int GetInt(std::string_view key, int otherwise = 0);
  static float GetFloat(std::string_view key, float otherwise = 0);
  static std::string GetText(std::string_view key, std::string_view otherwise = "");

  static void Set(std::string_view key, int value);
  static void Set(std::string_view key, float value);
  static void Set(std::string_view key, std::string_view value);

  static bool Has(std::string_view key);
  static void Delete(std::string_view key);
  static void DeleteAll();
  static void Save();
};

}  // namespace engine
