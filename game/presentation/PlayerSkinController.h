#pragma once
#include <functional>
#include <string>
#include <vector>
#include "engine/core/Scene.h"
#include "game/data/PlayerSkinContainer.h"
#include "game/presentation/ISkinAnimation.h"

namespace engine {
struct LightProbe;
class Material;
class Renderer;
}  // namespace engine

namespace game {

struct ArmorAbility;
struct ISkinsSceneController;

struct SkinRoots {
  Ref<SceneObject> tpvRoot, fpvRoot, headBone;  // no fpvRoot: seen by others only
  bool removeAdditionalComponents = false;      // of helmets' extra bones: they hang still
};

// Dresses one character.
class PlayerSkinController {
 public:
  PlayerSkinController(ISkinsSceneController&, game::BodyType, SkinRoots, Ref<ISkinAnimation> host = {});

  const PlayerAppearance& Configuration() const;
  void LoadConfiguration();  // the profile's
  void LoadConfiguration(const PlayerAppearance&);
  void UpdateTPVSkins();  // what was loaded is seen from here on
  void UpdateFPVSkin();
  void SetBodyPart(BodyPart, std::string id);  // and these two at once
  void SetBodyType(game::BodyType);

  game::BodyType BodyType() const;
  Ref<PlayerSkinContainer> CurrentContainer() const;
  std::vector<Ref<ArmorAbility>> GetAllAbilities() const;  // of what it wears

  void EnableThirdPersonRenderers(bool);
  void ForAllThirdPersonRenderersDo(std::function<void(Renderer&)>);
  void ChangeRenderersProps(int layer, const LightProbe* light);  // layer -1: as it is
  void SetMaterial(Ref<Material>, bool fpv);
  void ResetMaterial();
};

}  // namespace game
