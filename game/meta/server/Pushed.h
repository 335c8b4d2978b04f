#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/assets/Record.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/meta/IGameModel.h"

namespace game {

// What the meta server says unasked. A push is a record and one line beside it; who listens on the broadcaster for the record
// hears it:
//
//   static const Pushed<News> registered{"news"};
//
// A damaged one is refused whole, with one line in the log. A record may have a `bool Settle()`, which puts right what was
// read, and may ask for its text; false refuses it.
struct OnPush {  // for what needs more than that
  using Handler = void (*)(const std::string& json);
  OnPush(std::string_view name, Handler, const TypeInfo& (*record)() = nullptr);

  Handler handle;
  const TypeInfo& (*record)();  // null: the push has no fields to read
};

struct ServerHandlers {
  static void OnEvent(const std::string& eventName, const std::string& json);
  static const std::map<std::string, OnPush, std::less<>>& Handlers();  // by name
};

template <class T> bool ReadPush(const std::string& json, T& push) {
  if (!ReadJson(json, push)) return false;
  if constexpr (requires { push.Settle(); }) return push.Settle();
  if constexpr (requires { push.Settle(json); }) return push.Settle(json);
  return true;
}

template <class T> struct Pushed : OnPush {
  explicit Pushed(std::string_view name) : OnPush(name, Take, TypeOf<T>) {}

 private:
  static void Take(const std::string& json) {
    T push;
    if (ReadPush(json, push)) Broadcaster::Raise(push);
  }
};

// Model().Latest<News>() returns the last push. What the next one leaves out stays as it was.
template <class T> struct PushedAndKept : OnPush {
  explicit PushedAndKept(std::string_view name) : OnPush(name, Take, TypeOf<T>) {}

 private:
  static void Take(const std::string& json) {
    T& latest = Model().Latest<T>();
    T push = latest;
    if (!ReadPush(json, push)) return;
    latest = std::move(push);
    Broadcaster::Raise(latest);
  }
};

}  // namespace game
