// The arsenal with its real screens and the local servers.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/Json.h"
#include "engine/core/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"
#include "engine/ui/Hand.h"
#include "engine/ui/TestButtons.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "engine/ui/drawing/DrawingBuilder.h"
#include "game/arsenal/WeaponArsenalScreen.h"
#include "game/arsenal/WeaponScreen.h"
#include "game/arsenal/WeaponUpgradeScreen.h"
#include "game/arsenal/grid/LevelView.h"
#include "game/arsenal/slots/WeaponSlot.h"
#include "game/arsenal/slots/WeaponSlotsWidget.h"
#include "game/arsenal/stage/WeaponRotation.h"
#include "game/arsenal/stage/WeaponView.h"
#include "game/arsenal/tree/ArsenalTreeBuilder.h"
#include "game/arsenal/tree/UpgradeTreeBuilder.h"
#include "game/arsenal/upgrade/PaintView.h"
#include "game/arsenal/upgrade/UpgradeButton.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/IconContainers.h"
#include "game/data/ModeData.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/ScreenUtils.h"
#include "game/gui/dialogs/ScreenMessage.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/gui/widgets/Lines.h"
#include "game/lobby/LobbyScreen.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/lobby/preview/ShopWepaonController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/meta/weapons/IWeaponUpgrades.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/screens/TestLobby.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/IWeaponController.h"
#include "game/weapons/WeaponInstantiationManager.h"
#include "tests/OtherContent.h"
#include "tests/TestClient.h"
#include "tests/TestGame.h"

namespace game {
namespace {

struct Arsenal : testing::Test {
  Arsenal() {
    server = std::make_shared<TestServer>(backend::MetaSettings{.content = ContentOfLevel2(), .data = data.Path()});
    game.StartWithServers(server);
    EXPECT_TRUE(scene.RunUntil([] { return Scenes::Find<LobbyScreen>() != nullptr; }));
    scene.Run(1);
  }
  // Whoever signs in has come as far as the second level, and so may buy its weapons.
  std::filesystem::path ContentOfLevel2() {
    return OtherTable(data.Path() / "content", "accounts", [](Json& players) {
      players["player"]["m"]["e"] = 100;
      players["player"]["di"]["level"] = players["player"]["di"]["tier"] = 2;
      players["player"]["di"]["sk_wpns"] = {1, 4, 4};
    });
  }
  void Tap(std::string_view path) {
    EXPECT_EQ(TapOn(path), "");
    scene.Run(1);
  }
  void OpenWeapon(std::string_view node, std::string_view slot = "_weaponSlotsViews1") {
    Tap("_rightBlockGroup/_battleButton");
    Tap(slot);
    Tap(node);
  }
  void TapTwice(int node, double apart = 0.05) {
    for (int taps = 0; taps < 2; ++taps, scene.Run(apart))
      engine::Tap(Scenes::Find<UpgradeTreeBuilder>()->Find(node)->Object());
    scene.Run(1);
  }
  int Heard(std::string_view command) const {
    int times = 0;
    for (std::size_t at = 0; (at = server->heard.find(command, at)) != std::string::npos; ++at) ++times;
    return times;
  }
  // The number behind `sign` in the text whose path ends with `path`; 0: it isn't there.
  static int Number(std::string_view path, std::string_view sign) {
    const auto texts = Scenes::FindAll<Text>();
    const auto text =
        std::ranges::find_if(texts, [&](const auto& one) { return one->Object().Path().ends_with(path); });
    const std::size_t at = text == texts.end() ? std::string::npos : (*text)->text.find(sign);
    return at == std::string::npos ? 0 : std::atoi((*text)->text.c_str() + at + sign.size());
  }
  static Ref<SceneObject> Held() {
    const SceneObject& me = FindController<InventoryPlayerView>()->Object();
    return me.FindInChildren<ShopWepaonController>(Which::All)->Object();
  }
  // Each weapon as its card shows it.
  static std::string Cards() {
    constexpr std::pair<const char*, const char*> Signs[] = {
        {"isEquippedImage", " held"}, {"needUpgradeIcon", " chained"}, {"hasAvaliableUpgradesIcon", " may grow"}};
    std::string cards;
    for (const Ref<UpgradeElement>& element : Scenes::FindAll<UpgradeElement>()) {
      const SceneObject& card = element->Object();
      cards += card.name + (card.Find<engine::CanvasGroup>()->Alpha() < 1 ? " grey" : "");
      for (const auto& [sign, word] : Signs) cards += card.FindChild(sign)->IsActive() ? word : "";
      const bool isPriced = card.FindChild("priceView")->Find<engine::CanvasGroup>()->Alpha() > 0;
      cards += (isPriced ? " " + card.FindInChildren<Text>()->text : "") + ", ";
    }
    return cards;
  }
  static int DamagePerSecond() { return DamagePerSecond(Equipment().MainWeapons()[0].ServerData); }
  static int DamagePerSecond(const ServerWeaponContainer& gun) {
    return static_cast<int>(static_cast<float>(gun.Damage() * gun.NumBulletsPerShoot()) / gun.HitSpeed());
  }

  const TemporaryFolder data;
  std::shared_ptr<TestServer> server;
  TestGame game;
  TestScene& scene = game.scene;
};

using ArsenalOfABeginner = LobbyTest;

TEST_F(ArsenalOfABeginner, TellsThatOneHasTheLastUpgrade) {
  Tap("menu/weapons"), Tap("10");
  for (const char* upgrade : {"slots1/11", "slots1/12", "slots2/13"}) Tap(upgrade), Tap("_upgradeButton");
  const Ref<Text> words = Scenes::Find<UpgradeButton>()->Object().FindInChildren<Text>();
  ASSERT_TRUE(words);
  EXPECT_EQ(words->text, "OWNED");
}

TEST_F(Arsenal, TellsWhyTheServerRefuses) {
  OpenWeapon("10");
  EXPECT_FALSE(Scenes::FindNamed("_priceLayout")) << "it is one's own";
  Tap("slots1/11");
  const auto price = [] { return Scenes::FindNamed("_firstPriceText")->Find<Text>(); };
  const Color payable = price()->color;
  const auto mayGrow = [] { return Scenes::FindAll<WeaponSlot>().front()->Object().FindChild("canUpgrade"); };
  EXPECT_TRUE(mayGrow()->IsSetActive());
  // Whether the step's price is green, whether the step is marked as bought, and whether its card is pale.
  const auto signs = [](const char* step) {
    const Ref<SceneObject> card = Scenes::FindNamed(step);
    return std::tuple(!card->FindChild("priceView/priceBackground")->Find<Image>()->overrideSprite,
                      card->FindChild("children/done")->Find<Image>()->IsEnabled(),
                      card->Find<engine::CanvasGroup>()->Alpha() < 1);
  };
  EXPECT_EQ(signs("11"), std::tuple(true, false, false));
  EXPECT_EQ(signs("12"), std::tuple(false, false, true));
  for (const char* upgrade : {"slots1/11", "slots1/12", "slots2/13"}) Tap(upgrade), Tap("_upgradeButton");
  EXPECT_EQ(signs("11"), std::tuple(true, true, false));
  EXPECT_FALSE(mayGrow()->IsSetActive()) << "it has them all";
  Tap("slots1/50");
  EXPECT_EQ(Scenes::FindNamed("_missingText")->Find<Text>()->text, "From level 3");
  Tap("slots2/30");
  EXPECT_GT(price()->color.r, payable.r) << "red: it is too much";
  Tap("_upgradeButton");
  EXPECT_EQ(Profile().Resources().Soft, 500 - 3 * 60);
  EXPECT_EQ(Scenes::FindNamed("resourceText")->Find<Text>()->text, "80") << "are missing";
  Tap("_okButton");
  EXPECT_TRUE(scene.RunUntil([] { return Matches().Matching(); }, 5)) << "a battle brings them";
}

// The server refuses what the screen offers: another device of the player may have bought something meanwhile.
TEST_F(Arsenal, TellsWhatTheServerMinds) {
  OpenWeapon("10");
  Tap("slots1/11");
  constexpr std::pair<const char*, const char*> Refusals[] = {
      {R"({"tp": "err_upg_wpn_none", "i": 12})", "Ranger, Magazine 2: first buy Ranger, Damage 1."},
      {R"({"tp": "err_upg_wpn_have", "i": 11})", "Ranger, Damage 1: you have it already."},
      {R"({"tp": "err_nolevel", "i": 60})", "Reach level 4 to buy this."}};
  server->isDeaf = true;
  for (const auto& [refusal, words] : Refusals) {
    Tap("_upgradeButton");
    server->rules->Announce("error", refusal);
    scene.Run(1);
    std::string said;
    for (const Ref<Text>& text : Scenes::Find<SimpleDialog>()->Object().FindAllInChildren<Text>())
      said += text->text + "\n";
    EXPECT_THAT(said, testing::HasSubstr(words));
    Tap("_okButton");
  }
}

TEST_F(Arsenal, LeadsToWhatMustBeBoughtFirst) {
  const auto words = [] { return Scenes::FindAll<UpgradeButton>().front()->Object().FindChild("_missingText"); };
  OpenWeapon("30", "_weaponSlotsViews2");
  EXPECT_EQ(words()->Find<Text>()->text, "First, for 60 coins:\nRanger, Damage 1");
  Tap("_upgradeButton");
  EXPECT_FALSE(words()->IsActive());
  Tap("_upgradeButton");
  EXPECT_EQ(Profile().Resources().Soft, 440) << "the upgrade is bought in the tree of the weapon that needs it";
  Tap("_upgradeButton");
  EXPECT_EQ(Profile().Resources().Soft, 40) << "and the weapon is chosen again";
  Tap("buttons/upgradeButton");
  server->isDeaf = true;
  Tap("_additionalEquipButton");
  server->rules->Announce("error", R"({"tp": "err_upg_wpn_none"})");
  server->isDeaf = false;
  scene.Run(1);
  Tap("_okButton"), Tap("_additionalEquipButton");
  scene.Log();
  EXPECT_EQ(Equipment().MainWeapons()[1].ServerData.Id(), 3) << "goes into the hand that it was sought for";
  EXPECT_EQ(Scenes::Find<ScreenMessage>()->Object().FindInChildren<Text>()->text, "Equipped");
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(Arsenal, ShowsAWeaponThatOneHasFromTheStartAndBehindAnother) {
  Json nodes = Json::parse(ReadFile("build/content/meta/cfg.json").value())["weaponProgress"];
  for (Json& node : nodes) {
    if (node["id"] == 10) node["start_a"] = {0, 20};
  }
  const auto tell = [&] { server->rules->Announce("cfg", Json{{"weaponProgress", nodes}}.dump()), scene.Run(1); };
  tell();
  OpenWeapon("10");
  EXPECT_TRUE(Scenes::Find<WeaponUpgradeScreen>());
  EXPECT_EQ(Scenes::Find<UpgradeTreeBuilder>()->Find(20)->Column(), 0) << "the other one stands before it";
  tell();
  Tap("slots1/11"), Tap("_upgradeButton");
  EXPECT_EQ(Profile().Resources().Soft, 440) << "who looks at it meanwhile goes on";
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(Arsenal, AWeaponIsSeenWholeOnAWideScreenToo) {
  Tap("_rightBlockGroup/_battleButton");
  Device::Current().screenHeight = 720;
  for (const int width : {960, 1280, 1720, 2560}) {
    Device::Current().screenWidth = width;
    FindController<WeaponView>()->ShowWeapon(*WeaponConfigs().Find(3), {.isNewWeapon = true});
    scene.Run(3);
    const Bounds gun = Scenes::FindNamed("Slot")->FindInChildren<Renderer>()->WorldBounds();
    EXPECT_GT(Camera::Main()->ToViewport(gun.min).y, 0.18f) << width << ": above the buttons";
    EXPECT_LT(Camera::Main()->ToViewport(gun.max).y, 0.72f) << width << ": below its name";
  }
  const SceneObject& eye = Camera::Main()->Object();
  const Vec3 before = eye.Position();
  Vec2 finger(1280, 360);
  Input::Current().Land(1, finger);
  for (int i = 0; i < 20; ++i) Input::Current().Move(1, finger += Vec2(20, 0)), scene.Frames();
  Input::Current().Lift(1);
  scene.Run(0.5);
  EXPECT_GT(glm::distance(eye.Position(), before), 0.1f) << "one looks at its other side";
  const auto longestStep = [&](int frames) {
    float longest = 0;
    for (; frames > 0; --frames) {
      const Vec3 last = eye.Position();
      scene.Frames();
      longest = std::max(longest, glm::distance(eye.Position(), last));
    }
    return longest;
  };
  constexpr float Jump = 0.25f;  // metres
  EXPECT_LT(longestStep(120), Jump) << "it begins to turn back";
  Input::Current().Land(1, {1280, 360});
  EXPECT_LT(longestStep(2), Jump) << "and stops under a finger";
  Input::Current().Lift(1);
  EXPECT_LT(longestStep(480), Jump);
  EXPECT_LT(glm::distance(eye.Position(), before), 0.01f) << "and it is back";
}

TEST_F(Arsenal, RaysStayBehindANewWeapon) {
  Tap("_rightBlockGroup/_battleButton");
  FindController<WeaponView>()->ShowWeapon(*WeaponConfigs().Find(3), {.isNewWeapon = true});
  scene.Run(3);
  Scenes::Find<WeaponRotation>()->WidgetShow();  // moves the new weapon aside, as when the slots are shown
  scene.Run(1);
  const Bounds gun = Scenes::FindNamed("Slot")->FindInChildren<Renderer>()->WorldBounds();
  const Camera& eye = *Camera::Main();
  EXPECT_GT(eye.ToViewport(Scenes::FindNamed("SunRays")->Position()).z,
            std::max(eye.ToViewport(gun.min).z, eye.ToViewport(gun.max).z));
}

TEST_F(Arsenal, DoesNotWaitForALostServer) {
  OpenWeapon("10");
  Tap("slots1/11");
  server->isDeaf = true;
  EXPECT_EQ(TapOn("_upgradeButton"), "");
  scene.Run(1);
  scene.Run(1);
  EXPECT_EQ(TapOn("_upgradeButton"), "_upgradeButton is covered by _connectionElement/curtain");
  EXPECT_TRUE(scene.RunUntil([] { return Scenes::Find<SimpleDialog>() != nullptr; }, 30)) << "the connection is lost";
  scene.Run(1);
  EXPECT_FALSE(Scenes::Find<WeaponUpgradeScreen>());
}

TEST_F(Arsenal, SellsUpgradesAndWeaponsOnce) {
  OpenWeapon("10");
  Tap("slots1/11");
  const int promised = Number("DPS/_diffLabel", "▲") + Number("DPS/_diffLabel", ">");
  const WeaponStats& now = Upgrades().WeaponStats().front();
  EXPECT_EQ(Number("Accuracy/_diffLabel", ">"), now.Accuracy());
  EXPECT_EQ(Number("Mobility/_diffLabel", ">"), now.Mobility());
  EXPECT_GT(Number("DPS/_diffLabel", "<color=#A6D184> ▲"), 0) << "green, for it gets better";
  for (int taps = 0; taps < 9; ++taps, scene.Frames(2)) TapOn("_upgradeButton");
  scene.Run(1);
  EXPECT_EQ(Heard("player_set_wpngrade"), 1);
  EXPECT_EQ(Profile().Resources().Soft, 440);
  EXPECT_EQ(DamagePerSecond(), promised) << "the gun does what the screen has said";

  const auto hasFlag = [](const char* picture) {
    return Scenes::FindNamed("_tierView")->FindChild("back")->Find<Image>()->sprite == Resources::Load<Sprite>(picture);
  };
  EXPECT_TRUE(hasFlag("Icons/Tiers/Done"));
  Tap("slots2/30");
  EXPECT_EQ(Scenes::FindNamed("_levelText")->Find<Text>()->text, "0") << "upgrades of the other gun";
  EXPECT_GT(Number("DPS/_diffLabel", "▲"), 0) << "it does more";
  EXPECT_TRUE(hasFlag("Icons/Tiers/Back")) << "and is to come";
  Tap("_upgradeButton");
  EXPECT_EQ(Profile().Resources().Soft, 40);
  EXPECT_TRUE(Scenes::Find<WeaponScreen>());
  Tap("equipButton");
  WeaponSlotsWidget& places = *Scenes::Find<WeaponScreen>()->Object().FindInChildren<WeaponSlotsWidget>();
  places.OnSlotUpgradeButtonPressed(0);
  scene.Run(1);
  EXPECT_EQ(places.Object().Find<engine::CanvasGroup>()->Alpha(), 0) << "they make room for an upgrade";
  places.AnimateOpen({});
  scene.Run(1);
  Tap("_weaponSlotsViews2/choice");
  Tap("equipWeaponButton");
  EXPECT_EQ(Equipment().MainWeapons()[1].ServerData.Id(), 3);
  EXPECT_FALSE(Scenes::Find<WeaponUpgradeScreen>()) << "it was only on the way";

  FindController<WeaponView>()->ShowWeapon(*WeaponConfigs().Find(2), {});
  scene.Run(1);
  Tap("_additionalEquipButton");
  Tap("ChangeMainWeaponDialog/frame/slots/_weaponSlots1");
  EXPECT_EQ(Equipment().MainWeapons()[0].ServerData.Id(), 2) << "without a hand to go into, one is asked for it";
  EXPECT_FALSE(Scenes::Find<WeaponUpgradeScreen>());
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(Arsenal, EachUpgradeShowsThatItBringsSomethingAndDoes) {
  const auto card = [](const BaseStats& gun) {
    return std::array{gun.DPS(), gun.EffectiveDistance(), gun.Accuracy(), gun.Mobility(), gun.ClipSize()};
  };
  const RemoteGameConfig& config = Model().GameConfig();
  for (const RemoteWeaponProgressConfig& step : config.weaponProgress) {
    if (step.upgrade_id == 0) continue;
    const RemoteWeaponConfig& gun = *FindBy(config.weapons, step.weapon_owner, &RemoteWeaponConfig::id);
    const RemoteWeaponConfig& change = *FindBy(config.weaponUpgrade, step.upgrade_id, &RemoteWeaponConfig::id);
    const BaseStats now{gun.BaseValues()}, then = now + BaseStats{change.BaseValues()};
    EXPECT_NE(card(now), card(then)) << gun.sid << ", " << step.icon;
    if (then.Accuracy() == now.Accuracy()) continue;
    EXPECT_LT(change.spread_starting_value, 0) << gun.sid << ": each shot goes nearer, not only the last of many";
  }
}

TEST_F(Arsenal, TellsWhatCanBeBoughtWithMoneyFromTheMarket) {
  const auto mayGrow = [] {
    return std::pair(Scenes::FindNamed("10")->FindChild("hasAvaliableUpgradesIcon")->IsSetActive(),
                     Scenes::FindAll<WeaponSlot>().front()->Object().FindChild("canUpgrade")->IsSetActive());
  };
  Tap("_rightBlockGroup/_battleButton"), Tap("_weaponSlotsViews1");
  using testing::AllOf, testing::HasSubstr;
  EXPECT_THAT(Cards(), AllOf(HasSubstr("10 held may grow, 30 chained 400, "), HasSubstr("20 held may grow, 40 chained"),
                             HasSubstr("70 grey 1800, ")));
  Tap("10");
  for (const char* step : {"slots1/11", "_upgradeButton", "slots2/30", "_upgradeButton", "_backButton", "_backButton"})
    Tap(step);
  EXPECT_THAT(Cards(), AllOf(HasSubstr("10 held, 30, "), HasSubstr("20 held, 40 chained 500, ")));
  EXPECT_EQ(mayGrow(), std::pair(false, false)) << "40 coins are left";
  for (const char* step : {"_resourcesView/more", "_item/buy", "_okButton", "_backButton"}) Tap(step);
  EXPECT_EQ(mayGrow(), std::pair(true, true));
  for (const char* step : {"_backButton", "_backButton", "_rightBlockGroup/_battleButton", "_weaponSlotsViews1"})
    Tap(step);
  std::string upgrades;
  for (const Ref<WeaponSlot>& slot : Scenes::FindAll<WeaponSlot>())
    upgrades += slot->Object().FindChild("more/upgradesCount")->Find<Text>()->text + " ";
  EXPECT_EQ(upgrades, "1 0 ") << "of each gun";
  Tap("30");
  const auto step = [](int node) -> SceneObject& { return Scenes::Find<UpgradeTreeBuilder>()->Find(node)->Object(); };
  engine::Tap(step(31));
  scene.Run(1);
  Tap("_upgradeButton");
  EXPECT_TRUE(engine::CanTap(step(32))) << "what may be next has come into sight";
  Tap("_additionalEquipButton");
  EXPECT_EQ(Equipment().MainWeapons()[0].ServerData.Id(), 3);
  EXPECT_FALSE(Scenes::Find<SimpleDialog>()) << "nothing has gone wrong";
  EXPECT_FALSE(Scenes::Find<WeaponArsenalScreen>()) << "and one is back at one's gear";
  for (const char* way : {"_weaponSlotsViews2", "10", "12", "slots2/30"}) Tap(way);
  EXPECT_EQ(TapOn("_upgradeButton"), "_upgradeButton is not interactable") << "one carries it already";
  EXPECT_EQ(Scenes::FindNamed("_upgradeButton")->FindChild("row/_text")->Find<Text>()->text, "EQUIPPED");
}

TEST_F(Arsenal, ShowsTheWeaponWhoseTreeIsOpen) {
  const auto shown = [] {
    return FindController<WeaponView>()->Object().FindChild("Weapon/Slot")->Children().front()->name;
  };
  OpenWeapon("10");
  Tap("slots1/11");
  Tap("_upgradeButton");
  Tap("slots2/30");
  Tap("_upgradeButton");
  EXPECT_EQ(shown(), "S2_Machinegun_SHP");
  Tap("_backButton");
  EXPECT_TRUE(ButtonsToPress().contains("more") && ButtonsToPress().contains("_backButton"))
      << "the bar is whole again";
  ASSERT_TRUE(Scenes::Find<WeaponUpgradeScreen>());
  EXPECT_TRUE(ButtonsToPress().contains("_upgradeButton")) << "one can take the new one in hand";
  Tap("_paintToggle");
  EXPECT_EQ(Scenes::FindAll<PainterItem>().size(), 2u) << "each paint once";
  for (const char* step : {"_resourcesView/more", "weaponsTab", "_item/buy", "_okButton", "_backButton"}) Tap(step);
  EXPECT_EQ(Scenes::FindAll<PainterItem>().size(), 3u) << "and the one that was just bought";
  EXPECT_EQ(shown(), "S1_Rifle_SHP");
  EXPECT_FALSE(Scenes::FindNamed("SunRays")) << "it isn't new";

  WeaponView& view = *FindController<WeaponView>();
  view.ShowWeapon(*WeaponConfigs().Find("S6_Launcher"), {});
  scene.Run(1);
  EXPECT_THAT(Scenes::FindNamed("EffectiveDistance")->FindChild("_diffLabel")->Find<Text>()->text,
              testing::HasSubstr(">–<"))
      << "shells that fly have no range";
  for (const int gun : {2, 3}) view.PutOnStage(*WeaponConfigs().Find(gun), /*isNew=*/false), scene.Frames();
  scene.Run(2);
  EXPECT_EQ(shown(), "S2_Machinegun_SHP") << "of two that are asked for at once the second stays";
}

TEST_F(Arsenal, TheNextBattleIsFoughtWithWhatWasPromised) {
  OpenWeapon("10");
  Tap("slots1/11");
  const int promised = Number("DPS/_diffLabel", "▲") + Number("DPS/_diffLabel", ">");
  Tap("_upgradeButton");
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/false);
  const auto gun = []() -> Ref<IWeaponController> {
    const auto battle = FindController<IBattleSceneController>();
    const auto me = battle ? battle->MyPlayer() : nullptr;
    const auto arms = me ? me->Controller->Object().Find<IPlayerWeaponController>() : nullptr;
    return arms ? arms->CurrentWeapon() : nullptr;
  };
  ASSERT_TRUE(scene.RunUntil([&] { return bool(gun()); }, 60));
  EXPECT_EQ(DamagePerSecond(gun()->EquippedWeaponData().ServerContainer), promised);
}

TEST_F(Arsenal, ShowsTheWayAhead) {
  Tap("_rightBlockGroup/_battleButton"), Tap("_weaponSlotsViews2");
  EXPECT_TRUE(Scenes::FindNamed("20")->Find<Toggle>()->IsOn()) << "the gun in that hand";
  EXPECT_TRUE(Scenes::FindNamed("20")->FindChild("isEquippedImage")->Find<Image>()->overrideSprite) << "is marked";
  EXPECT_EQ(Scenes::FindAll<UISpline>().size(), Scenes::FindAll<UpgradeElement>().size() - 2)
      << "to each gun from the one before; two are there from the start";
  const auto levels = Scenes::FindAll<LevelView>();
  const auto columns = [](int number) { return Scenes::FindNamed(Format("Bg_{0}", number))->Find<Image>()->color; };
  EXPECT_EQ(columns(1), columns(3));
  EXPECT_NE(columns(3), columns(4)) << "the next division";
  const auto icons = Resources::Load<LevelIconsContainer>("Data/LevelIconsContainer");
  std::string ways;
  for (std::size_t i = 0; i < 3; ++i) {
    const SceneObject& level = levels[i]->Object();
    EXPECT_EQ(level.FindChild("flag/_levelImage")->Find<Image>()->overrideSprite, icons->GetLevelSprite(int(i) + 1));
    ways += Format("{0:F2}", level.FindChild("bar/_progress")->Find<Image>()->FillAmount());
    ways += level.Find<Toggle>()->IsInteractable() ? " to come, " : " reached, ";
  }
  EXPECT_EQ(ways, "1.00 reached, 1.00 reached, 0.00 to come, ");
  engine::Tap(levels[2]->Object());
  scene.Run(0.5);
  std::string brings;
  for (const Ref<Text>& text : levels[2]->Object().FindChild("popup")->FindAllInChildren<Text>())
    brings += text->text + " ";
  EXPECT_EQ(brings, "1060 +30 240 +20 ");
  Ref<LevelView> inFront;  // the level that is drawn over the cards; null: a card is drawn last
  for (const Drawn& drawn : DrawingBuilder::Current().AllDrawn()) {
    const SceneObject& object = drawn.graphic->Object();
    const Ref<LevelView> level = object.FindInParents<LevelView>();
    if (level || object.FindInParents<UpgradeElement>()) inFront = level;
  }
  EXPECT_EQ(inFront, levels[2]) << "no card lies over what it tells";
  for (const Ref<LevelView>& level : levels) {
    const Ref<Toggle> toggle = level->Object().Find<Toggle>();
    if (!toggle->IsInteractable() || !UIUtils::InScreen(*RectOf(level->Object()))) continue;
    toggle->Set(true), scene.Frames(2);
    EXPECT_TRUE(UIUtils::InScreen(*RectOf(*level->Object().FindChild("popup")))) << "one reads all of it";
    toggle->Set(false);
  }
  Tap("20");
  const SceneObject& tree = Scenes::Find<UpgradeTreeBuilder>()->Object();
  std::string steps;
  std::set<const Sprite*> pictures;
  for (const Ref<UpgradeElement>& upgrade : tree.FindAllInChildren<UpgradeElement>()) {
    if (upgrade->Progress().CanOpenNewWeapon()) continue;
    steps += upgrade->Object().FindChild("rowText")->Find<Text>()->text + " ";
    pictures.insert(upgrade->Object().FindChild("upgradeIcon")->Find<Image>()->sprite.Get());
  }
  EXPECT_EQ(steps, "1 2 3 ");
  EXPECT_EQ(pictures.size(), 3u) << "each does something else";
  const auto nearest = [&](const UILine& line, Vec2 end, float side) -> const WeaponProgress& {
    const Vec2 place(line.Object().ToWorld(Vec3(end, 0)));
    return std::ranges::min(tree.FindAllInChildren<UpgradeElement>(), {},
                            [&](const auto& upgrade) {
                              const Vec2 way = Vec2(upgrade->Object().Position()) - place;
                              const bool isBeside = way.x * side > 0 && std::abs(way.y) < 60;
                              return isBeside ? glm::length(way) : Physics::Endless;
                            })
        ->Progress();
  };
  std::string lines;
  for (const Ref<UILine>& line : Scenes::FindAll<UILine>()) {
    if (!line->IsEnabled()) continue;
    UiMesh ribbon;
    line->Build(ribbon);
    const auto [left, right] =
        std::ranges::minmax(ribbon, {}, [](const UiVertex& vertex) { return vertex.position.x; });
    lines += Format("{0}-{1} ", nearest(*line, left.position, -1).Id(), nearest(*line, right.position, 1).Id());
  }
  EXPECT_EQ(lines, "20-21 21-22 21-40 22-23 ") << "from each upgrade to the next";
  TapTwice(40, 0.5);
  EXPECT_FALSE(Scenes::Find<UpgradeTreeBuilder>()->Find(41)) << "who only looks at it stays";
  TapTwice(40);
  EXPECT_TRUE(Scenes::Find<UpgradeTreeBuilder>()->Find(41)) << "two taps on another gun lead to its own upgrades";
}

TEST_F(Arsenal, ATreeOfWeaponsLeavesOutWhatIsBetweenThem) {
  TestScene::Put("Tree.ui", R"(Tree 2000x630 Canvas Row ToggleGroup
+ ArsenalTreeBuilder columnPrefab=template:Gui/Parts/UpgradeColumn columnContainer=. treeElemntPrefab=template:Gui/Parts/UpgradeNode _toggleGroup=.
)");
  const auto tree = SceneObject::Copy(*Resources::Load<SceneObject>("Tree")).Find<ArsenalTreeBuilder>();
  const Ref<WeaponProgressNode> first = Upgrades().Tree().GetTreeFrom(0);
  tree->Build(*first, {}, /*defaultWeaponId=*/1);
  const auto elements = tree->Elements();
  ASSERT_FALSE(elements.empty());
  int behind = 0;
  for (const Ref<UpgradeElement>& element : elements) {
    EXPECT_TRUE(element->Progress().CanOpenNewWeapon());
    for (const WeaponProgressNode* next : element->Node()->ChildWeapons()) {
      const auto shown = tree->Find(next->WeaponProgressData().Id());
      if (!shown) continue;
      EXPECT_GT(shown->Column(), 0);
      ++behind;
    }
  }
  EXPECT_GT(behind, 0);
  tree->UpdateNodes();
}

TEST_F(Arsenal, PaintIsKeptOnceApplied) {
  OpenWeapon("10");
  const auto openPaints = [this] {
    TapTwice(10);
    return Scenes::FindAll<PainterItem>();
  };
  auto paints = openPaints();
  ASSERT_EQ(paints.size(), 2u) << "two taps on the gun lead there";
  const auto isPainted = [] {
    const auto parts = FindController<WeaponView>()->Object().FindChild("Weapon/Slot")->FindAllInChildren<Renderer>();
    return std::ranges::any_of(
        parts, [](const auto& part) { return part->FirstMaterial()->HasKeyword(ShaderKeywords::PAINT); });
  };
  EXPECT_FALSE(isPainted());
  paints[1]->Object().Find<Toggle>()->Set(true);
  scene.Run(0.2);
  EXPECT_TRUE(isPainted()) << "one sees it on the gun";
  Tap("_backButton"), Tap("10");
  paints = openPaints();
  EXPECT_FALSE(isPainted()) << "it was only tried";
  paints[1]->Object().Find<Toggle>()->Set(true);
  scene.Run(0.2);
  EXPECT_EQ(Heard("player_set_wpnskin"), 0);
  const Device& screen = Device::Current();
  Window::Open(Output::Memory, screen.screenWidth, screen.screenHeight);
  Window::SetDrawing(false);  // drawing each frame would take long
  scene.Frames(2);
  const auto picture = [] { return Resources::Load<Texture>("Pictures/Slot0")->Read(); };
  const std::vector<std::uint8_t> before = picture();
  Tap("_paintButton");
  EXPECT_EQ(TapOn("_paintButton"), "_paintButton is not interactable") << "it is done";
  EXPECT_NE(picture(), before) << "the gear shows it, too";
  EXPECT_EQ(Equipment().MainWeapons()[0].SkinId, "Bone");
  EXPECT_TRUE(paints[1]->Object().FindChild("_defaultPaintIcon")->IsActive()) << "it is marked";
  EXPECT_TRUE(Held()->FindInChildren<Renderer>(Which::All)->FirstMaterial()->HasKeyword(ShaderKeywords::PAINT));
  for (const char* step : {"_backButton", "20", "_backButton", "10"}) Tap(step);
  paints = openPaints();
  EXPECT_TRUE(isPainted()) << "whenever it is looked at again";
  paints[0]->Object().Find<Toggle>()->Set(true);
  scene.Run(1);
  EXPECT_FALSE(isPainted());
  EXPECT_EQ(Equipment().MainWeapons()[0].SkinId, "Default") << "one press takes it off for good";
}

TEST_F(Arsenal, AGunInTheShopCanOnlyTryAPaint) {
  OpenWeapon("30", "_weaponSlotsViews2");
  Tap("_paintToggle");
  const auto paints = Scenes::FindAll<PainterItem>();
  ASSERT_EQ(paints.size(), 2u);
  paints[1]->Object().Find<Toggle>()->Set(true);
  scene.Run(0.2);
  EXPECT_EQ(TapOn("_paintButton"), "_paintButton is not interactable") << "it would be bought without it";
}

TEST_F(Arsenal, TheGunMakesRoomForPaintsUntilTheyAreFolded) {
  OpenWeapon("10");
  Tap("_paintToggle");
  const auto aside = [this] {
    scene.Run(1);
    const SceneObject& stage = *FindController<WeaponView>()->Object().FindChild("Weapon");
    const Vec3 gun = stage.FindChild("Slot")->FindInChildren<Renderer>()->WorldBounds().Middle();
    return 0.5f - stage.FindChild("CameraPivot/Camera")->Find<Camera>()->ToViewport(gun).x;
  };
  const float beside = aside();
  EXPECT_GT(beside, 0.1f);
  for (const bool isFolded : {true, false}) {
    Tap("_openHideButton");
    EXPECT_NEAR(aside(), isFolded ? 0 : beside, beside / 4) << isFolded;
  }
  const Ref<SceneObject> eye = FindController<WeaponView>()->Object().FindChild("Weapon/CameraPivot/Camera");
  const auto drag = [this](Vec2 way) {
    Vec2 finger(500, 540);
    Input::Current().Land(1, finger);
    for (int i = 0; i < 20; ++i) Input::Current().Move(1, finger += way / 20.0f), scene.Frames();
    Input::Current().Lift(1);
    scene.Run(1);
  };
  const Vec3 before = eye->Position();
  drag({400, 0});
  scene.Run(5);
  const Vec3 turned = eye->Position();
  EXPECT_GT(glm::distance(turned, before), 0.1f) << "one goes on looking at the side that one paints";
  drag({0, 200});
  EXPECT_NEAR(eye->Position().y, turned.y, 0.01f) << "but not from above";
}

TEST_F(Arsenal, TheGearIsAsItWasAfterEachOfItsScreens) {
  Tap("_rightBlockGroup/_battleButton");
  scene.Run(1);
  const std::set<std::string> buttons = ButtonsToPress();
  const auto figure = [] { return Camera::Main()->ToViewport(Scenes::FindNamed("Body")->Position()); };
  const Vec3 place = figure();
  const auto isSeen = [] {  // the player's figure, with its gun
    const auto body = FindController<InventoryPlayerView>()->SkinController().CurrentThirdPersonRenderers();
    return Held()->IsActive() && std::ranges::any_of(body, [](const auto& part) { return bool(part); });
  };
  EXPECT_EQ(TapOn("_cardsButton"), "");
  scene.Frames(6);
  EXPECT_NE(TapOn("look"), "") << "nothing else opens while the card is on its way";
  scene.Run(2);
  Tap("_backButton"), scene.Run(1);
  for (const char* way : {"_weaponSlotsViews1", "look", "_cardsButton"}) {
    Tap(way), scene.Run(1);
    Tap("_backButton"), scene.Run(1);
    EXPECT_EQ(ButtonsToPress(), buttons) << "after " << way;
    EXPECT_LT(glm::distance(figure(), place), 0.01f) << "after " << way;
    EXPECT_TRUE(isSeen()) << "after " << way;
  }
  const auto first = [] { return Scenes::FindAll<WeaponSlot>().front()->Object().FindChild("weaponNameImage"); };
  for (int i = 0; i < 2; ++i) {
    const Ref<Sprite> name = first()->Find<Image>()->sprite;
    const std::string held = Held()->name;
    Tap("_switchHandsButton"), scene.Run(1);
    EXPECT_NE(first()->Find<Image>()->sprite, name) << "the other gun";
    EXPECT_NE(Held()->name, held) << "one sees it in one's hands";
  }
  EXPECT_EQ(ButtonsToPress(), buttons);
  server->isDeaf = true;
  Tap("_switchHandsButton");
  server->rules->Announce("error", R"({"tp": "err_upg_wpn_none"})");
  scene.Run(1);
  EXPECT_EQ(ButtonsToPress(), buttons) << "whoever was refused may try again";
  server->isDeaf = false;
  const auto guns = [] { return Scenes::FindAll<ShopWepaonController>(Which::All).size(); };
  const std::size_t before = guns();
  for (int profiles = 0; profiles < 2; ++profiles) Broadcaster::Raise(PlayerUpdatedByServer{});
  scene.Run(2);
  EXPECT_EQ(guns(), before) << "one doesn't hold two at once";
  const SceneObject& workshop = FindController<WeaponInstantiationManager>()->Object();
  EXPECT_FALSE(workshop.FindInChildren<Renderer>()) << "a gun lies about where they are made";
  for (const char* step : {"_weaponSlotsViews1", "10", "slots1/11", "_upgradeButton", "_backButton", "_backButton"})
    Tap(step);
  scene.Run(1);
  EXPECT_TRUE(isSeen()) << "whatever one has bought meanwhile";
}

TEST_F(Arsenal, LeavesNothingBehind) {
  Tap("_rightBlockGroup/_battleButton");
  std::vector<std::size_t> counts;
  for (int i = 0; i < 10; ++i) {
    Tap("_weaponSlotsViews1");
    Tap("10");
    Tap("_backButton");
    Tap("_backButton");
    counts.push_back(Scenes::FindAll<Component>(Which::All).size());
  }
  EXPECT_EQ(counts.back(), counts[1]);
}

}  // namespace
}  // namespace game
