#pragma once
#include "game/foundation/IResourceManager.h"

namespace game {

// For tests: a resource manager without packages.
struct TestResources : Tracked, IResourceManager {
  Tracked* Find(std::string_view path, Extensions, Fits fits) override { return LoadResource(path, fits); }
  void FindPacked(std::string_view, Extensions, Fits, std::function<void(Tracked*)>) override {}
};

}  // namespace game
