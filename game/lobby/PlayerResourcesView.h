#pragma once
#include "engine/core/Scene.h"
#include "game/meta/PlayerState.h"

namespace game {

// Experience and money. Follows the profile until told not to.
class PlayerResourcesView : public Component {
 public:
  void Init();
  void EnableUpdate(bool);
  void SetResources(const PlayerResources&);
  void ModifyResources(const PlayerResources& delta);
};

}  // namespace game
