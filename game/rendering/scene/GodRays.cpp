#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/Pipeline.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/ISceneController.h"
#include "game/rendering/IGodRaysManager.h"
#include "game/rendering/scene/ProjectedShadows.h"

namespace game {
namespace {

constexpr int HighQuality = 2;  // lower quality has no shafts of light: they would take a twentieth of a frame's time

// Shows a map's shafts of light near the eye, on high quality. Each frame checks one shaft, in turn.
class GodRaysManager final : public Component, public IGodRaysManager {
 public:
  void OnStart() override {
    m_projectors = Scenes::FindAll<ShadowCookieProjector>(Which::All);
    ChangeStateRays(false);
  }

  void ChangeStateRays(bool on) override {
    for (const Ref<ShadowCookieProjector>& shaft : m_projectors) shaft->Object().SetActive(on);
  }

  void OnFrame() override {
    if (m_projectors.empty()) return;
    m_next = (m_next + 1) % m_projectors.size();
    const ShadowCookieProjector& shaft = *m_projectors[m_next];
    shaft.Object().SetActive(Rendering::QualityLevel() >= HighQuality && IsNear(shaft));
  }

  static void Fields(auto&& field) { field(Names<&GodRaysManager::m_distanceToDeactivate>); }

 private:
  bool IsNear(const ShadowCookieProjector& shaft) const {
    const auto scene = FindController<ISceneController>();
    const Ref<Camera> eye = scene ? scene->MainCamera() : nullptr;
    return eye &&
           glm::distance(eye->Object().Position(), shaft.ParticlesTransform()->Position()) < m_distanceToDeactivate;
  }

  float m_distanceToDeactivate = 15;
  std::vector<Ref<ShadowCookieProjector>> m_projectors;
  std::size_t m_next = 0;
};
const Registered<GodRaysManager> registered;

}  // namespace
}  // namespace game
