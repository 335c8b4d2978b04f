/*
 * Takes the pushed store offers and battle pass; Settle readies each offer for display before the
 * list is kept and announced.
 */
#include "game/meta/rewards/StoreItems.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/data/texts/Locale.h"
#include "game/meta/server/Pushed.h"

namespace game {
namespace {

struct Style {
  std::vector<StoreModel::VisualElement> e;
};

float ToGameTime(std::int64_t unixSeconds) {
  if (unixSeconds <= 0) return -1;
  const std::int64_t left = unixSeconds - static_cast<std::int64_t>(Clock::Utc());
  // At game time 100, an end 60 seconds ahead gives 160. A long past end is held at 0, since -1
  // means never.
  return static_cast<float>(std::max(Clock::Now() + static_cast<double>(left), 0.0));
}

const PushedAndKept<StoreItemsList> store{"prem_store"};
const PushedAndKept<BattlePassData> pass{"battle_pass"};

}  // namespace

// The server sends the keys of names and descriptions. Replaces them by the texts.
bool StoreItemsList::Settle() {
  for (StoreModel& offer : Items) {
    for (std::string* text : {&offer.Bucket.name, &offer.Bucket.desc}) {
      if (!text->empty()) *text = Locale::TryGet(*text);
    }
    offer.ExpirationTime = ToGameTime(offer.time);
    Style style;
    // A layout that can't be read costs the offer only its new elements; the offer stays in the
    // list.
    if (!offer.style.empty() && ReadJson(offer.style, style)) offer.VisualElements = std::move(style.e);
  }
  return true;
}

}  // namespace game
