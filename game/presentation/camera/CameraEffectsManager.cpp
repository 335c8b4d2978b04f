#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/rendering/ISubResolutionRendering.h"

namespace game {

// Gives its camera the effects that designers have ticked.
class CameraEffectsManager final : public BaseGameObject, public ICameraEffectsManager {
 public:
  Ref<ISubResolutionRendering> SubResolutionRendering() const override {
    return Object().Find<ISubResolutionRendering>();
  }
  void OnStart() override {
    constexpr std::size_t Bits = 32;
    for (std::size_t i = 0; i < std::min(m_EffectsTypes.size(), Bits); ++i)
      if (m_flags >> i & 1) Object().Add(m_EffectsTypes[i]);
  }
  static void Fields(auto&& field) {
    field(Names<&CameraEffectsManager::m_EffectsTypes, &CameraEffectsManager::m_flags>);
  }

 private:
  std::vector<std::string> m_EffectsTypes;
  int m_flags = 0;  // one bit for each effect
};

static const Registered<CameraEffectsManager> registered;

}  // namespace game
