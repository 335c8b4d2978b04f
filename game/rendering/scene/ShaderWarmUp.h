#pragma once
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/render/Renderer.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// Shows every look that people, guns and effects can take, each for a frame and too small to be seen, while the loading
// screen still covers the battle: the first use of a shader stops the picture, on slow machines for half a second.
class ShaderWarmUp : public Component {
 public:
  struct Look {
    Ref<Material> material;
    std::string keywords;  // that code switches on in a battle, with blanks between
  };

  void OnStart() override;
  static void Fields(auto&& field) { field(Names<&ShaderWarmUp::m_looks, &ShaderWarmUp::m_mesh>); }

 private:
  Routine ShowAll();
  SceneObject& Show(const Look&, const SceneObject& camera);

  std::vector<Look> m_looks;
  Ref<Mesh> m_mesh;
};

}  // namespace game
