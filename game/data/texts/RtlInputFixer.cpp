#include <algorithm>

#include "engine/core/PlainText.h"
#include "engine/ui/Widgets.h"
#include "game/data/texts/RtlTextFixers.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

bool HasArabicCharacters(std::string_view text) {
  return std::ranges::any_of(FromUtf8(text), [](char32_t letter) {
    return (letter >= 0x600 && letter <= 0x6FF) || (letter >= 0x750 && letter <= 0x77F) ||
           (letter >= 0xFB50 && letter <= 0xFC3F) || (letter >= 0xFE70 && letter <= 0xFEFC);
  });
}

}  // namespace

// Stands beside an input field: puts Arabic into drawing order once the input has ended, and shows it as typed when it
// is edited again.
class RtlInputFixer : public BaseGameObject {
 public:
  void OnCreate() override {
    m_inputField = Object().Find<InputField>();
    if (!m_inputField) return CinderLog::LogError("InputField is not found on {0} object", Object().name);
    m_inputField->ended += {this, &RtlInputFixer::OnInputFinished};
  }

  void OnFrame() override {
    if (!m_inputField || m_inputField->IsFocused() == m_wasFocused) return;
    m_wasFocused = m_inputField->IsFocused();
    if (m_wasFocused && !m_typed.empty()) m_inputField->text = std::exchange(m_typed, {});
  }

 private:
  void OnInputFinished(std::string input) {
    // An input may end twice: by Enter, and when the field loses the focus. The second time its text already is in
    // drawing order.
    if (!m_typed.empty() || !HasArabicCharacters(input)) return;
    m_inputField->text = ArabicSupportFixer().Fix(input);
    m_typed = std::move(input);
  }

  Ref<InputField> m_inputField;
  std::string m_typed;  // the input as it was typed, while the field shows it in drawing order; else empty
  bool m_wasFocused = false;
};

static const Registered<RtlInputFixer> registered;

}  // namespace game
