// What one sees of the world in a battle, compared with what it was before: each map, each kind of gun, each ability, a
// death. The signs on the screen are compared in tests/signs/.
#include <gtest/gtest.h>

#include "engine/core/Bytes.h"
#include "engine/core/Random.h"
#include "engine/render/UiDrawing.h"
#include "engine/testing/StoredPicture.h"
#include "engine/testing/TestPeer.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/battle/RespawnController.h"
#include "game/data/settings/IClientSettings.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/player/PlayerTags.h"
#include "game/player/records/PlayerData.h"
#include "game/presentation/PlayerEffectModel.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/Hands.h"
#include "tests/OtherContent.h"
#include "tests/TestGame.h"

namespace game {
namespace {

struct Used {
  const char* ability;
  double held;     // seconds from the key's press to the picture of the ability in the hand
  double seconds;  // seconds from the key's release to the picture of what the ability does
  float down = 0;  // metres below the opponent's middle at which the player looks
};
struct Motion {
  const char* call;
  NetValues how;
  double seconds;  // from the call to the picture
};
struct View {
  const char* name;
  Vec3 from, to;
};
struct Part {
  const char *mode, *scene;
  int place;                // the player's spawn, by its number
  std::array<int, 2> guns;  // their ids
  std::vector<Used> abilities;
  const char* theirs;           // what Eve, the opponent, has thrown
  EffectType effect;            // an effect that one sees on Eve
  std::vector<Motion> motions;  // Eve's movements
  // At high quality, for mirrors and glare.
  std::vector<View> views = {};
};
void PrintTo(const Part& part, std::ostream* to) { *to << part.mode; }

// Another client's player, who does only what the test says.
class Eve : public Tracked {
 public:
  Eve(TestScene& scene, std::int32_t gun) {
    m_peer.Enter(Enter::Join, Room::Current().Name(), "Eve");
    EXPECT_TRUE(scene.RunUntil([] { return Room::Current().Players().size() == 2; }));
    m_id = Room::Current().Players().back()->actor.number * IdsPerActor + 1;
    m_peer.Spawn({m_id}, false, "PlayerRepresent", {PlayerCreationData{.IsPlayer = true}.Serialize()});
    PlayerInitializationData data;
    data.PlayerName = data.sUserId = "Eve";
    data.Team = "red";
    data.Weapons = Hands::Me()->CurrentPlayerModel()->Weapons;
    data.Weapons.MainWeapons[0].ServerContainer = *WeaponConfigs().Find(gun);
    data.SkinConfiguration = {"HelmetM2", "HeadM2", "BodyM2", BodyType::HumanMale};
    m_peer.Call(m_id, To::AllKept, "InitRPC", {data.Serialize()});
    EXPECT_TRUE(scene.RunUntil([this] { return NetObject::Find(m_id) && Player().IsInitialized(); }));
    Engine::Current().At(Phase::Send) += {this, &Eve::ComeBack};
  }
  IGamePlayerController& Player() const { return *NetObject::Find(m_id)->Object().Find<IGamePlayerController>(); }

  void Do(const char* call, const NetValues& how = {}) { m_peer.Call(m_id, To::Others, call, how); }
  void Show(EffectType effect) { Do("ShowEffectRPC", {std::uint8_t(effect)}); }
  void Die(const IGamePlayerController& by) {
    const PlayerKilledData report{.KillerId = by.View()->netId, .VictimId = m_id, .HpFromMax = 50};
    m_peer.Call(report.KillerId, To::Others, "KillPlayerRPC", {report.Serialize()});
  }
  void StandAt(Vec3 place, float towards) {  // degrees
    ByteWriter where, life, isDead, gun;
    where.Put(true, place, towards, std::int16_t{0}, std::int16_t{0}, std::int16_t{0}, true);
    life.Put(std::int16_t{1000}, std::int16_t{500}, /*isInvisible=*/false, std::uint8_t{100}, std::uint8_t{100});
    isDead.Put(false);
    gun.Put(true, std::uint8_t{0}, WeaponInternalType::Main);
    m_peer.SayState(m_id, {where.Written(), life.Written(), isDead.Written(), gun.Written(), {}, {}});
  }
  void Hit(const IGamePlayerController& whom, std::int16_t damage) {
    m_peer.Call(
        whom.View()->netId, To::Others, "AddDamageRPC",
        {damage, 0.0f, 0.0f, 10.0f, std::uint8_t{0}, false, std::uint8_t{0}, Player().View()->Owner(), std::string()});
  }
  // What Eve throws appears at `to`, as if it had flown there.
  void Throw(const std::string& name, Vec3 to, TestScene& scene) {
    const int id = m_id + 1;
    m_peer.Spawn({id}, false, "Abilities/Objects/" + name, {3.0f, 1000.0f, 8.0f, false});
    scene.RunUntil([&] { return bool(NetObject::Find(id)); });
    SceneObject& object = NetObject::Find(id)->Object();
    object.SetPosition(to);
    if (object.Find<ThrowableObject>()) m_peer.Call(id, To::Others, "SetForcePosition", {to, Vec3(0)});
  }
  void EndThrown() {
    const auto thrown = NetObject::Find(m_id + 1);
    if (thrown->Object().Find<ThrowableObject>()) m_peer.Call(m_id + 1, To::Others, "OnDestroyRPC");
  }

 private:
  // Called in each frame: two seconds after a fall Eve comes back to life.
  void ComeBack() {
    constexpr int Lying = 121;
    const bool isDown = NetObject::Find(m_id) && Player().Object().tag == PlayerTags::DEAD;
    m_framesDown = isDown ? m_framesDown + 1 : 0;
    if (m_framesDown == Lying) Do("RemotePlayerRespawn");
  }

  TestPeer m_peer;
  int m_id = 0;
  int m_framesDown = 0;
};

struct BattlePictures : testing::TestWithParam<Part> {
  BattlePictures() {
    game.watcher.LookAway();
    Window::Open(Output::Memory, 640, 360);
    Window::SetDrawing(false);
    game.StartWithServers({.content = SameGuns(folder.Path() / "content"), .account = "veteran", .countdown = 0});
    Engine::Current().At(Phase::Layout) += [] { UiDrawings::Current().overlay = {}; };
    EXPECT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60));
  }

  static IGamePlayerController& Me() { return *Hands::Me(); }

  void Add(std::string name, double secondsLater) { Add(std::move(name), secondsLater, sheet); }
  void Add(std::string name, double secondsLater, PictureSheet& to) {
    game.scene.Run(secondsLater);
    Window::SetDrawing(true);
    game.scene.Frames(2);
    to.Add(std::move(name));
    Window::SetDrawing(false);
  }

  void Stand(int offset = 0) {
    const int places = int(FindController<RespawnsCollection>()->All().size());
    FindController<IBattleSceneController>()->RespawnPlayer(*Me().CurrentPlayerModel(),
                                                            (GetParam().place + offset) % places);
    game.scene.Run(0.3);
    Random::Shared() = Random(1);
  }
  Vec3 Ahead(float metres) const {
    const Vec3 way = FindController<IBattleSceneController>()->MainCamera()->Object().Forward();
    return Me().Object().Position() + way * metres;
  }

  void UseGun(const std::string& name) {
    Add(name, 0.5);
    hands.Aim(true);
    Add(name + " aimed", 0.5);
    hands.Aim(false);
    game.scene.Run(0.5);
    hands.Fire(true);
    const Ref<IWeaponController> gun = Me().PlayerWeaponController()->CurrentWeapon();
    game.scene.RunUntil([&, full = gun->CurrentClipAmmo()] { return gun->CurrentClipAmmo() < full; });
    Add(name + " fires", 0);
    hands.Fire(false);
    hands.Press(KeyCode{'r'});
    Add(name + " reloads", 0.4);
    game.scene.Run(4);
  }

  void Use(const Used& used) {
    Hands::Equip(used.ability);
    game.scene.Run(1);  // until the hands are free again
    Stand();
    const Vec3 opponent = eve->Player().Object().Position();
    game.scene.RunUntil([&] { return hands.LookAt(opponent - Vec3(0, used.down, 0)), false; }, 0.3);
    hands.Hold(KeyCode{'e'});
    Add(std::string(used.ability) + " in hand", used.held);
    hands.LetGo();
    Add(used.ability, used.seconds);
    game.scene.Run(5);
  }

  void Die() {
    const auto bleed = [&](int to) {
      for (int hits = 0; hits < 100 && Me().Health().hp > to; ++hits) {
        eve->Hit(Me(), 100);
        game.scene.Run(0.25);
      }
    };
    bleed(200);
    Add("nearly dead", 0);
    bleed(0);
    Add("falls", 0.5);
    Add("dead", 2);
    game.scene.RunUntil([&] { return hands.Tap<RespawnButton>("respawnButton"), !Me().IsDead(); });
    Add("back", 0.5);
    Stand();
    eve->Die(Me());
    Add("defeats", 0.4);
    Add("she lies", 0.3);
  }

  // Eve has fallen: she vanishes, comes back and moves.
  void WatchEve() {
    eve->Do("StopEffectRPC", {std::uint8_t(GetParam().effect)});
    Add("she vanishes", 0.2, her);
    eve->Do("RemotePlayerRespawn");
    Add("she comes back", 0.6, her);
    game.scene.Run(3);
    for (const auto& [call, how, seconds] : GetParam().motions) {
      eve->Do(call, how);
      Add(call, seconds, her);
      game.scene.Run(1);
    }
  }

  // Only high quality, for fast machines, shows mirrors and the sun's glare.
  void LookOnAFastMachine() {
    const Part& part = GetParam();
    if (part.views.empty()) return;
    hands.LetGo();
    TheGame::ioc().getClass<IClientSettings>()->Graphics().QualityLevel.SetValue("high");
    Window::Resize(320, 180);
    PictureSheet views(int(part.views.size()));
    for (const auto& [name, from, to] : part.views) {
      Me().Object().SetPosition(from);
      game.scene.RunUntil([&] { return hands.LookAt(to), false; }, 1);
      Window::SetDrawing(true);
      game.scene.Frames(3);
      views.Add(name);
      Window::SetDrawing(false);
    }
    ExpectStoredSheet("tests/pictures/battle" + std::string(part.mode) + "-high.png", views, 8, 5);
  }

  static constexpr int Pictures = 24;
  TemporaryFolder folder;
  TestGame game;
  Hands hands{game.scene};
  std::optional<Eve> eve;
  PictureSheet sheet{Pictures}, her{6};
};

TEST_P(BattlePictures, LookAsBefore) {
  const Part& part = GetParam();
  for (int slot = 0; slot < 2; ++slot) Equipment().TryEquipMainWeapon(slot, part.guns[std::size_t(slot)], {});
  game.scene.Run(1);
  Matches().TryStartCustom(part.scene, part.mode, /*enableBot=*/false);
  ASSERT_TRUE(hands.AwaitBattle());
  eve.emplace(game.scene, 1);
  game.scene.Run(4);  // until players can be hurt
  for (const int place : {6, 3}) {
    Stand(place);
    Add("place " + std::to_string(place), 0);
  }
  Stand();

  const Vec3 ahead = Ahead(1) - Ahead(0);
  eve->StandAt(Ahead(5), glm::degrees(std::atan2(-ahead.x, -ahead.z)));
  UseGun("first gun");
  hands.Press(KeyCode{'q'});
  UseGun("second gun");
  for (const Used& used : part.abilities) Use(used);
  Stand();
  eve->Throw(part.theirs, Ahead(3), game.scene);
  eve->Show(part.effect);
  Add("theirs", 0.3);
  eve->EndThrown();
  Add("theirs ends", 0.2);
  Die();
  WatchEve();
  // Each build of Bullet lets a body fall a little differently.
  std::map<std::string, double> fallen{{"defeats", 50}, {"she lies", 50}, {"she vanishes", 50}};
#ifdef __aarch64__
  fallen["first gun reloads"] = 50;  // whom its last shot has thrown down lies there, too
#endif
  ExpectStoredSheet("tests/pictures/battle" + std::string(part.mode) + ".png", sheet, 12, 5, fallen);
  ExpectStoredSheet("tests/pictures/eve" + std::string(part.mode) + ".png", her, 12, 5, fallen);
  LookOnAFastMachine();
  EXPECT_EQ(game.scene.Errors(), "");
}

INSTANTIATE_TEST_SUITE_P(
    All, BattlePictures,
    testing::Values(
        Part{"Deathmatch",
             "BattleScene_Foundry",
             0,
             {7, 6},
             {{"GrenadeAbility", 0.6, 0.7}, {"AidKitAbility", 0.4, 0.7}, {"DashAbility", 0.1, 0.1}},
             "Grenade",
             EffectType::Heal,
             {{"AnimateReloadingRPC", {1.0f}, 0.5},
              {"AnimateKnifeAttack", {}, 0.1},
              {"AnimateAim", {true}, 0.5},
              {"TackleTPS", {}, 0.4}}},
        Part{"TeamDeathmatch",
             "BattleScene_Viaduct",
             0,
             {3, 4},
             {{"ScannerAbility", 0.2, 1}, {"HealingGrenadeAbility", 0.6, 0.7}, {"StunAbility", 0.2, 0.5}},
             "HealingGrenade",
             EffectType::Dash,
             {{"AnimateGrenadeStart", {}, 0.4},
              {"AnimateGrenadeAttack", {}, 0.2},
              {"AnimateHeal", {}, 0.5},
              {"AnimateJumpStart", {false}, 0.3}}},
        Part{"TeamDeathmatchTakePoint",
             "BattleScene_Viaduct",
             1,
             {5, 8},
             {{"MinefieldAbility", 0.4, 2, 7}, {"RadarAbility", 0.6, 1.5}, {"InvincibilityAbility", 0.2, 0.5}},
             "Radar",
             EffectType::Invulnerability,
             {{"AnimateChangeWeaponRemote", {}, 0.3},
              {"AnimateDash", {true}, 0.3},
              {"AnimateDash", {false}, 0.5},
              {"AnimateJump", {}, 0.2}}},
        Part{"TeamCAC",
             "BattleScene_Viaduct",
             2,
             {10, 12},
             {{"MarkerAbility", 0.6, 0.5}, {"InvisibilityAbility", 0.2, 1}, {"ShieldDomeAbility", 0.2, 1}},
             "Dome",
             EffectType::Stun,
             {{"AnimateThrowingRevolver", {}, 0.3},
              {"AnimateSpawn", {}, 0.2},
              {"AnimateJumpStart", {true}, 0.3},
              {"AnimateKnifeAttack", {}, 0.3}},
             {{"river", {-7, 0.9f, -17}, {0, -0.3f, -14}}, {"sun", {-41, 0.9f, 1}, {-20, 35, -28}}}}));

}  // namespace
}  // namespace game
