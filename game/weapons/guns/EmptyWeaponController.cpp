#include "game/weapons/guns/EmptyWeaponController.h"

#include "engine/net/NetObject.h"
#include "engine/physics/Collider.h"
#include "game/bots/IBotController.h"
#include "game/meta/PlayerModel.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/guns/Ballistics.h"

namespace game {
namespace {

constexpr float Range = 1000;
constexpr float FlashSeconds = 0.3f;

}  // namespace

void EmptyWeaponController::Init(IPlayerWeaponController& owner, WeaponSlotType slot, const MainWeaponModel& equipped) {
  WeaponController::Init(owner, slot, equipped);
  const Ref<RuntimePlayerSkinController> skin = Player().SkinController();
  if (!skin) return;
  for (Event<>* updated : {&skin->Updated, &skin->RemoteUpdated}) *updated += {this, &EmptyWeaponController::FitBody};
  FitBody();
}

void EmptyWeaponController::FitBody() {
  const auto& offsets = Preset().RenderingOffsets().tpsOffsets;
  const auto body = static_cast<std::size_t>(Player().SkinController()->CurrentBodyType());
  if (body >= offsets.size()) return;
  m_meshTransform->SetLocalPosition(offsets[body].position);
  m_meshTransform->SetLocalRotation(FromEuler(offsets[body].rotation));
  m_meshTransform->SetLocalScale(Vec3(offsets[body].scale));
}

void EmptyWeaponController::IsClickFire() {
  WeaponController::IsClickFire();
  PlayFire();
  if (Player().IsBotControl()) Call(FlashSeconds, [this] { DisableFire(); });  // nobody tells when a bot stops
}

bool EmptyWeaponController::UpdateCycle(const ShootQuestion& question) {
  IsPressFire(true);
  return WeaponController::UpdateCycle(question);
}

bool EmptyWeaponController::Shoot(const Ray& look) {
  if (!Player().IsBotControl()) return false;
  const auto hit = Physics::Cast(GetRayShoot(look), Range, BotShootableLayers());
  if (!hit) return false;
  const Ref<IGamePlayerController> victim = hit->Object().FindInParents<IGamePlayerController>();
  if (!victim || !AreOpponents(*Player().CurrentPlayerModel(), *victim->CurrentPlayerModel())) return false;
  return ShootAt(*victim, hit->point);
}

bool EmptyWeaponController::ShootAt(IGamePlayerController& victim, Vec3 point) {
  SpendRound();
  StartPause(Numbers().HitSpeed());
  const BotShot shot = Player().Object().Find<IBotController>()->DrawShot();
  if (shot == BotShot::Miss) {
    Player().View()->Call("OnShowFirePushEffect", To::All);
    return false;
  }
  const bool isHead = shot == BotShot::Headshot;
  const int damage = GetDamage(victim, point);
  PhotonMessages::SendDamageMessage(*victim.View(), To::All,
                                    {.damage = isHead ? HeadDamage(damage, Numbers()) : damage,
                                     .from = Object().Position(),
                                     .slot = SlotType(),
                                     .isCritical = isHead,
                                     .botId = Player().PlayerInitializationData().UserId});
  return true;
}

static const Registered<EmptyWeaponController> registered;

}  // namespace game
