#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"

namespace engine {

struct SoundAction {
  std::string group;      // the SoundGroup that plays; "": none
  std::string variation;  // "": any but the previous one
  std::string playlist;   // every PlaylistPlayer changes to it; "": none does; "-": all fall silent
};

// Plays `onStart` from this object's place when the object starts. Plays what `onEvent` lists for an event from the
// place of the event's origin, each time Sounds::Fire is called with that event.
class SoundEvents : public Component {
 public:
  std::vector<SoundAction> onStart;
  std::map<std::string, std::vector<SoundAction>> onEvent;

  void OnStart() override;

  static void Fields(auto&& field) { field(Names<&SoundEvents::onStart, &SoundEvents::onEvent>); }
};

}  // namespace engine
