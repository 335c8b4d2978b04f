#pragma once
#include <string>
#include <string_view>
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

struct CS_ServerError {
  std::string Code;
  int IntValue = 0;
  std::string StringValue;

  static void Fields(auto&& field) {
    using T = CS_ServerError;
    field("tp", &T::Code);
    field("i", &T::IntValue);
    field("s", &T::StringValue);
  }
};

// Errors after which the connection goes on. Any other error ends it.
struct ServerErrorCodes {
  static constexpr std::string_view NotFatalErrorCodes[] = {
      "err_nomoney",      "err_store_notfind", "err_store_notfind_product",
      "err_upg_wpn_none", "err_nolevel",       "err_upg_wpn_have"};
};

}  // namespace game
