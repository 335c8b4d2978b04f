#pragma once
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Material;
}

namespace game {

struct DesaturateLook {
  bool desaturateTextColor = true;
  Ref<Material> customMaterial = {};  // none: the usual one
};

// How a part of the interface looks while something is the matter. Each owner has one effect on an object; the strongest is
// seen: desaturated, then grey, then a material.
struct GuiEffect {
  static void Desaturate(SceneObject&, const Tracked& owner, const DesaturateLook& = {});
  static void DesaturateEnable(bool enable, SceneObject&, const Tracked& owner, const DesaturateLook& = {});
  static void GrayEffect(SceneObject&, const Tracked& owner);
  static void SetCustomMaterial(SceneObject&, const Tracked& owner, Ref<Material>, bool recursive);
  static void Reset(SceneObject&, const Tracked& owner);
};

}  // namespace game
