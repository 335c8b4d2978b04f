#include "game/presentation/skin/RuntimePlayerSkinController.h"

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "engine/render/Renderer.h"
#include "game/data/abilities/ActiveAbility.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/player/IGamePlayerController.h"
#include "game/presentation/skin/ISkinsSceneController.h"

namespace game {
namespace {

Event<bool>& SkeletonChanaged() {
  static Global<Event<bool>> event;
  return *event;
}

}  // namespace

RuntimePlayerSkinController::~RuntimePlayerSkinController() { DropAbilityMaterial(); }

SkinRoots RuntimePlayerSkinController::Roots() const {
  SkinRoots roots{m_TPVRoot, m_FPVRoot, m_headBone, m_removeAdditionalComponents};
  const Ref<ISkinHelperModel> rig = Object().Find<ISkinHelperModel>();
  if (!rig) return roots;
  if (!roots.tpvRoot && !roots.fpvRoot) {
    roots.tpvRoot = rig->M_TPVRoot();
    roots.fpvRoot = rig->M_FPVRoot();
  }
  if (!roots.headBone) roots.headBone = rig->HeadBone();
  return roots;
}

Ref<Animator> RuntimePlayerSkinController::PlayerAnimator() const {
  if (m_playerAnimator) return m_playerAnimator;
  const Ref<ISkinHelperModel> rig = Object().Find<ISkinHelperModel>();
  return rig ? rig->PlayerAnimator() : nullptr;
}

void RuntimePlayerSkinController::Create(BodyType type) {
  if (m_skinController) return;
  const Ref<ISkinsSceneController> skins = FindController<ISkinsSceneController>();
  m_skinController = std::make_unique<PlayerSkinController>(*skins, type, Roots(), this);
}

void RuntimePlayerSkinController::OnPlayerInitialized() {
  SkeletonChanaged() += {this, &RuntimePlayerSkinController::OnModifySkeleton};
  const auto* fighter = dynamic_cast<IGamePlayerController*>(Controller().Get());
  const PlayerAppearance* given = fighter ? &fighter->PlayerInitializationData().SkinConfiguration : nullptr;
  Create(given ? given->Type : BodyType::HumanMale);
  if (Controller()->IsCurrentPlayer() && Controller()->IsPlayer()) {
    SendCurrentConfiguration();
    if (!Roots().fpvRoot) return;
    m_skinController->UpdateFPVSkin();
    Updated.Raise();
  } else if (given) {  // null in the lobby: there the owner's client sends the looks
    SendCurrentConfiguration(*given);
  }
}

void RuntimePlayerSkinController::OnPlayerUnInitialized() {
  SkeletonChanaged() -= {this, &RuntimePlayerSkinController::OnModifySkeleton};
}

void RuntimePlayerSkinController::SendCurrentConfiguration() {
  if (!m_skinController) return;  // the character isn't dressed yet, and will get the profile's looks anyway
  m_skinController->LoadConfiguration();
  SendCurrentConfiguration(PlayerAppearance(m_skinController->Configuration()));
}

void RuntimePlayerSkinController::SendCurrentConfiguration(const PlayerAppearance& appearance) {
  m_skinController->LoadConfiguration(appearance);
  m_skinController->UpdateTPVSkins();
  if (Controller()->IsControlable() && Controller()->View()) {
    ByteWriter writer;
    appearance.Write(writer);
    Controller()->View()->Call<&RuntimePlayerSkinController::SendSkinConfigurationRPC>(To::OthersKept,
                                                                                       writer.Payload());
  }
  Updated.Raise();
}

void RuntimePlayerSkinController::ListCalls(Calls& calls) {
  calls.On<From::Controller, &RuntimePlayerSkinController::SendSkinConfigurationRPC>();
}

void RuntimePlayerSkinController::SendSkinConfigurationRPC(const Bytes& bytes) {
  ByteReader reader(bytes);
  const PlayerAppearance appearance = PlayerAppearance::Restore(reader);
  if (!reader.Ok()) return CinderLog::LogError("{0} was told unreadable looks", Object().name);
  Controller()->OnPlayerControllerInitialized(By(this, [this, appearance] {
    Create(appearance.Type);
    m_skinController->LoadConfiguration(appearance);
    m_skinController->UpdateTPVSkins();
    RemoteUpdated.Raise();
  }));
}

void RuntimePlayerSkinController::WhenMine(std::function<void()> change) {
  Controller()->OnPlayerControllerInitialized(By(this, [this, change] {
    if (Controller()->IsControlable()) change();
  }));
}

void RuntimePlayerSkinController::SetBodyPart(BodyPart part, std::string id) {
  WhenMine([this, part, id] {
    m_skinController->SetBodyPart(part, id);
    Updated.Raise();
  });
}

void RuntimePlayerSkinController::SetBodyType(BodyType type) {
  WhenMine([this, type] {
    m_skinController->SetBodyType(type);
    Updated.Raise();
  });
}

void RuntimePlayerSkinController::SetAbility(BodyPart part, std::string presetId) {
  WhenMine([this, part, presetId] { m_skinController->SetBodyPartAbility(part, presetId); });
}

void RuntimePlayerSkinController::Randomize() {
  WhenMine([this] {
    m_skinController->SetRandomized();
    SendCurrentConfiguration(PlayerAppearance(m_skinController->Configuration()));
  });
}

void RuntimePlayerSkinController::SetRemoveAdditionalComponents(bool remove) { SkeletonChanaged().Raise(remove); }

void RuntimePlayerSkinController::OnModifySkeleton(bool remove) {
  m_removeAdditionalComponents = remove;
  m_skinController->SetRemoveAdditionalComponents(remove);
  m_skinController->UpdateTPVSkins();
}

void RuntimePlayerSkinController::SetMaterialForSkin(AbilitySkinType type, bool fpv) {
  if (!m_skinController) return;
  m_skinController->ResetMaterial();
  DropAbilityMaterial();
  if (type == AbilitySkinType::None || !m_abilitySkinsContainer) return;
  m_abilityMaterial = m_abilitySkinsContainer->GetMaterial(fpv, type);
  m_skinController->SetMaterial(m_abilityMaterial, fpv);
}

void RuntimePlayerSkinController::DropAbilityMaterial() {
  if (m_abilityMaterial) m_abilityMaterial->Destroy();
}

const PlayerAppearance* RuntimePlayerSkinController::Configuration() const {
  return m_skinController ? &m_skinController->Configuration() : nullptr;
}

BodyType RuntimePlayerSkinController::CurrentBodyType() const {
  return m_skinController ? m_skinController->BodyType() : BodyType::Unknown;
}

Ref<PlayerSkinContainer> RuntimePlayerSkinController::SkinContainer() const {
  return m_skinController ? m_skinController->CurrentContainer() : nullptr;
}

std::string RuntimePlayerSkinController::GetBodyPartId(BodyPart part) const {
  return m_skinController ? m_skinController->Configuration().Part(part) : "";
}

std::vector<Ref<ArmorAbility>> RuntimePlayerSkinController::GetAllAbilities() const {
  return m_skinController ? m_skinController->GetAllAbilities() : std::vector<Ref<ArmorAbility>>();
}

bool RuntimePlayerSkinController::IsBodyPartAbilityContainer(BodyPart part) const {
  return m_skinController && m_skinController->IsBodyPartAbilityContainer(part);
}

std::string RuntimePlayerSkinController::GetBodyPartAbilityId(BodyPart part) const {
  const Ref<ArmorAbility> ability = m_skinController ? m_skinController->GetBodyPartAbility(part) : nullptr;
  return ability ? ability->presetId : "";
}

int RuntimePlayerSkinController::GetIndexBody() const {
  return FindController<ISkinsSceneController>()->GetBodyIndex(CurrentBodyType());
}

void RuntimePlayerSkinController::EnableThirdPersonRenderers(bool on) {
  if (m_skinController) m_skinController->EnableThirdPersonRenderers(on);
}

void RuntimePlayerSkinController::ForAllThirdPersonRenderersDo(const std::function<void(Renderer&)>& action) const {
  if (m_skinController) m_skinController->ForAllThirdPersonRenderersDo(action);
}

std::array<Ref<Renderer>, 3> RuntimePlayerSkinController::CurrentThirdPersonRenderers() const {
  return m_skinController ? m_skinController->CurrentThirdPersonRenderers() : std::array<Ref<Renderer>, 3>();
}

static const Registered<RuntimePlayerSkinController> registered;

}  // namespace game
