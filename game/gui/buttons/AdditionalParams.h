#pragma once
#include <map>
#include <string>

#include "game/foundation/Game.h"

namespace game {

enum class TutorialButtonNameMatching { Exact, Contains };
enum class TutorialButtonOrderPriority { AlphabeticalLast, LastAdded };

// Which buttons a setup of ButtonsController is for, and how their arrow looks.
struct AdditionalParams {
  bool inScene = false;    // true: the arrow is a child of the button; false: of the TopCanvas
  float scale = 1;         // of the arrow
  bool consumable = true;  // true: one button gets the setup; false: later ones that fit get it, too
  TutorialButtonNameMatching buttonMatching = TutorialButtonNameMatching::Exact;
  TutorialButtonOrderPriority buttonPriority = TutorialButtonOrderPriority::LastAdded;

  // Reads the tutorial's data, like {"buttonScale": "50"}. Throws if a bool or the scale can't be read; an enum's
  // unknown name leaves the default.
  static AdditionalParams FromTexts(const std::map<std::string, std::string>& texts);
};

}  // namespace game
