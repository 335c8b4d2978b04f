#include <gtest/gtest.h>

#include "engine/assets/Json.h"
#include "engine/core/PlainText.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Graphic.h"
#include "game/data/ComboContainer.h"
#include "game/data/IconContainers.h"
#include "game/data/MapInfoContainer.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/players/PlayerSkinContainer.h"
#include "game/data/texts/Locale.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/data/weapons/SupportAimSettingsContainer.h"
#include "game/data/weapons/WeaponContainer.h"
#include "game/data/weapons/WeaponSkinContainer.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/meta/AbilityList.h"
#include "game/meta/IGameModel.h"
#include "tests/TestResources.h"

namespace game {
namespace {

struct Model : Tracked, IGameModel {
  inline static Model* current = nullptr;
  Model() { current = this; }

  [[noreturn]] static void Missing() { throw std::logic_error("not in this test"); }
  PlayerState& Player() override { Missing(); }
  IGameInitializer& GameInitializer() override { Missing(); }
  void StartTheGame() override {}
  void SavePlatformUserIds() override {}
  void RemovePlatformUserId(SocialPlatform) override {}
  std::pair<SocialPlatform, std::string> GetPlatformUserId() override { return {}; }
};
constexpr IServiceInitializer Services[] = {[](IIoC& ioc) {
                                              ioc.Register<IGameModel, Model>();
                                              ioc.Register<IResourceManager, TestResources>();
                                            },
                                            WeaponServerConfigsInit, AbilitiesDataInit};

TEST(PlayerSkinContainer, NamesTheModelsOfItsParts) {
  PlayerSkinContainer wardrobe;
  wardrobe.bodyCollection.resize(2);
  wardrobe.bodyCollection[0].bodyPath = "Skins/Bodies/B01";
  EXPECT_EQ(wardrobe.GetBodyPartNames(BodyPart::Body), (std::vector<std::string>{"B01", "None"}));
}

TEST(ServerWeapons, KeepTheirPlaceWhenTheServerAddsSome) {
  TestScene scene;
  TheGame::SetServices(Services);
  const Ref<IWeaponServerConfigs> weapons = TheGame::ioc().getClass<IWeaponServerConfigs>();
  RemoteGameConfig& config = Model::current->Latest<RemoteGameConfig>();
  config.weapons = {{.id = 7, .sid = "Rifle", .show_crosshair = true, .recoil_max_angle_y = 4}};
  Broadcaster::Raise(config);
  const ServerWeaponContainer* rifle = weapons->Find(7);
  ASSERT_TRUE(rifle);
  EXPECT_EQ(rifle->RecoilData().MaxAngle, Vec2(0, 4));

  config.weapons = {{.id = 8}, {.id = 7, .sid = "Rifle", .damage = 5}};
  Broadcaster::Raise(config);
  EXPECT_EQ(weapons->Find("Rifle"), rifle);
  EXPECT_EQ(rifle->Damage(), 5);
  EXPECT_FALSE(rifle->SpreadData().showCrosshair);
  EXPECT_EQ(weapons->Find("rifle"), nullptr);
  EXPECT_EQ(weapons->All().size(), 2);
}

// Each number that the server sends must reach the member with its name: "recoil_max_angle_x" belongs to MaxAngle.
TEST(ServerWeapons, TakeEachNumberByItsName) {
  RemoteWeaponConfig config;
  Json numbers = *ParseJson(WriteJson(config));
  std::vector<std::string> names;  // the fields' names, without underscores. Each field's value is its index here
  for (const auto& [name, value] : numbers.items()) {
    if (!value.is_number()) continue;
    value = names.size();
    std::erase(names.emplace_back(name), '_');
  }
  ASSERT_TRUE(ReadJson(numbers.dump(), config));
  ServerWeaponContainer gun;
  gun.ApplyConfig(config);
  Json taken = *ParseJson(WriteJson(gun.RecoilData()));
  taken.update(*ParseJson(WriteJson(gun.SpreadData())));
  for (const auto& [member, value] : taken.items()) {
    for (const Json& number : value.is_structured() ? value : Json::array({value})) {
      if (!number.is_number()) continue;
      const std::string& name = names.at(number.get<std::size_t>());
      const std::size_t at = name.rfind(ToLower(member));
      EXPECT_TRUE(at != name.npos && at + member.size() + 1 >= name.size()) << member << " takes " << name;
    }
  }
  const std::pair<const char*, double> told[] = {{"damage", gun.Damage()},
                                                 {"hitspeed", gun.HitSpeed()},
                                                 {"headshotbonus", gun.HeadshotBonus()},
                                                 {"effectivedistance", gun.EffectiveDistance()},
                                                 {"maxdistance", gun.MaxDistance()},
                                                 {"clip", gun.Clip()},
                                                 {"maxammo", gun.MaxAmmo()},
                                                 {"rechargerate", gun.RechargeRate()},
                                                 {"backreloadmodifier", gun.BackReloadModifer()},
                                                 {"defaultspeedmodifier", gun.DefaultSpeedModifier()},
                                                 {"shootspeedmodifier", gun.ShootSpeedModifier()},
                                                 {"aimspeedmodifier", gun.AimSpeedModifier()}};
  for (const auto& [name, number] : told) EXPECT_EQ(names.at(static_cast<std::size_t>(number)), name);
}

TEST(Abilities, FollowTheServersList) {
  TestScene::Put("Abilities/ActiveAbilityPresets/Heal.asset",
                 R"({"HealingGrenadeAbilityContainer": {"presetId": "Heal", "abilityType": "Healing"}})");
  TestScene::Put("Abilities/ArmorAbilityPresets/1.asset", R"({"ArmorAbility": {"presetId": "b", "type": 3}})");
  TestScene::Put("Abilities/ArmorAbilityPresets/2.asset", R"({"ArmorAbility": {"presetId": "a", "type": 2}})");
  TestScene scene;
  TheGame::SetServices(Services);
  const Ref<IAbilitiesData> abilities = TheGame::ioc().getClass<IAbilitiesData>();
  EXPECT_EQ(abilities->AllArmorAbilities()[0]->ParametersCount(), 3);
  EXPECT_EQ(abilities->GetArmorAbilityByPresetId("b")->ParametersCount(), 2);
  const Ref<ActiveAbility> heal = abilities->GetActiveAbilityByType(ActiveAbilityType::Healing);
  EXPECT_TRUE(heal->IsUnavailable);

  AbilityList& list = Model::current->Latest<AbilityList>();
  list.Models = {{.sid = "Heal",
                  .level = 4,
                  .param = {.value_0 = 5,
                            .value_1 = 30,
                            .time_tick = 1,
                            .time_active = 3,
                            .points_to_use = 100,
                            .points_per_second = 2,
                            .points_per_kill_percent = 25,
                            .points_per_full_health_dmg = 50}}};
  Broadcaster::Raise(list);
  const auto* grenade = dynamic_cast<const HealingGrenadeAbilityContainer*>(heal.Get());
  EXPECT_EQ(grenade->HealthMod(), 30);
  EXPECT_EQ(grenade->DamageMod(), 30);
  EXPECT_EQ(std::tuple(grenade->healthModPerTick, grenade->timeTick, grenade->timeActive), std::tuple(5, 1, 3));
  EXPECT_EQ(std::tuple(heal->PointsToUse, heal->PointsPerSecondPercent, heal->PointsForKillPercent,
                       heal->PointsForFullHealthDamage),
            std::tuple(100, 2, 25, 50))
      << "how soon one has it again";
  EXPECT_TRUE(heal->IsClosed(3));
  EXPECT_TRUE(Ref<IEquipablePreset>(dynamic_cast<IEquipablePreset*>(heal.Get())));
  EXPECT_EQ(scene.Log(), "");
  EXPECT_FALSE(abilities->GetActiveAbilityByPresetId("heal"));

  EXPECT_TRUE(heal->IsUnavailable) << "as it was once";
  TheGame::ioc().remove<IAbilitiesData>();
  TheGame::ioc().getClass<IAbilitiesData>();
  EXPECT_FALSE(heal->IsUnavailable) << "after a full reset";
}

TEST(Abilities, AidKitsRestoreInWholePoints) {
  AidKitContainer kit;
  kit.instantlyReplenishment = 20;
  kit.secondsReplenishment = 10;
  kit.pointsPerTime = 5;
  EXPECT_EQ(kit.TotalRestorationPoints(), 20);
  kit.timeForPoints = 3;
  EXPECT_EQ(kit.TotalRestorationPoints(), 37);
}

TEST(WeaponSkins, CountThroughBothCollectionsWithTheWeaponsOwnValues) {
  TestScene scene;
  WeaponSkinCollection global, own;
  global.skinsData = {{.skinId = "Default"}, {.skinId = "Ember", .gradientStart = 0.2f}};
  own.skinsData = {{.skinId = "Own", .gradientStart = 0.3f}};
  WeaponSkinContainer weapon;
  weapon.skinCollection = &global;
  weapon.localSkinCollection = &own;
  weapon.globalSkins = {{}, {.gradientStart = 0.5f}};
  weapon.localSkins = {{.gradientStart = 0.7f, .patternScale = 4, .useCustomRemap = true}};
  EXPECT_EQ(weapon.All().size(), 3);
  EXPECT_EQ(weapon.At(0)->patternScale, 0);
  EXPECT_EQ(weapon.At(1)->gradientStart, 0.2f);
  EXPECT_EQ(weapon.At(2)->gradientStart, 0.7f);
  EXPECT_EQ(weapon.At(2)->patternScale, 4);
  EXPECT_EQ(scene.Log(), "");
  EXPECT_FALSE(weapon.At(3) || weapon.At(-1));
}

TEST(Combos, StandInEachOfTheirGroups) {
  using enum GlobalComboType;
  ComboContainer container;
  container.combos = {{.trigger = ComboType::Revenge, .globalTypes = {{Serial, 3}, {Special, 1}}, .addedPoints = 7},
                      {.trigger = ComboType::FirstBlood, .globalTypes = {{Serial, 1}}, .addedPoints = 2}};
  EXPECT_EQ(container.MostForKill(), 14) << "the best of each kind";
  EXPECT_EQ(container.GetCombosByGeneralType(Serial).size(), 2);
  EXPECT_EQ(container.GetCombosByGeneralType(Special)[0].PriorityByGeneralType(Special), 1);
  EXPECT_TRUE(container.GetCombosByGeneralType(Assists).empty());
  EXPECT_EQ(container.GetInfoCombo(ComboType::Kill), nullptr);
}

TEST(Looks, ThatAreNoMoreGiveWayToTheFirst) {
  const TestScene scene;
  PlayerSkinContainer looks;
  looks.headCollection.resize(2);
  EXPECT_EQ(looks.GetElementInCollection(BodyPart::Head, "gone"), &looks.headCollection.front());
}

TEST(AimAssist, IsSlowerNearby) {
  SupportAimSettingsContainer aim;
  aim.distanceDependencyCurve = {{0, 0}, {1, 1}};
  EXPECT_FLOAT_EQ(aim.GetDistanceMultipler(1.5f), 0.55f);
  EXPECT_EQ(aim.GetDistanceMultipler(9), 1);
  aim.supportAimSharedSettingsContainer.useSpeedByDistanceDependency = false;
  EXPECT_EQ(aim.GetDistanceMultipler(0), 1);
}

TEST(Icons, AreFoundByLevelAndInAnyCase) {
  TestScene scene;
  Sprite one, other;
  LevelIconsContainer levels;
  levels.levelSprites = {&one, &other};
  const std::pair<int, Sprite*> cases[] = {{-3, nullptr}, {0, nullptr}, {1, &one}, {2, &other}, {3, nullptr}};
  for (const auto& [level, sprite] : cases) EXPECT_EQ(levels.GetLevelSprite(level).Get(), sprite) << level;
  levels.divisionSprites = {{.id = 2, .sprite = &one, .backGround = &other}};
  EXPECT_EQ(levels.GetDivisionSprites(2), std::pair(Ref(&one), Ref(&other)));
  EXPECT_FALSE(levels.GetDivisionSprite(1));

  UpgradeIconContainer upgrades;
  upgrades.defaultSprite = &one;
  upgrades.spritesById = {{"Clip", {}}, {"clip", &other}};
  EXPECT_EQ(upgrades.GetByUpgradeId("CLIP"), Ref(&other));
  EXPECT_EQ(upgrades.GetByUpgradeId("damage"), Ref(&one));
  EXPECT_FALSE(AvatarContainer().At(-1));
  EXPECT_EQ(scene.Log(), "Error: index out  must be [0; -1], but it is -1\n");
}

TEST(Weapons, MoveTheirHandsAtTheSameSpeedUnlessTold) {
  const WeaponContainer weapon;
  EXPECT_EQ(weapon.animationSpeedCurve.At(0), 1);
  EXPECT_EQ(weapon.animationSpeedCurve.At(5), 1);
  EXPECT_EQ(weapon.ShootFovMovePattern(0.5f), 0);
}

TEST(Maps, HaveTheirNamesInEveryLanguage) {
  const TestScene scene("[]", "build/content");
  const MapInfoContainer& list = *Resources::Load<MapInfoContainer>("Data/MapInfoContainer");
  EXPECT_EQ(std::ranges::count(list.maps, list.defaultMapName, &MapInfoContainer::MapInfo::projectScene), 1);
  Locale::Load("en", "en");
  for (const LocaleInfo& language : std::vector(Locale::Supported())) {
    Locale::Load(language.Shortcut, "en");
    for (const auto& map : list.maps) {
      EXPECT_TRUE(Locale::ContainsKey(map.nameMap)) << language.Name << " " << map.nameMap;
    }
  }
}

}  // namespace
}  // namespace game
