#include "engine/assets/Record.h"
#include "engine/core/PlainText.h"
#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"

namespace game {

// Shows the text of a key in the Text component beside it.
class LocalizeText : public Component {
 public:
  void OnCreate() override {
    if (!IsBlank(m_localeKey)) Localize(Locale::TryGet(m_localeKey));
  }
  void Localize(std::string_view text) {
    if (const auto label = Object().Find<Text>()) label->text = text;
  }

  static void Fields(auto&& field) { field(Names<&LocalizeText::m_localeKey>); }

 private:
  std::string m_localeKey;
};

static const Registered<LocalizeText> registered;

}  // namespace game
