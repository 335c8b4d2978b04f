#pragma once
#include <map>
#include <string>

#include "game/foundation/Game.h"

namespace game {

enum class TutorialButtonNameMatching { Exact, Contains };
enum class TutorialButtonOrderPriority { AlphabeticalLast, LastAdded };

// Which buttons a request to ButtonsController is for, and how their arrow looks.
struct AdditionalParams {
  bool inScene = false;    // true: the arrow is part of the button
  float scale = 1;         // of the arrow
  bool consumable = true;  // true: only for the first button that fits; false: for all
  TutorialButtonNameMatching buttonMatching = TutorialButtonNameMatching::Exact;
  TutorialButtonOrderPriority buttonPriority = TutorialButtonOrderPriority::LastAdded;

  // Reads the tutorial's data, like {"buttonScale": "50"}. Throws if a value is wrong.
  static AdditionalParams FromTexts(const std::map<std::string, std::string>& texts);
};

}  // namespace game
