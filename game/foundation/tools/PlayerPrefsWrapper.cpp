/*
 * Passes typed reads and writes of settings on to Preferences and keeps nothing itself. Only
 * booleans are translated, as they are stored as integers.
 */
#include "game/foundation/tools/PlayerPrefsWrapper.h"

#include "engine/core/Preferences.h"

namespace game {
namespace {

// True is 0 here, against the usual way. Swapping the two would turn around every boolean already
// stored.
constexpr int StoredTrue = 0, StoredFalse = 1;

}  // namespace

bool PlayerPrefsWrapper::HasKey(std::string_view key) { return Preferences::Has(key); }
bool PlayerPrefsWrapper::GetBool(std::string_view key, bool otherwise) {
  // The default is put into its stored form first, so a missing key and a stored value pass the
  // same comparison. Any number but 0 reads as false.
  return Preferences::GetInt(key, otherwise ? StoredTrue : StoredFalse) == StoredTrue;
}
int PlayerPrefsWrapper::GetInt(std::string_view key, int otherwise) { return Preferences::GetInt(key, otherwise); }
float PlayerPrefsWrapper::GetFloat(std::string_view key, float otherwise) {
  return Preferences::GetFloat(key, otherwise);
}
std::string PlayerPrefsWrapper::GetString(std::string_view key, std::string_view otherwise) {
  return Preferences::GetText(key, otherwise);
}

void PlayerPrefsWrapper::SetBool(std::string_view key, bool value) {
  // Must write the same two numbers that GetBool compares with; GetInt on such a key returns 0 for
  // true.
  Preferences::Set(key, value ? StoredTrue : StoredFalse);
}
void PlayerPrefsWrapper::SetInt(std::string_view key, int value) { Preferences::Set(key, value); }
void PlayerPrefsWrapper::SetFloat(std::string_view key, float value) { Preferences::Set(key, value); }
void PlayerPrefsWrapper::SetString(std::string_view key, std::string_view value) { Preferences::Set(key, value); }

void PlayerPrefsWrapper::Delete(std::string_view key) { Preferences::Delete(key); }
void PlayerPrefsWrapper::DeleteAll() { Preferences::DeleteAll(); }
void PlayerPrefsWrapper::Save() { Preferences::Save(); }

}  // namespace game
