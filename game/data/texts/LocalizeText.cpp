#include "game/data/texts/LocalizeText.h"

#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"

namespace game {

void LocalizeText::OnCreate() {
  if (m_localeKey.find_first_not_of(" \t\n") != std::string::npos) Localize(Locale::TryGet(m_localeKey));
}

void LocalizeText::Localize(std::string_view text) {
  if (const auto label = Object().Find<Text>()) label->text = text;
}

static const Registered<LocalizeText> registered;

}  // namespace game
