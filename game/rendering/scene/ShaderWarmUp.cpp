#include "game/rendering/scene/ShaderWarmUp.h"

#include <sstream>

#include "engine/render/Camera.h"

namespace game {

void ShaderWarmUp::OnStart() { StartRoutine(ShowAll()); }

// Ends with its object: no battle needs it twice.
Routine ShaderWarmUp::ShowAll() {
  co_await until([] { return bool(Camera::Main()); });
  for (const Look& look : m_looks) {
    if (!look.material || !Camera::Main()) continue;
    const Ref<SceneObject> shown = Show(look, Camera::Main()->Object());
    co_await nextFrame();
    if (Camera::Main()) Camera::Main()->Render();  // behind the loading screen nobody else draws it
    if (shown) shown->Destroy();
  }
  Object().Destroy();
}

SceneObject& ShaderWarmUp::Show(const Look& look, const SceneObject& camera) {
  SceneObject& object = SceneObject::Create("Look", Object());
  object.SetPosition(camera.Position() + camera.Forward() * 2.f);
  object.SetLocalScale(Vec3(0.001f));
  auto& renderer = object.Add<MeshRenderer>();
  renderer.mesh = m_mesh;
  renderer.SetMaterials({look.material});
  std::istringstream keywords(look.keywords);
  for (std::string keyword; keywords >> keyword;) renderer.FirstMaterial()->SetKeyword(keyword, true);
  return object;
}

static const Registered<ShaderWarmUp> registered;

}  // namespace game
