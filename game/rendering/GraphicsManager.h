#pragma once
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Material;
}

namespace game {

struct GraphicEffectsContainer;

struct IGraphicsManager {  // in the registry
  virtual ~IGraphicsManager() = default;
  virtual Ref<GraphicEffectsContainer> EffectsContainer() const = 0;
};

class GraphicsManager : public BaseGameObject, public IGraphicsManager {
 public:
  static Ref<GraphicsManager> Instance();
  bool ShadowForAllPlayers = true;  // or only for those near

  // The weapon in one's hands has a view of its own.
  static Mat4 GetWeaponFovProjection(float degrees);
  void SetFOV(float degrees);
  void SetOffset(Vec3);
  void SetWeaponFOVandOffset(float degrees, Vec3 offset);

  static void SetTransparent(Material&, bool);
  void SetOutlineEnabled(bool);
  void SetStrokesEnabled(bool);
  void SetOutlineAlpbha(float);
  void SetStrokesAlpbha(float);
  void enableGraphicManager(bool);
  Ref<GraphicEffectsContainer> EffectsContainer() const override;
};

}  // namespace game
