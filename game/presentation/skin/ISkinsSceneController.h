#pragma once
#include <vector>

#include "game/data/players/PlayerSkinContainer.h"

namespace game {

// The wardrobes, one for each body type. FindController finds it.
struct ISkinsSceneController {
  virtual ~ISkinsSceneController() = default;
  virtual const std::vector<Ref<PlayerSkinContainer>>& AvailableSkins() const = 0;
  virtual Ref<PlayerSkinContainer> GetSkinContainer(BodyType) const = 0;
  virtual int GetBodyIndex(BodyType) const = 0;  // index in AvailableSkins; 0 if it isn't there
};

}  // namespace game
