#include "engine/net/NetObject.h"
#include "game/meta/PlayerModel.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/IBotController.h"
#include "game/weapons/PlayerWeaponController.h"
#include "game/weapons/guns/Ballistics.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

constexpr float Range = 1000;
constexpr float FlashSeconds = 0.3f;

// The gun that is seen in other players' hands. Only a bot's gun shoots by itself, and chance decides whether it hits.
class EmptyWeaponController : public WeaponController {
 public:
  void Init(IPlayerWeaponController& owner, WeaponSlotType slot, const MainWeaponModel& equipped) override {
    WeaponController::Init(owner, slot, equipped);
    const Ref<RuntimePlayerSkinController> skin = Player().SkinController();
    if (!skin) return;
    for (Event<>* updated : {&skin->Updated, &skin->RemoteUpdated}) *updated += {this, &EmptyWeaponController::FitBody};
    FitBody();
  }

  using WeaponController::IsClickFire;

  void IsClickFire() override {
    WeaponController::IsClickFire();
    PlayFire();
    if (Player().IsBotControl()) Call(FlashSeconds, [this] { DisableFire(); });  // nobody tells when a bot stops firing
  }

  static void Fields(auto&& field) {
    WeaponController::Fields(field);
    field(Names<&EmptyWeaponController::m_meshTransform>);
  }

 protected:
  bool Cycle(const ShootQuestion& question) override {
    IsPressFire(true);
    return WeaponController::Cycle(question);
  }

  // Only a bot's gun shoots. Its shots pass through domes of the bot's own side.
  bool Shoot(const Ray& look) override {
    if (!Player().IsBotControl()) return false;
    for (const RayHit& hit : Physics::CastAll(GetRayShoot(look), Range, BotShootableLayers())) {
      SceneObject& root = hit.Object().Root();
      if (!IsDome(root)) {
        const auto victim = root.Find<IGamePlayerController>();
        const Ref<PlayerModel> model = victim ? victim->CurrentPlayerModel() : nullptr;  // null: still loading
        return model && AreOpponents(*Player().CurrentPlayerModel(), *model) && ShootAt(*victim, hit.point);
      }
      if (!IsDomeOfOpponents(root, Player())) continue;
      SpendRound();
      StartPause(Numbers().HitSpeed());
      SendDamage(*root.Find<NetObject>(), GetDamage(nullptr, hit.point), /*isHead=*/false);
      return true;
    }
    return false;
  }

 private:
  void FitBody() {
    const auto& offsets = Preset().RenderingOffsets().tpsOffsets;
    const auto body = static_cast<std::size_t>(Player().SkinController()->CurrentBodyType());
    if (body >= offsets.size()) return;
    offsets[body].Place(*m_meshTransform);
  }

  void SendDamage(NetObject& victim, int damage, bool isHead) const {
    PhotonMessages::SendDamageMessage(victim, To::All,
                                      {.damage = damage,
                                       .from = Object().Position(),
                                       .slot = SlotType(),
                                       .isCritical = isHead,
                                       .botId = Player().PlayerInitializationData().UserId});
  }

  bool ShootAt(IGamePlayerController& victim, Vec3 point) {
    SpendRound();
    StartPause(Numbers().HitSpeed());
    const BotShot shot = Player().Object().Find<IBotController>()->DrawShot();
    if (shot == BotShot::Miss) {
      Player().View()->Call<&PlayerWeaponController::OnShowFirePushEffect>(To::All);
      return false;
    }
    const bool isHead = shot == BotShot::Headshot;
    const int damage = GetDamage(victim, point);
    const float bonus = isHead ? Numbers().HeadshotBonus() : 0;
    SendDamage(*victim.View(), ToInt(static_cast<float>(damage) * (1 + bonus)), isHead);
    return true;
  }

  Ref<SceneObject> m_meshTransform;
};

const Registered<EmptyWeaponController> registered;

}  // namespace
}  // namespace game
