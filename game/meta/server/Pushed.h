#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/assets/Record.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/meta/IGameModel.h"

namespace game {

// A push is what the meta server says unasked. It has a name, and a record for its fields. This line makes the client
// raise the record News on the broadcaster whenever the push "news" comes:
//
//   static const Pushed<News> registered{"news"};
//
// A damaged push is refused whole, with one line in the log. To check or correct what was read, give the record a
// `bool Settle()` or a `bool Settle(const std::string& json)`. If that returns false, the push is refused.
struct OnPush {  // for pushes that need a handler of their own
  using Handler = void (*)(const std::string& json);
  OnPush(std::string_view name, Handler, const TypeInfo& (*record)() = nullptr);

  Handler handle;
  const TypeInfo& (*record)();  // null: the push has no fields to read
};

struct ServerHandlers {
  static void OnEvent(const std::string& eventName, const std::string& json);
  static const std::map<std::string, OnPush, std::less<>>& Handlers();  // by the push's name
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

// Model().Latest<News>() returns the last push. Fields that the next push leaves out keep their values.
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
