#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"

namespace engine {

struct SoundAction {
  std::string group, variation;  // "": any
  std::string playlist;          // for every PlaylistPlayer; "-": music ends
};

// What shall sound when the object starts, and when an event is fired. Sounds come from the origin's place.
class SoundEvents : public Component {
 public:
  std::vector<SoundAction> onStart;
  std::map<std::string, std::vector<SoundAction>> onEvent;

  void OnStart() override;

  static void Fields(auto&& field) { field(Names<&SoundEvents::onStart, &SoundEvents::onEvent>); }
};

}  // namespace engine
