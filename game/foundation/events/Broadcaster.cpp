#include "game/foundation/events/Broadcaster.h"

#include <algorithm>

#include "game/foundation/log/CinderLog.h"

namespace game {

std::vector<Broadcaster::Listeners*>& Broadcaster::All() {
  static Global<std::vector<Listeners*>> all;
  return *all;
}

Broadcaster::Listeners::Listeners(std::string_view event) : event(event) { All().push_back(this); }

void Broadcaster::PrintListenersFor(std::string_view event) {
  const auto known = std::ranges::find(All(), event, &Listeners::event);
  if (known == All().end() || (*known)->Owners().empty())
    return CinderLog::Log("No listeners for event with code {0}", event);
  for (const Tracked* owner : (*known)->Owners()) CinderLog::Log("{0}", owner ? NameOf(*owner) : "A lambda");
}

void Broadcaster::ClearAndRemoveAllListeners() {
  for (Listeners* listeners : All()) listeners->Clear();
}

}  // namespace game
