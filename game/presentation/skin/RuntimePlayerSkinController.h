#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/Calls.h"
#include "game/data/abilities/AbilitySkinsContainer.h"
#include "game/player/PlayerComponent.h"
#include "game/presentation/skin/PlayerSkinController.h"

namespace game {

// The looks of a character in a room. The owner's client tells the others.
class RuntimePlayerSkinController final : public PlayerComponent, public ISkinAnimation, public NetCalls {
 public:
  ~RuntimePlayerSkinController() override;

  const PlayerAppearance* Configuration() const;  // null: not dressed yet
  BodyType CurrentBodyType() const;
  Ref<PlayerSkinContainer> SkinContainer() const;
  Ref<SceneObject> HeadPoint() const { return m_headPoint; }
  std::string GetBodyPartId(BodyPart part) const;

  std::vector<Ref<ArmorAbility>> GetAllAbilities() const;
  bool IsBodyPartAbilityContainer(BodyPart part) const;
  std::string GetBodyPartAbilityId(BodyPart part) const;  // "": the part grants none
  int GetIndexBody() const;                               // index of its body type in AvailableSkins

  void SendCurrentConfiguration();  // sends the looks that the profile has
  void SendCurrentConfiguration(const PlayerAppearance& appearance);

  // These only work on the owner's client. They wait until the player is initialized.
  void SetBodyPart(BodyPart part, std::string id);
  void SetBodyType(BodyType type);
  void SetAbility(BodyPart part, std::string presetId);
  void Randomize();

  void EnableThirdPersonRenderers(bool on);
  void ForAllThirdPersonRenderersDo(const std::function<void(Renderer&)>& action) const;
  std::array<Ref<Renderer>, 3> CurrentThirdPersonRenderers() const;
  void SetMaterialForSkin(AbilitySkinType type, bool fpv);                             // None: the skin's own material
  Ref<AbilitySkinsContainer> AbilitySkins() const { return m_abilitySkinsContainer; }  // held things use them, too

  Event<> Updated;                                         // this client has changed the looks
  Event<> RemoteUpdated;                                   // the owner's client has changed the looks
  static void SetRemoveAdditionalComponents(bool remove);  // true: helmets put on from now on have no swinging parts

  const std::vector<SkinAnimInfo>& AnimInfo() const override { return m_animInfo; }
  Ref<Animator> PlayerAnimator() const override;

  void OnPlayerInitialized() override;
  void OnPlayerUnInitialized() override;
  void ListCalls(Calls& calls) override;

  static void Fields(auto&& field) {
    using T = RuntimePlayerSkinController;
    PlayerComponent::Fields(field);
    // Optional: what a template doesn't set comes from the player's rig.
    field(Names<&T::m_TPVRoot, &T::m_FPVRoot, &T::m_headBone, &T::m_playerAnimator>, Optional);
    field(Names<&T::m_headPoint, &T::m_animInfo, &T::m_removeAdditionalComponents, &T::m_abilitySkinsContainer>);
  }

 private:
  void Create(BodyType type);
  SkinRoots Roots() const;
  void WhenMine(std::function<void()> change);
  void SendSkinConfigurationRPC(const Bytes& appearance);
  void OnModifySkeleton(bool remove);
  void DropAbilityMaterial();

  Ref<SceneObject> m_TPVRoot, m_FPVRoot, m_headPoint, m_headBone;
  std::vector<SkinAnimInfo> m_animInfo;
  bool m_removeAdditionalComponents = false;
  Ref<Animator> m_playerAnimator;
  Ref<AbilitySkinsContainer> m_abilitySkinsContainer;
  Ref<Material> m_abilityMaterial;
  std::unique_ptr<PlayerSkinController> m_skinController;  // null until the player is initialized
};

}  // namespace game
