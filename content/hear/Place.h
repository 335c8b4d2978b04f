// An empty place with the game's sounds, and somebody in its middle who looks along +z.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Scene.h"

namespace hear {

class Place {
 public:
  Place();  // in a running engine with the game's content

  // Plays a group, one of its sounds, or music: "Weapons/Rifle", "Battle/BattleSounds:hit", "Music/Battle". Without a
  // place it is heard the same everywhere. False: there is no such sound.
  bool Play(const std::string& sound, std::optional<engine::Vec3> at = {});

  // What both ears get from now on: left, right, left, ...
  std::vector<float> Listen(float seconds);

 private:
  engine::Ref<engine::SceneObject> m_board;
};

}  // namespace hear
