#pragma once
#include <map>
#include <string>

#include "game/foundation/Game.h"

namespace game {

enum class TutorialButtonNameMatching { Exact, Contains };
enum class TutorialButtonOrderPriority { AlphabeticalLast, LastAdded };

// Which buttons a wish is for, and how it is shown.
struct AdditionalParams {
  bool inScene = false;    // the arrow is part of the button
  float scale = 1;         // of the arrow
  bool consumable = true;  // for one button only
  TutorialButtonNameMatching buttonMatching = TutorialButtonNameMatching::Exact;
  TutorialButtonOrderPriority buttonPriority = TutorialButtonOrderPriority::LastAdded;

  // As the tutorial's data has them: {"buttonScale": "50"}. Throws what is wrong.
  static AdditionalParams FromTexts(const std::map<std::string, std::string>& texts);
};

}  // namespace game
