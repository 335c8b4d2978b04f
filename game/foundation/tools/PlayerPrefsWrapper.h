#pragma once
#include <string>
#include <string_view>
#include "game/foundation/Game.h"

namespace game {

// What the player's device remembers. true is stored as 0 and false as 1, and stays so: devices have it on disk.
struct PlayerPrefsWrapper {
  static bool HasKey(std::string_view key);
  static bool GetBool(std::string_view key, bool otherwise);
  static int GetInt(std::string_view key, int otherwise);
  static float GetFloat(std::string_view key, float otherwise);
  static std::string GetString(std::string_view key, std::string_view otherwise);
  static void SetBool(std::string_view key, bool);
  static void SetInt(std::string_view key, int);
  static void SetFloat(std::string_view key, float);
  static void SetString(std::string_view key, std::string_view);
  static void Delete(std::string_view key);
  static void DeleteAll();  // everything, settings and identities too
  static void Save();
};

}  // namespace game
