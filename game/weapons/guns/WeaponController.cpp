#include "game/weapons/guns/WeaponController.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/battle/BattleEvents.h"
#include "game/data/abilities/AbilitySkinsContainer.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/input/aim/IAutoAimController.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/rendering/IDecalsController.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

constexpr int PooledEffects = 10;
constexpr double HolsterSeconds = 0.5;

}  // namespace

void WeaponController::OnCreate() { m_renderers = Object().FindAllInChildren<RendererManager>(Which::All); }

void WeaponController::Init(IPlayerWeaponController& owner, WeaponSlotType slot, const MainWeaponModel& equipped) {
  m_owner = owner;
  m_player = owner.PlayerController();
  m_animation = m_player->AnimationSyncController();
  m_autoAim = m_player->Object().Find<IAutoAimController>();
  if (const Ref<CameraInfoModel> rig = m_player->CameraInfo()) m_camera = rig->mainCamera;
  m_slotType = slot;
  m_equipped = equipped;
  m_preset = dynamic_cast<WeaponContainer*>(equipped.Preset().Get());
  m_player->InvisibilityChanged += By(this, [this](bool on) { ShowInvisibility(*m_player, Object(), on); });
  m_preset->PresetUpdated += {this, &WeaponController::ResetState};
  m_rechargeRate = Numbers().RechargeRate();
  m_pause = Numbers().HitSpeed();
  Broadcaster::On<SettingsChanged>() += {this, &WeaponController::OnSettingsChanged};
  Broadcaster::On<KillLocalEnemy>() += {this, &WeaponController::OnKill};
  OnSettingsChanged();
  m_abilities = CreateAbilities(m_preset->abilitiesContainer, *m_player, *this);
  ResetAmmo();
  for (const Ref<SceneObject>& effect : {m_preset->tracerPrefab, m_info.smokeFx})
    if (effect) ObjectPool::CreatePool(*effect, PooledEffects);
  if (const auto decals = FindController<IDecalsManager>()) decals->LoadSpecialDecals(m_info.specialDecalGroup);
  TryPaintWeaponGameObject(m_preset->SkinContainer(), Object(), m_equipped.SkinId);
}

void WeaponController::OnSettingsChanged() {
  m_info.SetSparksEnable(SettingsModel::Instance().CurrentConfig().ShowWeaponSparksGraphics);
}

void WeaponController::OnEnable() {
  m_acceleration = 0;
  ResetState();
}

void WeaponController::OnDisable() {
  ResetState();
  if (m_meshCoroutine.IsRunning()) AnimateAim(false);  // lowers the gun now: the routine that would do so stops
}

void WeaponController::ResetState() {
  OnReloadingFinished(/*aborted=*/true);
  m_needReloadOnActive = m_isPressFire = false;
  for (const auto& ability : m_abilities) ability->Reset();
  if (!m_isAimActive) ChangeMeshView(true);
  DisableFire();
}

Vec3 WeaponController::TracerPoint() const {
  if (!m_camera) return m_info.tracerPoint->Position();
  const int fov = SettingsModel::Instance().CurrentConfig().FovOf(m_preset->fov);
  return m_info.FovFixedTracerPoint(*m_camera, static_cast<float>(fov));
}

// --- how the gun is drawn and put away

void WeaponController::ActivateWeapon() {
  Object().SetActive(true);
  m_removeCoroutine.Stop();
  m_needReloadOnActive = m_magazine.clip == 0 && SettingsModel::Instance().CurrentConfig().ReloadOnChangeWeapon;
  if (m_animation) {
    m_animation->SetAnimatorController(CurrentAnimatorController());
    if (m_player->IsCurrentPlayer()) m_animation->AnimateUncoverLocal();
    m_animation->SetAttackSpeed(Numbers().HitSpeed());
  }
  WeaponActivated.Raise();
}

Ref<AnimatorController> WeaponController::CurrentAnimatorController() const {
  const Ref<RuntimePlayerSkinController> skin = m_player->SkinController();
  if (!skin) return nullptr;
  const BodyType worn = skin->CurrentBodyType();  // unknown: the first gun is drawn before the player is dressed
  const BodyType body = worn == BodyType::Unknown ? m_player->PlayerInitializationData().SkinConfiguration.Type : worn;
  const auto found = std::ranges::find(m_animInfo, body, &SkinAnimInfo::bodyType);
  return found == m_animInfo.end() ? nullptr : found->animatorController;
}

RoutineHandle WeaponController::DeactivateWeapon(bool force) {
  OnReloadingFinished(/*aborted=*/true);
  m_isAimActive = m_isPressFire = false;
  m_autoShoot.Disengage();
  m_nextShootTime = 0;
  ChangeStateViewNoDamage(false, {});
  if (force || !Object().IsActive()) {
    Object().SetActive(false);
    return {};
  }
  if (m_removeCoroutine.IsRunning()) return m_removeCoroutine;
  if (m_animation) m_animation->AnimateRemoveLocal();
  return m_removeCoroutine = StartRoutine(Holster());
}

Routine WeaponController::Holster() {
  co_await seconds(HolsterSeconds);
  Object().SetActive(false);
}

// --- how the gun is held

void WeaponController::ChangeStateAim(bool aim, bool force) {
  if (!m_preset->isAimAvailable || aim == m_isAimActive) return;
  m_isAimActive = aim;
  m_meshCoroutine.Stop();
  if (m_preset->isSpriteAim && !aim && !force) {
    m_meshCoroutine = StartRoutine(ChangeStateMeshAim(true));
    return;
  }
  AnimateAim(aim);
  if (!m_preset->isSpriteAim) return;
  if (aim) {
    m_meshCoroutine = StartRoutine(ChangeStateMeshAim(false));
  } else {
    ChangeMeshView(true);
  }
}

// Hides the gun while the player looks through a scope, and shows it again before it is lowered.
Routine WeaponController::ChangeStateMeshAim(bool visible) {
  co_await seconds(visible ? m_preset->meshTurnOnTime : m_preset->meshTurnOffTime);
  ChangeMeshView(visible);
  if (visible) AnimateAim(false);
}

void WeaponController::AnimateAim(bool aim) const {
  if (!m_animation) return;
  aim ? m_animation->AnimateStartAim() : m_animation->AnimateEndAim();
  m_animation->AnimateAim(aim);
}

float WeaponController::MoveSpeedModifier() const {
  if (m_isAimActive) return Numbers().AimSpeedModifier();
  const bool isFiring = m_preset->shots == ShootingMode::Automatic && (m_isPressFire || m_autoShoot.IsEngaged());
  return Numbers().DefaultSpeedModifier() * (isFiring ? Numbers().ShootSpeedModifier() : 1);
}

void WeaponController::ChangeMeshView(bool visible) {
  for (const Ref<RendererManager>& renderer : m_renderers) renderer->Renderer().Enable(visible);
}

void WeaponController::ChangeStateViewNoDamage(bool isActive, Color color) {
  for (const Ref<RendererManager>& renderer : m_renderers) ColorNoDamage(*renderer, isActive, color);
}

void ColorNoDamage(RendererManager& renderer, bool isActive, Color color) {
  static const ShaderName edges[] = {"_EdgeColorNear", "_EdgeColorFar"}, strokes1 = "_StrokesColor1",
                          strokes2 = "_StrokesColor2";
  const Color shown = isActive ? color : Color{0, 0, 0, 0};
  for (const ShaderName& edge : edges) renderer.SetColor(edge, shown);
  renderer.SetColor(strokes1, shown);
  renderer.SetColor(strokes2, Lerp(Color{0, 0, 0, 0}, shown, 0.5f));
}

void WeaponController::SetRenderTexture(Ref<Texture> picture) {
  if (m_renderedWeapon) m_renderedWeapon->Destroy();
  m_renderedWeapon = picture;
}

void ShowInvisibility(const IGamePlayerController& holder, const SceneObject& held, bool isInvisible) {
  const bool isMine = holder.IsCurrentPlayer();
  const Ref<RuntimePlayerSkinController> skin = holder.SkinController();
  const Ref<AbilitySkinsContainer> looks = skin ? skin->AbilitySkins() : nullptr;
  if (!looks || (!isMine && !holder.IsEnemy())) return;
  const Ref<Material> look = isInvisible ? looks->GetMaterial(isMine, AbilitySkinType::Invisibility) : nullptr;
  for (const Ref<RendererManager>& renderer : held.FindAllInChildren<RendererManager>(Which::All)) {
    if (look) {
      renderer->ChangeMaterial(look);
    } else {
      renderer->ResetMaterials();
    }
  }
  if (look) look->Destroy();
}

}  // namespace game
