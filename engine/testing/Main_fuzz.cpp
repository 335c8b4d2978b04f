#include <vector>

#include "engine/testing/Fuzz.h"
#include "engine/testing/TestScene.h"

namespace engine {

namespace {

std::vector<void (*)(FuzzInput&)>& Targets() {
  static std::vector<void (*)(FuzzInput&)> targets;
  return targets;
}

}  // namespace

FuzzTarget::FuzzTarget(void (*take)(FuzzInput& input)) { Targets().push_back(take); }

}  // namespace engine

// The first byte chooses the target.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace engine;
  static TestScene scene;
  FuzzInput input({data, size});
  const auto target = static_cast<std::size_t>(input.Below(static_cast<int>(Targets().size())));
  Targets()[target](input);
  scene.Log();
  return 0;
}
