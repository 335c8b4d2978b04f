/*
 * Turns pairs of key and text into AdditionalParams. It starts from the defaults and lets each
 * known key overwrite one field, so missing keys keep their default and unknown ones are passed
 * over.
 */
#include "game/gui/buttons/AdditionalParams.h"

#include <charconv>
#include <stdexcept>

#include "engine/assets/Record.h"

namespace game {
namespace {

// Being noreturn lets ReadBool end with this call instead of a return value.
[[noreturn]] void Refuse(const std::string& key, const std::string& text) {
  throw std::invalid_argument(key + " can't be \"" + text + "\"");
}

bool ReadBool(const std::string& key, const std::string& text) {
  if (text == "true" || text == "True") return true;
  if (text == "false" || text == "False") return false;
  Refuse(key, text);
}

// Reads a button's size in percent. Gives the scale of its arrow, which is the inverse: 2 for "50".
float ReadScale(const std::string& key, const std::string& text) {
  int percent = 0;
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, percent);
  // from_chars stops at the first character that isn't part of the number, so "50%" leaves a rest
  // and is refused. Zero has to go as well, since the next line divides by it.
  if (error != std::errc() || rest != end || percent <= 0) Refuse(key, text);
  return 100.0f / static_cast<float>(percent);
}

}  // namespace

AdditionalParams AdditionalParams::FromTexts(const std::map<std::string, std::string>& texts) {
  AdditionalParams params;
  for (const auto& [key, text] : texts) {
    if (key == "inScene") params.inScene = ReadBool(key, text);
    if (key == "buttonScale") params.scale = ReadScale(key, text);
    if (key == "buttonConsumable") params.consumable = ReadBool(key, text);
    if (key == "buttonMatching") {
      params.buttonMatching = EnumValue<TutorialButtonNameMatching>(text).value_or(params.buttonMatching);
    }
    if (key == "buttonPriority") {
      params.buttonPriority = EnumValue<TutorialButtonOrderPriority>(text).value_or(params.buttonPriority);
    }
  }
  return params;
}

}  // namespace game
