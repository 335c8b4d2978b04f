#include "engine/core/Log.h"

#include <cstdio>

#include "engine/core/Engine.h"
#include "engine/core/PlainText.h"

namespace engine {

namespace {

struct State {
  Event<const LogRecord&> received;
  bool isEnabled = true;
};
Global<State> state;

// Texts also tell what strangers have sent. A terminal would obey control characters in them: they can clear it, or
// fill the clipboard. Further lines are indented, so that none looks like a record of its own.
std::string Harmless(std::string_view text) {
  std::u32string letters;
  for (const char32_t letter : FromUtf8(text)) {
    const bool isControl = letter < U' ' || (letter >= 127 && letter < 160);
    letters += isControl && letter != U'\n' && letter != U'\t' ? U'\uFFFD' : letter;
    if (letter == U'\n') letters += U'\t';
  }
  return ToUtf8(letters);
}

}  // namespace

void Log::Write(LogType type, std::string text, std::string stack, bool isDropped) {
  if (Engine::Exists() && !Engine::IsMainThread()) {
    Engine::Post([=] { Write(type, text, stack, isDropped); });
  } else if (!Engine::Exists() || state->received.Count() == 0) {
    std::fprintf(stderr, "%s %s\n", Harmless(text).c_str(), Harmless(stack).c_str());
  } else if (state->isEnabled || isDropped || type == LogType::Error || type == LogType::Exception) {
    state->received.Raise({type, Harmless(text), Harmless(stack), isDropped});
  }
}

void Log::Error(std::string text) { Write(LogType::Error, std::move(text)); }
void Log::Warning(std::string text) { Write(LogType::Warning, std::move(text)); }
void Log::Info(std::string text) { Write(LogType::Log, std::move(text)); }
void Log::Dropped(std::string text) { Write(LogType::Warning, std::move(text), {}, true); }
void Log::SetEnabled(bool on) { state->isEnabled = on; }
Event<const LogRecord&>& Log::Received() { return state->received; }

}  // namespace engine
