#pragma once
#include <vector>

#include "game/data/players/PlayerSkinContainer.h"

namespace game {

// The wardrobes, one for each body type. In the registry.
struct ISkinsSceneController {
  virtual ~ISkinsSceneController() = default;
  virtual const std::vector<Ref<PlayerSkinContainer>>& AvailableSkins() const = 0;
  virtual Ref<PlayerSkinContainer> GetSkinContainer(BodyType) const = 0;
  virtual int GetBodyIndex(BodyType) const = 0;  // among the available; unknown: 0
};

}  // namespace game
