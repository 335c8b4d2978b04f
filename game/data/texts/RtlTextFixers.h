#pragma once
#include "game/data/texts/Locale.h"

namespace game {

// Joins Arabic letters and puts a text into the order in which it is drawn from left to right. Names and numbers in it
// keep their own direction.
struct ArabicSupportFixer : IRtlTextFixer {
  std::string Fix(std::string_view logical) const override;
};

// An ArabicSupportFixer for texts with <color> and <size> tags. The words within a tag stay together.
struct RegExpArabicFixer : IRtlTextFixer {
  std::string Fix(std::string_view logical) const override;
};

}  // namespace game
