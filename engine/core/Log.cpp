#include "engine/core/Log.h"

#include <cstdio>

#include "engine/core/Engine.h"

namespace engine {

namespace {

struct State {
  Event<const LogRecord&> received;
  bool isEnabled = true;
};
Global<State> state;

}  // namespace

void Log::Write(LogType type, std::string text, std::string stack, bool isDropped) {
  if (Engine::Exists() && !Engine::IsMainThread()) {
    Engine::Post([=] { Write(type, text, stack, isDropped); });
  } else if (!Engine::Exists() || state->received.Count() == 0) {
    std::fprintf(stderr, "%s %s\n", text.c_str(), stack.c_str());
  } else if (state->isEnabled || isDropped || type == LogType::Error || type == LogType::Exception) {
    state->received.Raise({type, std::move(text), std::move(stack), isDropped});
  }
}

void Log::Error(std::string text) { Write(LogType::Error, std::move(text)); }
void Log::Warning(std::string text) { Write(LogType::Warning, std::move(text)); }
void Log::Info(std::string text) { Write(LogType::Log, std::move(text)); }
void Log::Dropped(std::string text) { Write(LogType::Warning, std::move(text), {}, true); }
void Log::SetEnabled(bool on) { state->isEnabled = on; }
Event<const LogRecord&>& Log::Received() { return state->received; }

}  // namespace engine
