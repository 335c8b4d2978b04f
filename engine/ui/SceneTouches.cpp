#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/Pointer.h"

namespace engine {
namespace {

const Registered<SceneTouches> registered;

std::vector<Ref<SceneTouches>>& All() {
  static Global<std::vector<Ref<SceneTouches>>> all;
  return *all;
}

}  // namespace

void SceneTouches::OnEnable() { All().push_back(this); }
void SceneTouches::OnDisable() { std::erase(All(), Ref(this)); }

void SceneTouches::AddHits(Vec2 screenPoint, std::vector<UiHit>& hits) {
  const std::size_t first = hits.size();
  for (const Ref<SceneTouches>& touches : All()) {
    const Ref<Camera> camera = touches ? touches->Object().Find<Camera>() : nullptr;
    if (!camera) continue;
    const Ray ray = camera->ScreenRay(screenPoint);
    for (const RayHit& hit : Physics::CastAll(ray, camera->farPlane, touches->layers, Triggers::Report)) {
      hits.push_back({hit.Object(), nullptr, hit.distance});
    }
  }
  std::stable_sort(hits.begin() + std::ptrdiff_t(first), hits.end(),
                   [](const UiHit& a, const UiHit& b) { return a.distance < b.distance; });
}

}  // namespace engine
