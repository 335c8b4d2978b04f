#include "game/player/PlayerController.h"

#include <tuple>
#include <unordered_map>

#include "engine/core/Bytes.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/ParticleSystem.h"
#include "game/battle/score/IKillsController.h"
#include "game/data/players/PlayerContainer.h"
#include "game/foundation/tools/Format.h"
#include "game/meta/PlayerState.h"
#include "game/player/PlayerTags.h"
#include "game/player/movement/PlayerMoveController.h"
#include "game/presentation/AnimatorEvents.h"
#include "game/presentation/IPlayerEffectController.h"
#include "game/presentation/PlayerEffectModel.h"
#include "game/session/IConnectionController.h"
#include "game/session/room/PhotonTransformViewCustom.h"
#include "tests/Looks.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

// One more player of this client comes into the battle (Max), and one of another client (Zoe).
struct PlayerControllerTest : testing::Test {
  static constexpr int TheirId = 200002;

  PlayerControllerTest() {
    TestScene::Put("Fighter.prefab", R"({ "components": {
        "PhotonTransformViewCustom": {}, "CharacterController": {}, "PlayerStateController": {},
        "PlayerController": { "characterPrefab": "template:People/BattleCharacter",
                              "cameraPrefab": "template:People/FirstPerson", "vfxPrefab": "template:People/Effects" },
        "NetObject": { "observed": ["PhotonTransformViewCustom", "PlayerController"] } } })");
    PlayerContainer& preset = *Resources::Load<PlayerContainer>("Data/PlayerContainer");
    preset.maxHp = 1000;
    preset.maxArmor = 500;
    for (const auto& dealer : {battle.me, battle.opponent}) dealer->Object().Add("PlayerWeaponController");
    battle.scene.Errors();
  }

  static game::PlayerInitializationData Data(const std::string& name, const std::string& team) {
    game::PlayerInitializationData data;
    data.PlayerName = data.sUserId = name;
    data.Team = team;
    return data;
  }
  PlayerController& Enter(const std::string& ability = "") {
    const auto object = NetObject::Create("Fighter", {3, 0.9f, 0}, {1, 0, 0, 0}, {creation.Serialize()});
    const auto player = object->Find<PlayerController>();
    game::PlayerInitializationData data = Data("Max", "blue");
    data.Weapons.ActiveAbility = AbilityModel(ability);
    player->Init(data);
    Follow(*player);
    return *player;
  }
  // A bot of this client, which is the master.
  PlayerController& EnterBot(const game::PlayerInitializationData& data) {
    const PlayerCreationData bot{.IsPlayer = false};
    const auto object = NetObject::Create("Fighter", {3, 0.9f, 0}, {1, 0, 0, 0}, {bot.Serialize()}, Owned::ByRoom);
    const auto player = object->Find<PlayerController>();
    player->Init(data);
    Follow(*player);
    return *player;
  }
  PlayerController& SeeEnter() { return SeeEnter(Data("Zoe", "red")); }
  PlayerController& SeeEnter(const game::PlayerInitializationData& data) {
    PlayerController& player = SeeCome();
    Begin(data);
    return player;
  }
  PlayerController& SeeCome(const std::string& as = "Fighter") {
    battle.room.other.Spawn({TheirId}, false, as, {creation.Serialize()});
    battle.scene.RunUntil([] { return bool(NetObject::Find(TheirId)); });
    const auto player = NetObject::Find(TheirId)->Object().Find<PlayerController>();
    Follow(*player);
    return *player;
  }
  void Begin(const game::PlayerInitializationData& data) {
    battle.room.other.Call(TheirId, To::AllKept, "InitRPC", {data.Serialize()});
    battle.scene.Frames(10);
  }
  void Follow(PlayerController& player) {
    const auto note = [this](std::string what) { return [this, what](auto&&...) { story += what + " "; }; };
    player.Initialized += note("initialized");
    player.LocalPlayerGetsDamage += note("hurt");
    player.PlayerWasKilled += note("killed");
    player.LocalPlayerStartDying += note("dying");
    player.LocalPlayerBecomesDead += note("dead");
    player.LocalPlayerRespawned += note("respawned");
    player.RemotePlayerRespawned += note("respawned");
    player.DamageDealedToRemotePlayer += note("hit");
    player.LocalPlayerKilledSomebody += note("finished");
    battle.scene.RunUntil([&] { return player.IsInitialized(); });
    battle.scene.Run(3.5);  // until its protection ends
    const auto show = [this, &player] { shown[player] = {player.Health().hp, player.Health().armor}; };
    player.PlayerHealthUpdated += [show](bool) { show(); };
    show();
  }
  void TearDown() override {
    for (const auto& [player, health] : shown)
      if (player)
        EXPECT_EQ(health, std::pair(player->Health().hp, player->Health().armor)) << "one would read something else";
  }
  // The opponent's client tells that the opponent has hurt `victim` with a grenade.
  void Hurt(const PlayerController& victim, std::int16_t damage) {
    Claim(victim, damage, WeaponSlotType::Ability);
    battle.scene.Frames(5);
  }
  void Claim(const PlayerController& victim, std::int16_t damage, WeaponSlotType slot,
             DamageType type = DamageType::DefaultWeapon, const std::string& botId = "") {
    battle.room.other.Call(victim.View()->netId, To::Others, "AddDamageRPC",
                           {damage, 0.0f, 0.0f, 10.0f, static_cast<std::uint8_t>(slot), false,
                            static_cast<std::uint8_t>(type), battle.opponent->View()->Owner(), botId});
  }
  std::string Story() { return std::exchange(story, {}); }

  const PlayerCreationData creation{.IsPlayer = true};
  std::string story;
  std::unordered_map<Ref<PlayerController>, std::pair<int, int>> shown;  // health and armor, as last told
  TestBattle battle;
};

TEST_F(PlayerControllerTest, ComesIntoTheBattle) {
  LocalPlayerData::SavePlayerSnapshot(*battle.me);
  Model().Player().SetAvatarIndex(4);
  const PlayerController& max = Enter();
  EXPECT_EQ(max.CurrentAvatarIndex(), 4);
  EXPECT_FALSE(LocalPlayerData::GetLocalPlayerSnapshot()) << "nor is it of use in the next one";
  EXPECT_NE(battle.room.Heard().find("ActivateImmortalRPC"), std::string::npos) << "at first it is safe";
  EXPECT_EQ(Story(), "initialized ");
  EXPECT_TRUE(max.IsCurrentPlayer() && max.CameraInfo() && max.CharacterInfo());
  EXPECT_EQ(max.Object().tag, PlayerTags::LOCAL_PLAYER);
  EXPECT_EQ(max.Health().hp, 1000);
  const auto stopsShots = [](const PlayerController& player) {
    const Vec3 behind = player.Object().Position() - Vec3(0, 0, 2);
    return Physics::Cast({behind, {0, 0, 1}}, 4, Layers::GetLayerMasks({"Shootable"})).has_value();
  };
  EXPECT_FALSE(stopsShots(max)) << "nobody is in his own way";

  const PlayerController& zoe = SeeEnter();
  EXPECT_TRUE(stopsShots(zoe));
  EXPECT_EQ(zoe.NickName(), "Zoe");
  EXPECT_TRUE(!zoe.IsCurrentPlayer() && !zoe.CameraInfo());
  EXPECT_EQ(zoe.Object().tag, PlayerTags::ENEMY);
  EXPECT_NE(battle.room.Heard().find("RequestHealth"), std::string::npos);
  for (const GameModeType mode : {GameModeType::TeamDeathmatch, GameModeType::Deathmatch}) {
    battle.ChangeMode(mode);
    EXPECT_TRUE(zoe.IsEnemy() && !max.IsEnemy()) << EnumName(mode);
  }
  EXPECT_EQ(battle.scene.Errors(), "");
}

TEST_F(PlayerControllerTest, NobodyIsSomebodyElse) {
  game::PlayerInitializationData claimed = Data(std::string(9999, 'W') + "\n", "red");
  claimed.sUserId = Profile().Id();
  const PlayerController& liar = SeeEnter(claimed);
  EXPECT_EQ(liar.CurrentPlayerModel()->ID, "");
  EXPECT_EQ(liar.NickName(), std::string(static_cast<std::size_t>(Model().GameConfig().userNameMaxLength), 'W'));
}

TEST_F(PlayerControllerTest, ComesOnceHoweverOftenItIsTold) {
  ControllersManager::Instance().RemoveController(battle.mode);  // as if the master hadn't created the mode yet
  SeeCome();
  const std::size_t before = battle.hub.players.size();
  for (int times = 0; times < 2; ++times) Begin(Data("Zoe", "red"));
  ControllersManager::Instance().AddController(battle.mode);
  battle.scene.Run(1);
  EXPECT_EQ(battle.hub.players.size(), before + 1);
}

TEST_F(PlayerControllerTest, WhoLayDeadBeforeOneCameIsInNobodysWay) {
  battle.room.other.Spawn({TheirId}, false, "PlayerRepresent", {creation.Serialize()});
  battle.scene.RunUntil([] { return bool(NetObject::Find(TheirId)); });
  const SceneObject& zoe = NetObject::Find(TheirId)->Object();
  const auto tell = [&zoe](bool isDead) {
    ByteWriter state;
    state.Put(std::int16_t(isDead ? 0 : 100), std::int16_t{0}, /*isInvisible=*/false, std::uint8_t{100},
              std::uint8_t{100}, isDead);
    ByteReader told(state.Written());
    zoe.Find<PlayerController>()->ReadState(told);
    zoe.Find<PlayerMoveController>()->ReadState(told);
    return zoe.Find<engine::CharacterController>()->IsEnabled();
  };
  tell(true);
  Begin(Data("Zoe", "red"));
  battle.scene.RunUntil([&] { return zoe.Find<PlayerController>()->IsInitialized(); });
  EXPECT_FALSE(tell(true));
  EXPECT_TRUE(tell(false));
}

TEST_F(PlayerControllerTest, DiesAndComesBack) {
  PlayerController& max = Enter();
  max.LocalPlayerGetsDamage += [](const PlayerDamageEventData& hit) {
    EXPECT_EQ(hit.WeaponSlotType, WeaponSlotType::Ability) << "an explosion shakes one";
    EXPECT_EQ(hit.DamageSourcePosition, Vec3(0, 0, 10)) << "an arrow points there";
  };
  max.LocalPlayerBecomesDead += [](const PlayerDeathEventData& death) {
    EXPECT_TRUE(dynamic_cast<const AbilityModel*>(death.KillerWeapon)) << "one sees that it was a grenade";
  };
  Story();
  Hurt(max, 600);
  EXPECT_EQ(max.Health().armor, 0);
  EXPECT_EQ(max.Health().hp, 900);
  EXPECT_EQ(Story(), "hurt ");
  Hurt(max, 900);
  EXPECT_EQ(max.Object().tag, PlayerTags::DEAD);
  EXPECT_FALSE(battle.input.isOn);
  battle.scene.Run(2);
  EXPECT_EQ(Story(), "killed dying dead ");
  battle.room.Heard();
  max.TryRespawnLocalPlayer();
  EXPECT_EQ(Story(), "respawned ");
  EXPECT_EQ(max.Object().tag, PlayerTags::LOCAL_PLAYER);
  EXPECT_NE(battle.room.Heard().find("SetHealth (1000"), std::string::npos) << "others can hurt it again";
  ByteWriter told;
  max.Object().Find<PhotonTransformViewCustom>()->WriteState(told);
  EXPECT_TRUE(ByteReader(told.Written()).Get<bool>()) << "and see where it is";
  EXPECT_TRUE(battle.input.isOn && !max.IsDead());
  Hurt(max, 900);
  EXPECT_EQ(max.Health().hp, 1000);
  battle.scene.Run(2);
  max.ActivateImmortal(0.8f, 3, /*showEffect=*/true);
  battle.scene.Run(2);
  EXPECT_NEAR(max.Health().dmgPercentImmortal, 0.2f, 0.001f) << "what protected before has ended, not this";
  OutlineStates outline{};
  max.eChangeOutline += [&](OutlineStates state) { outline = state; };
  max.ActivateImmortal(0.8f, 1, true);
  EXPECT_EQ(outline, OutlineStates::NoDamage);
  battle.scene.Run(1.1);
  EXPECT_EQ(outline, OutlineStates::Default);
  EXPECT_EQ(battle.scene.Errors(), "");
}

TEST_F(PlayerControllerTest, IsWholeAndSafeAsTheMatchBegins) {
  PlayerController& max = Enter();
  Hurt(max, 700);
  max.ResetPlayerOnStartMatch(/*spawnIndex=*/0);
  Hurt(max, 700);
  EXPECT_EQ(max.Health().hp, 1000);
  EXPECT_EQ(max.Health().armor, 500);
}

TEST_F(PlayerControllerTest, IsntToldOfADeathThatIsOver) {
  PlayerController& max = Enter();
  for (int hit = 0; hit < 2; ++hit) Hurt(max, 900);
  EXPECT_TRUE(max.IsDead());
  max.TryRespawnLocalPlayer();
  Story();
  battle.scene.Run(3.5);
  EXPECT_EQ(Story(), "");
  for (int hit = 0; hit < 2; ++hit) Hurt(max, 900);
  battle.mode.hasEnded = true;
  battle.scene.Run(3);
  EXPECT_EQ(Story(), "hurt killed dying ") << "the result has the screen for itself";
}

TEST_F(PlayerControllerTest, IsToldOfItsDeathAlsoWhenTheKillerHasLeft) {
  PlayerController& max = Enter();
  std::string killer;
  max.LocalPlayerBecomesDead += [&](const PlayerDeathEventData& death) {
    killer = Format("{0} with {1} of {2} health and {3} of {4} armor", death.KillerName, death.KillerHealth,
                    death.KillerMaxHealth, death.KillerArmor, death.KillerMaxArmor) +
             (death.Killer || death.KillerWeapon ? " is here" : " is gone") +
             (death.Suicide ? ", and was oneself" : "");
    EXPECT_EQ(death.Seconds, 5);
    EXPECT_EQ(death.AutoRespawnSeconds, 5);
    EXPECT_EQ(death.YourScoreVsKiller, 1);
    EXPECT_EQ(death.KillerScoreVsYou, 0);
  };
  for (const char* part : {"PointsController", "KillsController"}) max.Object().Add(part);
  battle.opponent->health = {.hp = 80, .maxHp = 900, .armor = 3, .maxArmor = 200};
  Hurt(max, 900);
  Hurt(max, 900);
  battle.opponent->Object().Destroy();
  battle.scene.Run(2);
  EXPECT_EQ(killer, "Eve with 80 of 900 health and 3 of 200 armor is gone");
}

TEST_F(PlayerControllerTest, IsFinishedHereBeforeItsOwnerSaysSo) {
  PlayerController& zoe = SeeEnter();
  const SceneObject& sparks = zoe.CharacterInfo()->lastHitParticles->Object();
  const Vec3 place = sparks.LocalPosition();
  Vec3 push{0};
  zoe.LocalPlayerKilledSomebody += [&](const PlayerWasKilledEventData& kill) { push = kill.KillData.direction; };
  Story();
  battle.room.Heard();
  for (const int damage : {700, 800, 50})
    PhotonMessages::SendDamageMessage(
        *zoe.View(), To::All,
        {.damage = damage, .from = battle.me->Object().Position(), .slot = WeaponSlotType::Ability});
  EXPECT_EQ(Story(), "hit hit finished ");
  EXPECT_TRUE(zoe.CharacterInfo()->lastHitParticles->IsPlaying());
  EXPECT_EQ(zoe.Object().tag, PlayerTags::DEAD);
  EXPECT_NE(battle.room.Heard().find("AddDamageRPC (32767"), std::string::npos);
  EXPECT_GT(glm::dot(push, zoe.Object().Position() - battle.me->Object().Position()), 0) << "away from who did it";
  zoe.Object().SetPosition(zoe.Object().Position() + Vec3(5, 0, 0));  // the sparks must stay where Zoe fell
  for (const char* told : {"respawned ", ""}) {
    battle.room.other.Call(TheirId, To::Others, "RemotePlayerRespawn");
    battle.scene.Frames(3);
    EXPECT_EQ(Story(), told) << "who stands there doesn't come back again";
  }
  EXPECT_EQ(zoe.Object().tag, PlayerTags::ENEMY);
  battle.scene.Run(3);
  EXPECT_TRUE(sparks.Parent()) << "for the next time";
  EXPECT_NEAR(glm::distance(sparks.LocalPosition(), place), 0, 0.01f);
  EXPECT_EQ(battle.scene.Errors(), "");
}

TEST_F(PlayerControllerTest, IsSeenAgainWhenItHasFallenHereOnly) {
  const PlayerController& zoe = SeeEnter();
  for (const int damage : {700, 800})
    PhotonMessages::SendDamageMessage(*zoe.View(), To::All, {.damage = damage, .slot = WeaponSlotType::Ability});
  EXPECT_EQ(zoe.Object().tag, PlayerTags::DEAD);
  Story();
  battle.room.other.Call(TheirId, To::Others, "ApplyHeal", {std::int16_t{20}, std::int16_t{0}});
  battle.scene.Run(2.5);
  EXPECT_EQ(Story(), "") << "as long as her client is silent";
  ByteWriter alive;
  alive.Put(std::int16_t{70}, std::int16_t{0}, /*isInvisible=*/false, std::uint8_t{100}, std::uint8_t{100});
  battle.room.other.SayState(TheirId, {Bytes(), alive.Written()});
  battle.scene.Frames(3);
  EXPECT_EQ(Story(), "respawned ");
  EXPECT_EQ(zoe.Object().tag, PlayerTags::ENEMY);
  EXPECT_EQ(zoe.Health().hp, 70);
}

TEST_F(PlayerControllerTest, GlidesAlsoInItsNextLife) {
  const PlayerController& zoe = SeeEnter();
  Vec3 told(0, 0.9f, 10);
  for (const std::int16_t hp : {std::int16_t{1000}, std::int16_t{0}, std::int16_t{1000}}) {
    float longest = 0;
    for (int state = 0; state < 20; ++state) {
      told.x += state % 10 < 5 ? 0.5f : -0.5f;
      ByteWriter place, life;
      place.Put(true, told, 0.0f, std::int16_t{0}, std::int16_t{0}, std::int16_t{0}, true);
      life.Put(hp, std::int16_t{0}, /*isInvisible=*/false, std::uint8_t{100}, std::uint8_t{100});
      battle.room.other.SayState(TheirId, {place.Written(), life.Written()});
      for (int frame = 0; frame < 6; ++frame) {
        const Vec3 before = zoe.Object().Position();
        battle.scene.Frames();
        if (state > 9) longest = std::max(longest, glm::distance(before, zoe.Object().Position()));
      }
    }
    if (hp > 0) EXPECT_LT(longest, 0.3f) << "metres in a frame";
  }
}

TEST_F(PlayerControllerTest, IsSeenWhereItRuns) {
  const PlayerController& zoe = SeeCome("PlayerRepresent");
  Begin(Data("Zoe", "red"));
  Vec3 told(0, 0.9f, 10);
  for (int state = 0; state < 30; ++state) {
    told.x += 0.5f;  // five metres a second
    ByteWriter place;
    place.Put(true, told, 0.0f, std::int16_t{0}, std::int16_t{0}, std::int16_t{0}, true);
    std::vector<Bytes> parts(zoe.View()->observed.size());
    parts.front() = place.Written();
    battle.room.other.SayState(TheirId, parts);
    battle.scene.Frames(6);
  }
  EXPECT_LT(glm::distance(zoe.Object().Position(), told), 1) << "whoever aims at her hits";
}

TEST_F(PlayerControllerTest, RaisesDustUnderTheFootThatComesDown) {
  const PlayerController& zoe = SeeCome("PlayerRepresent");
  Begin(Data("Zoe", "red"));
  battle.scene.Run(1);
  for (const auto& [foot, effect] : {std::pair(0, EffectType::DustLeft), {1, EffectType::DustRight}}) {
    zoe.AnimationEventsController()->FootDustPlay(foot);
    EXPECT_TRUE(zoe.PlayerEffectController()->GetEffect(effect)->Object().Find<ParticleSystem>()->IsPlaying()) << foot;
  }
}

TEST_F(PlayerControllerTest, IsMarkedAsLongAsItIsSeenAndLives) {
  Resources::Load<SceneObject>("Fighter")->Add("KillsController");
  PlayerController& zoe = SeeEnter();
  OutlineStates outline{};
  zoe.eChangeOutline += [&](OutlineStates state) { outline = state; };
  const auto glows = [&] { return zoe.CharacterInfo()->enemyParticles->Object().IsActive(); };
  EXPECT_TRUE(glows());
  zoe.ActivateInvisibility();
  EXPECT_FALSE(glows());
  zoe.KillsController()->PlayerKilled.Raise({});
  EXPECT_EQ(zoe.Object().tag, PlayerTags::DEAD) << "though her state hasn't come yet";
  const auto tellHealth = [&](std::int16_t hp) {
    ByteWriter state;
    state.Put(hp, std::int16_t{0}, /*isInvisible=*/false, std::uint8_t{100}, std::uint8_t{100});
    battle.room.other.SayState(TheirId, {Bytes(), state.Written()});
    battle.scene.Frames(3);
  };
  tellHealth(0);
  EXPECT_TRUE(zoe.IsDead() && !zoe.IsInvisible());
  EXPECT_FALSE(glows());
  EXPECT_EQ(outline, OutlineStates::None);
  battle.room.other.Call(TheirId, To::Others, "RemotePlayerRespawn");
  battle.scene.Frames(3);
  tellHealth(0);  // sent before the call that has overtaken it
  EXPECT_TRUE(glows());
  EXPECT_EQ(outline, OutlineStates::Default);
  battle.room.other.Call(TheirId, To::Others, "ActivateImmortalRPC", {1.0f, 0.8f});
  battle.scene.Frames(3);
  EXPECT_EQ(outline, OutlineStates::NoDamage);
  battle.scene.Run(1.1);
  EXPECT_EQ(outline, OutlineStates::Default);
  zoe.CharacterInfo()->showEnemyParticles = false;
  zoe.ActivateInvisibility();
  zoe.StopInvisibility();
  EXPECT_FALSE(glows()) << "a character may do without";
  zoe.KillsController()->PlayerKilled.Raise({});
  tellHealth(1000);  // sent before she died
  EXPECT_EQ(zoe.Object().tag, PlayerTags::DEAD);
}

TEST_F(PlayerControllerTest, IsInvisibleToOpponentsOnly) {
  PlayerController& zoe = SeeCome("PlayerRepresent");
  game::PlayerInitializationData data = Data("Zoe", "blue");
  data.SkinConfiguration = battle.mate->data.SkinConfiguration;
  data.Weapons = TestPlayer::equipment;
  Begin(data);
  battle.scene.Run(3);
  battle.me->Object().SetPosition({0, 0.9f, -20});  // no longer in the same place as Zoe
  const std::string before = Looks(zoe).Tell();
  for (const Team team : {Team::blue, Team::red}) {
    zoe.CurrentPlayerModel()->Team = team;
    zoe.ActivateInvisibility();
    EXPECT_EQ(Looks(zoe).Tell() == before, team == Team::blue) << before;
    const Vec3 eye = zoe.HeadPoint()->Position() + Vec3(3, 0, 0);
    EXPECT_EQ(zoe.IsVisible(eye, Physics::Endless, Physics::AllLayers), team == Team::blue) << "her name, too";
    zoe.StopInvisibility();
    EXPECT_EQ(zoe.CharacterInfo()->enemyParticles->Object().IsActive(), team == Team::red) << "only opponents glow";
  }
}

TEST_F(PlayerControllerTest, SeesStarsAsLongAsItIsStunned) {
  PlayerController& zoe = SeeCome("PlayerRepresent");
  Begin(Data("Zoe", "red"));
  battle.scene.Run(1);
  battle.me->model->Weapons.ActiveAbility = AbilityModel("StunAbility");
  zoe.TryStun();
  const Ref<PlayerEffectModel> stars = zoe.PlayerEffectController()->GetEffect(EffectType::Stun);
  for (const bool isStunned : {true, false}) {
    battle.scene.Frames(3);
    EXPECT_EQ(stars->Object().Find<ParticleSystem>()->IsPlaying(), isStunned);
    battle.scene.Run(3);
  }
}

TEST_F(PlayerControllerTest, HasTheHealthThatItsOwnerSees) {
  PlayerController& zoe = SeeEnter();
  const auto hear = [&](std::int16_t hp) {
    ByteWriter state;
    state.Put(hp, std::int16_t{0}, /*isInvisible=*/false, std::uint8_t{100}, std::uint8_t{100});
    battle.room.other.SayState(TheirId, {Bytes(), state.Written()});
    battle.scene.Frames(3);
    return zoe.Health().hp;
  };
  battle.scene.Run(1);
  EXPECT_EQ(hear(400), 400);
  EXPECT_EQ(zoe.Health().armor, 0);
  PhotonMessages::SendDamageMessage(*zoe.View(), To::All, {.damage = 100, .slot = WeaponSlotType::Ability});
  EXPECT_EQ(hear(400), 300) << "it hasn't heard of this hit yet";
  battle.scene.Run(1);
  EXPECT_EQ(hear(400), 400) << "which didn't count there";
}

TEST_F(PlayerControllerTest, IsMarkedAsLongAsItLivesAlsoAsABotOfOurs) {
  PlayerController& max = EnterBot(Data("Max", "red"));
  const auto glows = [&] { return max.CharacterInfo()->enemyParticles->Object().IsActive(); };
  EXPECT_TRUE(glows());
  for (int i = 0; i < 2; ++i)
    PhotonMessages::SendDamageMessage(*max.View(), To::All, {.damage = 900, .slot = WeaponSlotType::Ability});
  EXPECT_TRUE(max.IsDead());
  EXPECT_FALSE(glows());
  max.TryRespawnLocalPlayer();
  EXPECT_TRUE(glows());
  battle.scene.Run(3.5);
  for (int i = 0; i < 2; ++i)
    PhotonMessages::SendDamageMessage(*max.View(), To::All, {.damage = 900, .slot = WeaponSlotType::Ability});
  EXPECT_FALSE(glows());
  Room::Current().SetMaster(*Room::Current().Player(battle.opponent->View()->Owner()));
  battle.scene.Frames(5);
  battle.room.other.Call(max.View()->netId, To::Others, "RemotePlayerRespawn");
  ByteWriter place, told;
  place.Put(true, Vec3(3, 0.9f, 0), 0.0f, std::int16_t{0}, std::int16_t{0}, std::int16_t{0}, true);
  battle.room.other.SayState(max.View()->netId, {place.Written(), Bytes()});
  battle.scene.Frames(3);
  EXPECT_TRUE(glows()) << "under another master, too";
  max.Object().Find<PhotonTransformViewCustom>()->WriteState(told);
  EXPECT_TRUE(ByteReader(told.Written()).Get<bool>()) << "who becomes it again goes on telling where it is";
}

TEST_F(PlayerControllerTest, IsWhatTheServerSaysAlsoAsABot) {
  PlayerContainer& preset = *Resources::Load<PlayerContainer>("Data/PlayerContainer");
  preset.maxHp = preset.maxArmor = 0;
  game::PlayerInitializationData data = Data("Rust", "red");
  data.DynamicInfo = {.health = 700, .armor = 300, .avatar = 5};
  const PlayerController& rust = EnterBot(data);
  EXPECT_EQ(Format("{0} with {1} health, {2} armor and face {3}", rust.NickName(), rust.Health().hp,
                   rust.Health().armor, rust.CurrentAvatarIndex()),
            "Rust with 700 health, 300 armor and face 5");
}

TEST_F(PlayerControllerTest, TellsWhoHurtItBeforeItDied) {
  for (const char* part : {"PointsController", "KillsController"}) Resources::Load<SceneObject>("Fighter")->Add(part);
  PlayerController& rust = EnterBot(Data("Rust", "red"));
  std::vector<AssistData> helpers;
  rust.KillsController()->PlayerKilled += [&](const PlayerKilledData& report) { helpers = report.Assistants; };
  battle.opponent->model->Team = Team::blue;
  Hurt(rust, 700);
  rust.SetHealthAndArmor(0, 0);
  ASSERT_EQ(helpers.size(), 1u);
  EXPECT_EQ(helpers.front().AssistantId, battle.opponent->View()->netId);
}

struct Screen : BaseGameObject {
  std::string told;
  void OnTrigger(TriggerMark mark) override { told += std::string(EnumName(mark)) + " "; }
};

TEST_F(PlayerControllerTest, HealsByItselfAndTellsTheScreen) {
  PlayerController& max = Enter();
  auto& screen = battle.scene.Add<Screen>();
  max.LocalPlayerNearDeathStateChanged += [&](bool isNear) { screen.told += isNear ? "NearDeath " : "Safe "; };
  Hurt(max, 600);
  EXPECT_EQ(screen.told, "StopRegeneration NoArmor ");
  battle.scene.Run(4);
  EXPECT_EQ(max.Health().hp, 900);
  battle.scene.Run(2.5);
  EXPECT_EQ(max.Health().hp, 1000);
  EXPECT_EQ(max.Health().armor, 0);
  EXPECT_EQ(screen.told, "StopRegeneration NoArmor StartRegeneration FullHp ");
  EXPECT_EQ(battle.room.Heard().find("ApplyHeal (0"), std::string::npos) << "others see the same heal";
  screen.told.clear();
  Hurt(max, 900);
  EXPECT_EQ(screen.told, "StopRegeneration NearDeath ");
  Hurt(max, 900);
  screen.told.clear();
  max.TryRespawnLocalPlayer();
  battle.scene.Run(3.5);
  EXPECT_NE(screen.told.find("Safe "), std::string::npos) << "nothing is red any more";
  screen.told.clear();
  Hurt(max, 600);
  EXPECT_EQ(screen.told, "StopRegeneration NoArmor ") << "in each life";
}

TEST_F(PlayerControllerTest, KnowsHowFarAnAidKitHealsIt) {
  Resources::Load<SceneObject>("Fighter")->Add("PlayerAbilityController");
  const PlayerController& max = Enter("AidKitAbility");
  Hurt(max, 900);
  Hurt(max, 300);
  EXPECT_EQ(max.Health().hp, 300);
  battle.input.eAbility.Raise(true);
  EXPECT_EQ(max.Health().desired, 700) << "its screen shows that";
  Hurt(max, 50);
  EXPECT_EQ(max.Health().desired, max.Health().hp) << "a hit ends it";
}

TEST_F(PlayerControllerTest, GetsItsArmourBackInACoatOfPlates) {
  ASSERT_TRUE(Profile().Restore(R"({ "id": "1", "pbi": { "st": 0,
      "sk": { "mh": "HeadM1", "mb": "BodyM3", "mhl": "", "fh": "", "fb": "", "fhl": "" } },
      "m": {}, "w0": {}, "w1": {}, "pp": [], "di": {}, "r": {}, "wl": [] })"));
  const auto object = NetObject::Create("PlayerRepresent", {3, 0.9f, 0}, {1, 0, 0, 0}, {creation.Serialize()});
  PlayerController& max = *object->Find<PlayerController>();
  max.Init({.PlayerName = "Max", .sUserId = "Max", .Team = "blue", .Weapons = TestEquipment::Selected()});
  Follow(max);
  Hurt(max, 600);
  EXPECT_EQ(max.Health().armor, 0);
  battle.scene.Run(8);
  EXPECT_GT(max.Health().armor, 0);
}

// A client that joins late hears of a player's protection and invisibility before it hears InitRPC.
TEST_F(PlayerControllerTest, LooksLikeWhatWasToldOfItBefore) {
  PlayerController& zoe = SeeCome();
  std::string seen;
  zoe.InvisibilityChanged += [&](bool on) { seen += on ? "hidden " : "seen "; };
  zoe.eChangeOutline += [&](OutlineStates state) { seen += std::string(EnumName(state)) + " "; };
  ByteWriter writer;
  writer.Put(/*hp=*/std::int16_t{100}, /*armor=*/std::int16_t{0}, /*isInvisible=*/false,
             /*dmgPercentAid=*/std::uint8_t{100},
             /*dmgPercentImmortal=*/std::uint8_t{0});  // protected from all damage
  const Bytes state = writer.Payload();
  ByteReader reader(state);
  zoe.ReadState(reader);
  zoe.ActivateInvisibility();
  EXPECT_EQ(seen, "");
  Begin(Data("Zoe", "red"));
  EXPECT_EQ(seen, "NoDamage hidden ");
}

TEST_F(PlayerControllerTest, DiesByItsOwnHandWithoutHealth) {
  PlayerController& max = Enter();
  Story();
  max.SetHealthAndArmor(9999, 0);
  EXPECT_EQ(max.Health().hp, 1000);
  EXPECT_EQ(max.Health().armor, 1);
  max.SetHealthAndArmor(0, 0);
  EXPECT_TRUE(max.IsDead());
  EXPECT_EQ(Story(), "killed ");
}

TEST_F(PlayerControllerTest, HasPointsToAimAtFromHisFeetToHisHead) {
  PlayerController& zoe = SeeEnter();
  const PlayerController::AimPoints points = zoe.FindAimPoints();
  EXPECT_LT(points.front().y, points[10].y);
  EXPECT_EQ(points.back(), zoe.HeadPoint()->Position());
  zoe.Object().SetPosition(zoe.Object().Position() + Vec3(1, 0, 0));
  EXPECT_EQ(zoe.FindAimPoints(), points) << "not looked up each time";
  battle.scene.Frames(5);
  EXPECT_NE(zoe.FindAimPoints(), points);
}

TEST_F(PlayerControllerTest, IsSeenPastItselfOnly) {
  PlayerController& zoe = SeeEnter();
  battle.me->Object().SetPosition({0, 0.9f, -20});  // no longer in the same place as Zoe
  const Vec3 eye = zoe.HeadPoint()->Position() + Vec3(10, 0, 0);
  EXPECT_TRUE(zoe.IsVisible(eye, Physics::Endless, Physics::AllLayers));
  auto& wall = battle.scene.Add<BoxCollider>();
  wall.size = {1, 10, 10};
  const std::tuple<const char*, Vec3, bool> places[] = {
      {"before her", {5, 0, 0}, false}, {"behind her", {-3, 0, 0}, true}, {"before her head", {5, 4.95f, 0}, true}};
  for (const auto& [what, place, isVisible] : places) {
    wall.Object().SetPosition(zoe.HeadPoint()->Position() + place);
    battle.scene.Frames(3);
    EXPECT_EQ(zoe.IsVisible(eye, Physics::Endless, Physics::AllLayers), isVisible) << what;
  }
  zoe.ActivateInvisibility();
  EXPECT_FALSE(zoe.IsVisible(eye, Physics::Endless, Physics::AllLayers)) << "no help with aiming finds her";
}

TEST_F(PlayerControllerTest, BelievesOnlyWhatOthersCanDo) {
  const PlayerController& max = Enter();
  const int id = max.View()->netId;
  SelectedWeaponsAndAbilities& theirs = battle.opponent->model->Weapons;
  const auto claim = [&](std::string call, const NetValues& arguments) {
    battle.room.other.Call(id, To::Others, std::move(call), arguments);
    battle.scene.Frames(5);
  };
  Hurt(max, 700);
  theirs.ActiveAbility = AbilityModel("HealingGrenadeAbility");
  claim("ApplyHeal", {std::int16_t{100}, std::int16_t{0}});
  EXPECT_EQ(max.Health().hp, 800) << "opponents don't heal";
  claim("SetHealth", {std::int16_t{1}, std::int16_t{1}, std::int16_t{0}, std::int16_t{0}});
  EXPECT_EQ(max.Health().hp, 800) << "nobody else says how it is";
  claim("SetStunStateRPC", {id});
  EXPECT_FALSE(max.IsStunned()) << "that takes the ability";
  theirs.ActiveAbility = AbilityModel("StunAbility");
  claim("SetStunStateRPC", {id});
  EXPECT_TRUE(max.IsStunned());
  bool isTold = true;
  const_cast<PlayerController&>(max).IsStunnedChanged += [&](bool isStunned) { isTold = isStunned; };
  battle.scene.Run(1);
  claim("SetStunStateRPC", {id});
  battle.scene.Run(1);
  EXPECT_FALSE(max.IsStunned()) << "once at a time";
  EXPECT_FALSE(isTold);
  battle.scene.Run(14);
  claim("SetStunStateRPC", {id});
  EXPECT_TRUE(max.IsStunned()) << "and as often as kills charge it";
}

TEST_F(PlayerControllerTest, IsHurtNoSoonerWhereOneGunHasSeveralVictims) {
  const PlayerController* victims[] = {&Enter(), &SeeEnter(Data("Zoe", "blue"))};
  battle.scene.Run(11);
  for (const PlayerController* victim : victims)
    for (int i = 0; i < 80; ++i) Claim(*victim, 10, WeaponSlotType::MainPrimary);
  battle.scene.Frames(5);
  int lost = 0;
  for (const PlayerController* victim : victims) {
    const PlayerHealth& health = victim->Health();
    lost += health.maxHp + health.maxArmor - health.hp - health.armor;
  }
  EXPECT_NEAR(lost, 460, 10);
}

TEST_F(PlayerControllerTest, BurnsAsLongAsTheFlameLastsAlsoBesideSomebody) {
  const PlayerController* victims[] = {&Enter(), &SeeEnter(Data("Zoe", "blue"))};
  MainWeaponModel& gun = battle.opponent->model->Weapons.MainWeapons[0];
  gun.ServerContainer = *WeaponConfigs().Find("S4_Flamethrower");
  battle.scene.Run(11);
  constexpr int Rounds = 72;  // as many as the flamethrower's largest tank holds
  for (int i = 0; i < Rounds; ++i) {
    for (const PlayerController* victim : victims) Claim(*victim, 5, WeaponSlotType::MainPrimary);
    battle.scene.Run(0.12);
  }
  for (const PlayerController* victim : victims) {
    const PlayerHealth& health = victim->Health();
    EXPECT_NEAR(health.maxHp + health.maxArmor - health.hp - health.armor, 5 * Rounds, 10);
  }
}

TEST_F(PlayerControllerTest, IsHurtOnlyAsWeaponsCan) {
  using enum WeaponSlotType;
  struct Hit {
    const char* what;
    std::int16_t damage;
    int counts;  // health and armor that the victim loses
    WeaponSlotType slot = MainPrimary;
    float distance = 10;
    int times = 1;
    bool isFriend = false;
    DamageType type = DamageType::DefaultWeapon;
  };
  PlayerController& max = Enter();
  const int most = WeaponConfigs().Find(TestEquipment::Rifle)->Damage() * 9 / 4;  // in the head, with all upgrades
  const Hit hits[] = {
      {"a bullet", 100, 100},
      {"in the head, with a better rifle", 170, 170},
      {"what no rifle does", 1000, most},
      {"of bullets that came late, all at once", 10, 100, MainPrimary, 10, 10},
      {"of more than it fires", 10, 460, MainPrimary, 10, 80},
      {"a knife while running", 700, 700, Melee, 12},
      {"a knife from far", 700, 0, Melee, 40},
      {"a grenade", 900, 900, Ability, 40},
      {"a friend's bullet", 100, 0, MainPrimary, 10, 1, true},
      {"a friend's grenade", 100, 0, Ability, 10, 1, true},
      {"fire, which only the burning one tells of", 50, 0, MainPrimary, 10, 1, false, DamageType::EffectAll},
      {"a killing blow out of nothing", DamageMessage::Lethal, 0},
  };
  for (const Hit& hit : hits) {
    battle.scene.Run(11);  // until the last hit is forgotten
    max.AddHealthAndArmor(1000, 500);
    battle.opponent->model->Team = hit.isFriend ? Team::blue : Team::red;
    battle.opponent->Object().SetPosition(max.Object().Position() + Vec3(hit.distance, 0, 0));
    for (int i = 0; i < hit.times; ++i) Claim(max, hit.damage, hit.slot, hit.type);
    battle.scene.Frames(5);
    EXPECT_NEAR(1500 - max.Health().hp - max.Health().armor, hit.counts, 10) << hit.what;
  }
  Hurt(max, 900);
  battle.opponent->model->Team = Team::blue;
  for (const std::string ability : {"GrenadeAbility", "HealingGrenadeAbility"}) {
    battle.opponent->model->Weapons.ActiveAbility = AbilityModel(ability);
    battle.room.other.Call(max.View()->netId, To::Others, "ApplyHeal", {std::int16_t{50}, std::int16_t{0}});
    battle.scene.Frames(3);
    EXPECT_EQ(max.Health().hp, ability == "GrenadeAbility" ? 600 : 650) << ability;
  }
  battle.opponent->model->Team = Team::red;
  Hurt(max, DamageMessage::Lethal);
  EXPECT_TRUE(max.IsDead()) << "both copies needn't agree about the last point";

  max.TryRespawnLocalPlayer();
  battle.scene.Run(11);
  Room::Current().SetMaster(*Room::Current().Player(battle.opponent->View()->Owner()));
  battle.scene.Frames(5);
  for (const std::int16_t damage : {std::int16_t{1000}, std::int16_t{DamageMessage::Lethal}})
    Claim(max, damage, MainPrimary, DamageType::DefaultWeapon, "Eve");
  battle.scene.Frames(5);
  EXPECT_NEAR(1500 - max.Health().hp - max.Health().armor, 2 * most, 10) << "a master's bots have weapons, too";
}

TEST_F(PlayerControllerTest, IsHurtByAllThatAGunFiresAtOnce) {
  PlayerController& max = Enter();
  for (const ServerWeaponContainer& gun : WeaponConfigs().All()) {
    if (gun.Type() == "Melee") continue;
    battle.opponent->model->Weapons.MainWeapons[0].ServerContainer = gun;
    battle.scene.Run(3);
    max.AddHealthAndArmor(1000, 500);
    const int shot = gun.Damage() * gun.NumBulletsPerShoot();
    Claim(max, static_cast<std::int16_t>(shot), WeaponSlotType::MainPrimary);
    battle.scene.Frames(5);
    EXPECT_EQ(1500 - max.Health().hp - max.Health().armor, shot) << gun.ResourceName();
  }
}

TEST_F(PlayerControllerTest, GoesOnWhereTheConnectionBroke) {
  PlayerController& max = Enter();
  Hurt(max, 600);
  const Vec3 place = max.Object().Position();
  const auto breakConnection = [] {
    FindController<IConnectionController>()->OnDisconnected.Raise(DisconnectCause::ExceptionOnConnect, nullptr, false);
  };
  breakConnection();
  Hurt(max, 100);
  max.Object().SetPosition({20, 0, 20});
  battle.room.Heard();
  LocalPlayerData::RestoreFromCurrnetSnapshot(max, /*deleteSnapshot=*/true);
  EXPECT_EQ(max.Object().Position(), place);
  EXPECT_EQ(max.Health().hp, 900);
  EXPECT_NE(battle.room.Heard().find("SetHealth (900"), std::string::npos);
  EXPECT_FALSE(LocalPlayerData::GetLocalPlayerSnapshot());
  Hurt(max, 900);
  breakConnection();
  max.TryRespawnLocalPlayer();
  LocalPlayerData::RestoreFromCurrnetSnapshot(max, /*deleteSnapshot=*/true);
  EXPECT_EQ(max.Health().hp, max.Health().maxHp) << "the dead come back whole";
}

}  // namespace
}  // namespace game
