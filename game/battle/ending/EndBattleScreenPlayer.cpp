#include "game/battle/ending/EndBattleScreenPlayer.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/battle/EndBattleScene.h"
#include "game/data/weapons/RenderingOffsets.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/presentation/skin/ISkinsSceneController.h"
#include "game/presentation/skin/PlayerSkinController.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

EndBattleScreenPlayer::EndBattleScreenPlayer() = default;
EndBattleScreenPlayer::~EndBattleScreenPlayer() = default;

Ref<Animator> EndBattleScreenPlayer::PlayerAnimator() const { return Object().FindInChildren<Animator>(Which::All); }

void EndBattleScreenPlayer::Init(const BattleFinishedPlayer& data) {
  m_data = data;
  Dress();
  GetWeapon();
}

void EndBattleScreenPlayer::Dress() {
  const auto skins = FindController<ISkinsSceneController>();
  m_skin = std::make_unique<PlayerSkinController>(
      *skins, BodyType::HumanMale, SkinRoots{.tpvRoot = Object(), .headBone = m_headBone}, Ref<ISkinAnimation>(*this));
  m_skin->LoadConfiguration(m_data.SkinConfiguration);
  m_skin->UpdateTPVSkins();
  const auto body = static_cast<std::size_t>(m_skin->BodyType());
  for (const Ref<Renderer>& shadow : m_fakeShadowMeshes)  // several body types may share a shadow
    shadow->Enable(body < m_fakeShadowMeshes.size() && shadow == m_fakeShadowMeshes[body]);
}

void EndBattleScreenPlayer::GetWeapon() {
  const int id = m_weaponIndexFromPlayerData ? m_data.WeaponId : m_defaultWeaponIndex;
  const auto* weapon = WeaponConfigs().Find(id);
  if (!weapon) return;
  TheGame::ioc().getClass<IWeaponFactory>()->GetWeapon(
      weapon->ResourceName(), WeaponVisionType::Shop, OperationPriority::Low,
      {this, [this, name = weapon->ResourceName()](Ref<SceneObject> made) { TakeWeapon(made, name); }});
}

void EndBattleScreenPlayer::TakeWeapon(Ref<SceneObject> weapon, const std::string& name) {
  const Ref<IWeaponPreset> preset = TheGame::ioc().getClass<IWeaponFactory>()->GetWeaponPreset(name);
  if (!weapon || !preset) return;
  TryPaintWeaponGameObject(preset->SkinContainer(), *weapon, m_data.WeaponSkinId);
  weapon->SetParent(m_weaponParent, Keep::LocalPose);
  const auto& offsets = preset->RenderingOffsets().inventoryViewOffsets;
  const auto body = static_cast<std::size_t>(m_skin->BodyType());
  if (body >= offsets.size()) return;
  offsets[body].Place(*weapon);
}

void EndBattleScreenPlayerCollection::OnCreate() { ControllersManager::Instance().AddController(this); }

void EndBattleScreenPlayerCollection::OnStart() {
  const Ref<BattleFinishedData> result = EndBattleScene::LastBattleFinishedData();
  std::vector<const BattleFinishedPlayer*> shown;
  if (result && result->Result != BattleFinishedData::MatchResult::Draw) shown = result->PotentialPlayersToShow();
  Vec3 sum{0};
  int count = 0;
  for (const Ref<EndBattleScreenPlayer>& player : m_players) {
    const auto place = static_cast<std::size_t>(player->PlayerDataIndex());
    player->Object().SetActive(place < shown.size());
    if (place >= shown.size()) continue;
    player->Init(*shown[place]);
    PlayerInitialized.Raise(*player);
    sum += player->Object().Position();
    ++count;
  }
  if (count > 0) m_cameraLookAtPosition = sum / static_cast<float>(count);
}

void EndBattleScreenPlayerCollection::OnLateFrame() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Vec3 target = m_cameraLookAtPosition + m_cameraLookPositionOffset;
  camera->Object().SetRotation(LookRotation(target - camera->Object().Position()));
}

static const Registered<EndBattleScreenPlayer> registered;
static const Registered<EndBattleScreenPlayerCollection> registeredCollection;

}  // namespace game
