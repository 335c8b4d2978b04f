#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/PlainText.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// The first use of a shader stops the picture, on slow machines for half a second. So while the loading screen still
// covers the battle, this shows every look of people, guns and effects: each for a frame, and too small to be seen.
class ShaderWarmUp : public Component {
 public:
  struct Look {
    Ref<Material> material;
    std::string keywords;  // keywords that code switches on in a battle, with blanks between
  };

  void OnStart() override { StartRoutine(ShowAll()); }
  static void Fields(auto&& field) { field(Names<&ShaderWarmUp::m_looks, &ShaderWarmUp::m_mesh>); }

 private:
  // At the end destroys this object, since a battle needs the looks only once.
  Routine ShowAll() {
    co_await until([] { return bool(Camera::Main()); });
    for (const Look& look : m_looks) {
      if (!look.material || !Camera::Main()) continue;
      const Ref<SceneObject> shown = Show(look, Camera::Main()->Object());
      co_await nextFrame();
      if (Camera::Main()) Camera::Main()->Render();  // nothing else draws the camera behind the loading screen
      if (shown) shown->Destroy();
    }
    Object().Destroy();
  }

  SceneObject& Show(const Look& look, const SceneObject& camera) {
    SceneObject& object = SceneObject::Create("Look", Object());
    object.SetPosition(camera.Position() + camera.Forward() * 2.f);
    object.SetLocalScale(Vec3(0.001f));
    auto& renderer = object.Add<MeshRenderer>();
    renderer.mesh = m_mesh;
    renderer.SetMaterials({look.material});
    for (const std::string& keyword : WordsIn(look.keywords)) renderer.FirstMaterial()->SetKeyword(keyword, true);
    return object;
  }

  std::vector<Look> m_looks;
  Ref<Mesh> m_mesh;
};

static const Registered<ShaderWarmUp> registered;

}  // namespace game
