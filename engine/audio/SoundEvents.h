#pragma once
#include <string>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"

namespace engine {

// Begins one of the board's lists of music when it starts, on every PlaylistPlayer.
struct SoundEvents : Component {
  std::string playlist;

  void OnStart() override;

  static void Fields(auto&& field) { field(Names<&SoundEvents::playlist>); }
};

}  // namespace engine
