#include <set>

#include "engine/assets/Json.h"
#include "engine/core/Files.h"
#include "game/abilities/radar/RadarInstance.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/data/settings/IClientSettings.h"
#include "game/gui/widgets/Annotations.h"
#include "game/hud/TestHud.h"
#include "game/hud/others/BarDamageController.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

TEST_F(HudTest, NamesTheLivingAlsoWhoComeLater) {
  battle.mate->Object().SetPosition({2, 0.9f, 8});
  battle.room.other.Spawn({200009}, false, "Other");
  const auto isNamed = [] { return Scenes::FindAll<EnemyInfoController>().size() == 3; };
  ASSERT_TRUE(battle.scene.RunUntil(isNamed));
  EXPECT_FALSE(Over("").Find<EnemyInfoController>()->IsShown()) << "nor for a moment where nobody looks";
  EXPECT_GT(Over("Bob").Find<CanvasGroup>()->Alpha(), 0);
  const auto portrait = Over("Bob").FindChild("friendPlayerInfoWrapper")->Find<CanvasGroup>();
  for (const bool isVisible : {true, false}) {
    battle.mate->isVisible = isVisible;
    battle.scene.Frames(9);  // visibility is only checked in every eighth frame
    EXPECT_EQ(portrait->Alpha(), isVisible ? 0 : 1) << "behind a wall one sees his portrait";
  }
  EXPECT_FALSE(IsRed(portrait->Object().FindInChildren<Image>()->color)) << "he is well";
  EXPECT_EQ(battle.Faces(portrait->Object()), "Bob ");
  battle.mate->health.hp = 100;
  battle.mate->PlayerHealthUpdated.Raise(true);
  EXPECT_TRUE(IsRed(portrait->Object().FindInChildren<Image>()->color)) << "and now he isn't";
  const SceneObject& skull = *portrait->Object().FindChild("friendHPBar/deathAnimator/skull");
  for (const int health : {0, 1000}) {
    battle.mate->health.hp = health;
    battle.mate->PlayerHealthUpdated.Raise(false);
    battle.scene.Run(1);
    EXPECT_EQ(skull.Find<CanvasGroup>()->Alpha() > 0, health == 0) << health;
  }
  battle.mate->isDead = true;
  battle.scene.Run(2);
  EXPECT_EQ(Over("Bob").Find<CanvasGroup>()->Alpha(), 0);
}

TEST_F(HudTest, TellsWhoIsAimedAtAlsoStraightAfterSomebodyElse) {
  const auto name = Over("Eve").Find<CanvasGroup>();
  EXPECT_EQ(name->Alpha(), 0);
  battle.me->PlayerWeaponController()->FocusPlayerChagned.Raise(*battle.opponent);
  battle.scene.Frames();
  EXPECT_EQ(name->Alpha(), 1);
  battle.me->CharacterInfo()->EnableColliders(false);  // else a ray from the eye would hit the player's own body
  const auto crosshair = Scenes::FindNamed("centerPoint")->Find<Image>();
  battle.scene.Run(0.5);
  EXPECT_LT(crosshair->color.b, 0.5f) << "red";
  battle.opponent->isInvisible = true;
  battle.scene.Run(0.5);
  EXPECT_EQ(name->Alpha(), 0);
  EXPECT_GT(crosshair->color.b, 0.9f);
}

TEST_F(HudTest, ANameMakesRoomForWordsThatOneSees) {
  battle.mate->Object().SetPosition({0, -0.9f, 8});
  const auto isRead = [&] {
    battle.scene.Frames(5);
    return Over("Bob").Find<EnemyInfoController>()->Name()->IsEnabled();
  };
  EXPECT_TRUE(isRead());
  battle.opponent->Object().SetPosition({0, -0.9f, 8.2f});
  battle.me->PlayerWeaponController()->FocusPlayerChagned.Raise(*battle.opponent);
  EXPECT_TRUE(isRead()) << "before the name of somebody behind him";
  battle.mode.SecondsToStartChanged.Raise(3);
  EXPECT_FALSE(isRead());
}

TEST_F(HudTest, ANameFollowsNobodyBehindAWall) {
  const auto name = Over("Eve").Find<CanvasGroup>();
  battle.me->PlayerWeaponController()->FocusPlayerChagned.Raise(*battle.opponent);
  battle.scene.Frames();
  EXPECT_EQ(name->Alpha(), 1);
  SceneObject& wall = SceneObject::Create("Wall");
  wall.layer = Layers::Index("Level");
  wall.SetPosition({0, 0, 5});
  wall.Add<BoxCollider>().size = {20, 20, 1};
  battle.scene.Run(3);  // Eve's name has to go, although no event tells that the crosshair has lost her
  EXPECT_EQ(name->Alpha(), 0);
}

TEST_F(HudTest, ShowsThatSomebodyElseReloads) {
  const auto sign = Over("Eve").FindChild("info/playerWeaponInfoCanvasGroup");
  battle.me->PlayerWeaponController()->FocusPlayerChagned.Raise(*battle.opponent);
  battle.scene.Frames();
  EXPECT_EQ(sign->Find<CanvasGroup>()->Alpha(), 0);
  battle.room.other.Call(battle.opponent->View()->netId, To::Others, "ReloadRPC");
  battle.scene.Frames(9);  // visibility is only checked in every eighth frame
  EXPECT_EQ(sign->Find<CanvasGroup>()->Alpha(), 1);
  const auto isOver = [&] { return sign->Find<CanvasGroup>()->Alpha() == 0; };
  EXPECT_TRUE(battle.scene.RunUntil(isOver, 5)) << "and it ends by itself";
}

TEST_F(HudTest, AHitInTheHeadIsToldApart) {
  battle.opponent->health.armor = 0;
  std::vector<Color> colours;
  for (const bool isHead : {true, false}) {
    battle.opponent->DamageDealedToRemotePlayer.Raise({.Damage = 9, .IsCritical = isHead});
    battle.scene.Frames(2);
    colours.push_back(Scenes::Find<BarDamageController>()->Number()->color);
    battle.scene.Run(2);
  }
  EXPECT_LT(colours[0].b, colours[1].b);
}

TEST_F(HudTest, EachBurstHasItsOwnDamage) {
  for (const int damage : {34, 21}) {
    for (int hit = 0; hit < 2; ++hit) battle.opponent->DamageDealedToRemotePlayer.Raise({.Damage = damage});
    battle.scene.Frames(2);
    EXPECT_EQ(Scenes::Find<BarDamageController>()->Number()->text, std::to_string(2 * damage));
    battle.scene.Run(2);
  }
}

TEST_F(HudTest, TellsWhatAHitTookFromADome) {
  SceneObject& dome = SceneObject::Create("Dome");
  const auto isTold = [&](const char* number = "34") {
    battle.scene.Frames(2);
    const auto texts = screen->Object().FindChild("_screenCanvas/marks/damagedThings")->FindAllInChildren<Text>();
    return std::ranges::any_of(texts, [number](const Ref<Text>& text) { return text->text == number; });
  };
  Broadcaster::Raise(LocalDamageMessageSended{34, false, WeaponSlotType::MainPrimary, *battle.opponent->View()});
  EXPECT_FALSE(isTold()) << "people have their own numbers";
  Broadcaster::Raise(LocalDamageMessageSended{34, false, WeaponSlotType::MainPrimary, dome.Add<NetObject>()});
  EXPECT_TRUE(isTold());
  Broadcaster::Raise(LocalDamageMessageSended{34, false, WeaponSlotType::MainPrimary, dome.Find<NetObject>()});
  EXPECT_TRUE(isTold("68")) << "a burst adds up";
  SceneObject& mine = SceneObject::Create("Mine");
  Broadcaster::Raise(LocalDamageMessageSended{5, false, WeaponSlotType::MainPrimary, mine.Add<NetObject>()});
  EXPECT_TRUE(isTold("5")) << "for each thing";
  battle.scene.Run(2);
  EXPECT_FALSE(isTold());
}

TEST_F(HudTest, MarksWhomAScannerShowsUntilItNoLongerDoesOrHeLeaves) {
  const auto countMarks = [&] {
    battle.scene.Frames(2);
    const Ref<SceneObject> marks = screen->Object().FindChild("_screenCanvas/marks/scannerView");
    return marks->FindAllInChildren<GenericAnnotation>().size();
  };
  for (const bool isMarked : {true, false, true}) {
    ByteWriter state;
    state.Put(isMarked);
    ByteReader told(state.Written());
    battle.opponent->Object().Find<RadarInstance>()->ReadState(told);
    EXPECT_EQ(countMarks(), isMarked ? 1u : 0u);
    EXPECT_EQ(IsSeen(*Over("Eve").FindChild("info/hpBar/m_ActualFill")->Find<Image>()), isMarked) << "and how he is";
  }
  const Ref<SceneObject> name = Over("Eve");
  battle.opponent->Object().Destroy();
  EXPECT_EQ(countMarks(), 0u);
  EXPECT_FALSE(name);
}

TEST_F(HudTest, PointsToAGrenadeBesideOneself) {
  const SceneObject& me = battle.me->Object();
  const std::set<bool> hidden{false}, shown{true}, blinking{false, true};
  const std::pair<Vec2, std::set<bool>> cases[] = {
      {{-4, 0}, blinking}, {{4, 0}, blinking}, {{7, 0}, shown}, {{12, 0}, hidden}, {{0, 4}, hidden}};
  for (const auto& [place, expected] : cases) {
    const Ref<SceneObject> grenade = NetObject::Create(
        "Abilities/Objects/Grenade", me.Position() + me.Right() * place.x + me.Forward() * place.y, Quat(1, 0, 0, 0));
    grenade->Find<ThrowableObject>()->ActivateThrow(Vec3(0));
    battle.scene.Frames(3);
    const Ref<SceneObject> sign = screen->Object().FindChild("_screenCanvas/marks/grenades")->Children().back();
    std::set<bool> looks;
    for (int i = 0; i < 40; ++i, battle.scene.Frames())
      looks.insert(IsSeen(*sign->FindChild("invisibleRoot/invisibleIcon")->Find<Image>()));
    EXPECT_EQ(looks, expected) << place.x << " " << place.y;
    if (looks.contains(true)) EXPECT_GT(RectOf(*sign)->AnchoredPosition().x * place.x, 0);
    grenade->DestroyNow();
    battle.scene.Frames(3);
    EXPECT_FALSE(sign);
  }
}

TEST_F(HudTest, ListsWhoDefeatedWhom) {
  SceneObject::Create("Icons").Add("WeaponVisualHelper");
  SettingValue<bool>& others = TheGame::ioc().getClass<IClientSettings>()->Controls().ShowOtherKills;
  for (const bool areShown : {false, true}) {
    others.SetValue(areShown);
    Broadcaster::Raise(LocalPlayerBecomesDead{
        {.Killer = battle.opponent, .Victim = battle.mate, .KillerName = "Eve", .VictimName = "Bob"}});
    battle.scene.Frames();
    EXPECT_EQ(ReadAll(screen->Object(), "labelKillerName"), areShown ? "Eve " : "");
    EXPECT_EQ(ReadAll(screen->Object(), "labelKilledName"), areShown ? "Bob " : "");
  }
  EXPECT_FALSE(IsSeen("news/killed")) << "that is for one's own deeds";
  others.SetValue(false);
  Broadcaster::Raise(LocalPlayerBecomesDead{{.Killer = battle.me, .Victim = battle.opponent, .VictimName = "Eve"}});
  battle.scene.Run(1);
  EXPECT_TRUE(IsSeen("news/killed"));
  EXPECT_EQ(ReadAll(screen->Object(), "labelKilledName"), "Bob Eve ") << "they are listed in any case";
  for (const char* name : {"labelKillerName", "labelKilledName"})
    EXPECT_EQ(IsRed(Scenes::FindNamed(name)->Find<Text>()->color), name == std::string("labelKillerName"));
  Broadcaster::Raise(LocalPlayerBecomesDead{{.Killer = battle.me, .Victim = battle.opponent, .VictimName = "Zoe"}});
  for (const char* name : {"Eve", "Zoe"}) {
    EXPECT_EQ(Scenes::FindNamed("TextKilledPlayerNickname")->Find<Text>()->text, name) << "one after the other";
    battle.scene.Run(4);
  }
  EXPECT_EQ(ReadAll(screen->Object(), "labelKillerName"), "") << "that is long ago";
  Broadcaster::Raise(LocalPlayerBecomesDead{
      {.Killer = battle.opponent, .Victim = battle.me, .KillerName = "Eve", .VictimName = "Ann"}});
  battle.scene.Frames();
  EXPECT_EQ(ReadAll(screen->Object(), "labelKillerName"), "Eve ") << "one wants to know who it was";
}

TEST_F(HudTest, ShowsWithWhatSomebodyWasDefeated) {
  Component& icons = *SceneObject::Create("Icons").Add("WeaponVisualHelper");
  const Json common = Json::parse(*ReadFile("build/content/resources/Battle/Common.prefab"));
  for (const auto& [field, value] : common["components"]["WeaponVisualHelper"].items())
    EXPECT_TRUE(SetField(icons, field, value.dump()));
  const auto pictureOf = [&](WeaponSlotType slot) -> std::string {
    Broadcaster::Raise(
        LocalPlayerBecomesDead{{.Killer = battle.opponent, .Victim = battle.mate, .WeaponSlotType = slot}});
    battle.scene.Frames();
    std::string picture;  // of the last row
    for (const Ref<Image>& image : screen->Object().FindAllInChildren<Image>())
      if (image->Object().name == "_weaponImage") picture = image->sprite ? image->sprite->name : "none";
    return picture;
  };
  for (const ServerWeaponContainer& gun : WeaponConfigs().All()) {
    MainWeaponModel& held = battle.opponent->model->Weapons.MainWeapons[1];
    held.ServerContainer = gun;
    const auto* preset = dynamic_cast<const IWeaponPreset*>(held.Preset().Get());
    if (preset) EXPECT_EQ(pictureOf(WeaponSlotType::MainSecondary), EnumName(preset->Type())) << gun.ResourceName();
  }
  EXPECT_EQ(pictureOf(WeaponSlotType::Melee), "Melee");
  EXPECT_EQ(pictureOf(WeaponSlotType::Ability), "Grenade");
}

}  // namespace
}  // namespace game
