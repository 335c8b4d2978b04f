#pragma once
#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Scene.h"
#include "game/data/players/PlayerSkinContainer.h"
#include "game/foundation/TheGame.h"
#include "game/presentation/skin/ISkinAnimation.h"

namespace engine {
struct LightProbe;
class Material;
class Renderer;
class SkinnedMeshRenderer;
}  // namespace engine

namespace game {

struct ArmorAbility;
struct IAbilitiesData;
struct IGameModel;
class IResourceManager;
struct ISkinsSceneController;

struct SkinRoots {
  Ref<SceneObject> tpvRoot, fpvRoot, headBone;  // null fpvRoot: only others see this character
  bool removeAdditionalComponents = false;      // true: helmets have no swinging parts
};

// Dresses one character. What it makes hangs below its SkinRoots, and ends with them.
class PlayerSkinController {
 public:
  static constexpr std::array Parts{BodyPart::Helmet, BodyPart::Head, BodyPart::Body};

  PlayerSkinController(ISkinsSceneController&, game::BodyType, SkinRoots, Ref<ISkinAnimation> host);

  const PlayerAppearance& Configuration() const { return m_configuration; }
  void LoadConfiguration();  // takes the looks from the player's profile
  void LoadConfiguration(const PlayerAppearance& appearance) { m_configuration = appearance; }

  // These show what was loaded. A part whose model is missing stays as it was.
  void UpdateTPVSkins();
  void UpdateFPVSkin();

  // These change the looks, and show that at once.
  void SetBodyPart(BodyPart part, std::string id);
  void SetBodyType(game::BodyType type);  // with the clothes that the profile has for this type
  void SetRandomized();
  // True: helmets put on from now on have no swinging parts.
  void SetRemoveAdditionalComponents(bool remove) { m_roots.removeAdditionalComponents = remove; }

  game::BodyType BodyType() const { return m_configuration.Type; }
  Ref<PlayerSkinContainer> CurrentContainer() const { return m_container; }
  Ref<AnimatorController> GetSkinAnimByName(game::BodyType type) const;

  std::vector<Ref<ArmorAbility>> GetAllAbilities() const;  // of all that the character wears
  Ref<ArmorAbility> GetBodyPartAbility(BodyPart part) const;
  void SetBodyPartAbility(BodyPart part, std::string presetId);  // replaces the part's own; "": the part grants none
  bool IsBodyPartAbilityContainer(BodyPart part) const;          // whether the part can grant an ability

  std::vector<Ref<Renderer>> GetThirdPersonRenderers(BodyPart part) const;  // the finest level of detail first
  std::array<Ref<Renderer>, 3> CurrentThirdPersonRenderers() const;         // each part's present level of detail
  void ForAllThirdPersonRenderersDo(const std::function<void(Renderer&)>& action) const;
  void EnableThirdPersonRenderers(bool on);
  void ChangeRenderersProps(int layer, const LightProbe* light);  // layer -1: stays as it is

  void SetMaterial(Ref<Material> material, bool fpv);  // covers the arms (fpv) or the body; null: uncovers both
  void ResetMaterial();

 private:
  struct Worn {
    std::optional<std::string> id;      // unset: nothing has been built
    std::vector<Ref<Renderer>> pieces;  // one for each level of detail
    std::optional<std::string> ability;
  };

  Worn& Of(BodyPart part) { return m_worn[static_cast<std::size_t>(part)]; }
  const Worn& Of(BodyPart part) const { return m_worn[static_cast<std::size_t>(part)]; }
  void Load(const PlayerAppearance& appearance);
  bool SubstitutesHead() const;
  void MergeSkeleton();
  void UpdatePart(BodyPart part, bool substitutesHead);
  void Build(BodyPart part, const SceneObject& model, bool isPainted);
  void Place(BodyPart part, SkinnedMeshRenderer& renderer, bool isPainted);
  void Remove(BodyPart part);
  void Paint(Renderer& renderer) const;
  void UseAnimator();

  Ref<ISkinsSceneController> m_skins;
  SkinRoots m_roots;
  Ref<ISkinAnimation> m_host;
  Ref<PlayerSkinContainer> m_container;
  PlayerAppearance m_configuration;
  std::array<Worn, Parts.size()> m_worn;
  std::vector<Ref<Renderer>> m_arms;
  std::vector<Ref<SceneObject>> m_extraBones;

  LazyInjection<IGameModel> m_gameModel;
  LazyInjection<IAbilitiesData> m_abilitiesData;
  LazyInjection<IResourceManager> m_resourceManager;
};

}  // namespace game
