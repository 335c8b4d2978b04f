#include "game/data/texts/LocalizeText.h"

#include "engine/core/PlainText.h"
#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"

namespace game {

void LocalizeText::OnCreate() {
  if (!IsBlank(m_localeKey)) Localize(Locale::TryGet(m_localeKey));
}

void LocalizeText::Localize(std::string_view text) {
  if (const auto label = Object().Find<Text>()) label->text = text;
}

static const Registered<LocalizeText> registered;

}  // namespace game
