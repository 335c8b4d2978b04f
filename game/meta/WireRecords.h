#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

// Records that the meta server sends in more than one place. Their fields are named like the keys.

struct CS_Coin {                    // an amount, or a price
  int we = 0, e = 0, s = 0, h = 0;  // experience of a weapon, of the player; soft and hard currency
};

enum class ItemType { coin, skin, premtime, colorwpn, battlepass, expwpn, bps };

struct GeneralItemData {  // sent as "id:value"
  int id = 0, value = 0;
};

struct CS_ItemTemplate {
  int id = 0;
  std::string icon, name, desc;
  ItemType type_id = ItemType::coin;
  std::string value;  // "s:100,h:5", or "id:value"
  std::optional<CS_Coin> TryParseCoin() const;
  std::optional<GeneralItemData> TryParse() const;
};

struct CS_RewardBucket {  // what a task, the pass or an offer gives
  int id = 0;
  std::string icon, name, desc;
  bool isauto = false;
  std::vector<CS_ItemTemplate> items;
};

struct CS_ProgressBuyModel {  // an order for the node `i`, which stands below the node `pi`
  int i = 0, pi = 0;
};

}  // namespace game
