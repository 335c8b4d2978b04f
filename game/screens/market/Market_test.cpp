#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Pipeline.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/dialogs/ScreenMessage.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/gui/widgets/Icons.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/meta/server/Pushed.h"
#include "game/screens/TestLobby.h"
#include "game/screens/market/MarketItemView.h"
#include "game/screens/market/MarketScreen.h"

namespace game {
namespace {

struct Market : LobbyTest {
  Market() { Tap("_resourcesView/more"); }

  int Hard() { return Profile().Resources().Hard; }
  // Titles on the open page.
  static std::string Offers() {
    std::string titles;
    for (const auto& item : Scenes::FindAll<MarketItemView>()) titles += item->Model().Bucket.name + ", ";
    return titles;
  }
  std::string Dialog() {
    const Ref<SimpleDialog> dialog = Gui().TryGet<SimpleDialog>();
    if (!dialog) return "";
    std::string said;
    for (const auto& text : dialog->Object().FindAllInChildren<Text>()) said += text->text + " | ";
    return said;
  }
  void Restore(const std::string& offers) {
    ServerHandlers::OnEvent("prem_store", offers);
    scene.Frames(2);
  }
};

TEST_F(Market, HasItsPicturesWithoutALobby) {
  IconLoader::Dispose();
  EXPECT_TRUE(IconLoader::GetIcon("chest"));
}

TEST_F(Market, OpensOnSuppliesAndTurnsItsPages) {
  EXPECT_EQ(Offers(), "Coins, Stack of coins, Premium day, ");
  Tap("skinsTab");
  EXPECT_EQ(Offers(), "Guard, Mask, ");
  Tap("weaponsTab");
  EXPECT_EQ(Offers(), "Ember, ");
  Tap("offersTab");
  EXPECT_EQ(Offers(), "Starter box, Battle pass, ");
  EXPECT_TRUE(Scenes::FindNamed("timer")->FindInChildren<Text>()->text.starts_with("Hurry! 71:")) << "for three days";
  Tap("_resourcesView/more");
  EXPECT_EQ(Offers(), "Coins, Stack of coins, Premium day, ");
  EXPECT_EQ(Seen(), "MarketScreen ");
}

TEST_F(Market, RemembersItsPlaceOnEachPage) {
  std::string items;
  for (int i = 0; i < 60; ++i)
    items += Format(R"({0}{"cdh_key": "key{1}", "cat": 2, "price": {"h": 10}, "bucket": {"name": "n{1}"},
        "style": "{\"e\": [{\"p\": 1, \"t\": 1, \"s\": 40, \"v\": \"10\"}]}"})",
                    i ? ", " : "", i);
  Restore(R"({"items": [)" + items + "]}");
  const auto isAtItsTop = [] { return Offers().find("n0,") != std::string::npos; };
  EXPECT_TRUE(isAtItsTop());
  Input::Current().MoveMouse(MiddleOf(Scenes::Find<MarketItemView>()->Object()));
  for (int notch = 0; notch < 10; ++notch, scene.Run(0.2)) Input::Current().Scroll({0, -3});
  Tap("skinsTab");
  Tap("resourcesTab");
  EXPECT_FALSE(isAtItsTop());
}

TEST_F(Market, TheCharacterTriesOnWhatOneLooksAt) {
  const auto& tried = FindController<InventoryPlayerView>()->SkinController().Configuration();
  Tap("skinsTab");
  EXPECT_EQ(tried.BodyId + tried.HelmetId, "BodyM3HelmetM1");
  engine::Tap(*Scenes::FindAll<MarketItemView>().back()->Object().FindChild("card"));
  scene.Run(1);
  EXPECT_EQ(tried.BodyId + tried.HelmetId, "BodyM1HelmetM3");
  EXPECT_TRUE(Scenes::FindAll<MarketItemView>().back()->Object().FindChild("worn")->IsActive()) << "it is marked";
  Tap("_backButton");
  EXPECT_EQ(tried, Profile().SkinConfiguration());
  EXPECT_EQ(Heard(), "");
}

TEST_F(Market, TheCharacterTurnsAndComesNearUnderOnesHands) {
  const SceneObject& stage = FindController<InventoryPlayerView>()->Object();
  const SceneObject& figure = *stage.FindChild("Character");
  const Ref<Camera> camera = stage.FindChild("Mirror")->Find<Camera>();
  const Vec3 home = camera->Object().Position();
  const float width = camera->fieldOfView;
  const Vec2 middle = MiddleOf(*Scenes::FindNamed("mirror"));
  Input& hands = Input::Current();
  const auto drag = [&](Vec2 first, Vec2 second) {  // second: the way of a second finger; 0: there is none
    hands.Land(1, middle);
    if (second != Vec2(0)) hands.Land(2, middle);
    for (int i = 0; i <= 10; ++i, scene.Frames()) {
      hands.Move(1, middle + first * float(i));
      if (second != Vec2(0)) hands.Move(2, middle + second * float(i));
    }
    for (const int finger : {1, 2}) hands.Lift(finger);
    scene.Run(1);
  };
  drag({12, 0}, {0, 0});
  EXPECT_LT(DeltaAngle(0, ToEuler(figure.LocalRotation()).y), -30) << "its front goes with the finger";
  drag({0, 40}, {0, -40});
  EXPECT_LT(camera->fieldOfView, width - 3);
  hands.MoveMouse(middle);
  for (const auto& [notches, limit] : {std::pair(30.0f, 10.0f), std::pair(-30.0f, 30.0f)}) {
    hands.Scroll({0, notches});
    scene.Run(2);
    EXPECT_NEAR(camera->fieldOfView, limit, 0.1f);
  }
  Tap("_backButton");
  EXPECT_EQ(camera->fieldOfView, width);
  EXPECT_EQ(camera->Object().Position(), home);
  EXPECT_NEAR(ToEuler(figure.LocalRotation()).y, 0, 0.01f);
}

TEST_F(Market, APaintIsSeenOnItsGunBeforeAndFoundAfterwards) {
  Rendering::SetQualityLevel(1);  // from this level on messages are animated
  Tap("weaponsTab");
  Tap("_item/card");
  EXPECT_TRUE(Scenes::FindNamed("_look"));
  EXPECT_FALSE(Scenes::FindNamed("loadingView"));
  const Ref<Texture> picture = Scenes::FindNamed("_look")->FindInChildren<TextureImage>()->texture;
  Tap("StoreItemDescriptionDialog/frame/buy");
  Tap("_okButton");
  const auto told = Scenes::Find<ScreenMessage>()->Object().FindAllInChildren<Text>();
  EXPECT_TRUE(std::ranges::any_of(told, [](const auto& text) { return text->text.ends_with("Weapons, Paint."); }));
  EXPECT_FALSE(picture) << "it goes with the dialog";
  EXPECT_TRUE(Offers().empty() && Scenes::FindNamed("nothing")) << "it was the last one";
  scene.Run(5);
  EXPECT_TRUE(Scenes::FindAll<MessageElement>().empty()) << "one has read it";
}

TEST_F(Market, SellsWhatIsConfirmedOnce) {
  Tap("_item/buy");
  EXPECT_EQ(Dialog(), "PURCHASING | Purchase 500 coins? | 10 | OK | ");
  Tap("_closeButton");
  EXPECT_EQ(Heard(), "");

  Tap("_item/card");
  EXPECT_EQ(Scenes::FindNamed("_price")->Find<Text>()->text, "10");
  Tap("StoreItemDescriptionDialog/frame/buy");
  EXPECT_EQ(TapOn("_okButton"), "");
  scene.Frames();
  TapOn("_okButton");
  scene.Run(1);
  EXPECT_EQ(Heard(), R"(["shop_buy",{"key":"soft_small","receipt":null,"platform":"debug","transaction":null}])"
                     "\n");
  EXPECT_EQ(Hard(), 90);
  EXPECT_EQ(Profile().Resources().Soft, 1000);
  EXPECT_EQ(Seen(), "MarketScreen ");
  Tap("skinsTab");
}

TEST_F(Market, TellsWhatIsMissing) {
  Restore(R"({"items": [
    {"cdh_key": "a", "cat": 2, "price": {"h": 130}, "bucket": {"desc": "gold"}},
    {"cdh_key": "soft_small", "cat": 3, "price": {"s": 700}, "bucket": {"desc": "silver"}}]})");
  Tap("_item/buy");
  EXPECT_EQ(Dialog(), " | Need more resources to purchase gold: | 30 | OK | ");
  EXPECT_EQ(Heard(), "");
}

TEST_F(Market, NothingStaysInFrontAfterARefusal) {
  Restore(R"({"items": [{"cdh_key": "gone", "cat": 2, "price": {"h": 1}, "bucket": {"desc": "a ghost"}}]})");
  Tap("_item/buy");
  Tap("_okButton");
  EXPECT_EQ(Dialog(), "PURCHASE ERROR | Unable to purchase a ghost:\nError code: err_store_notfind | OK | ");
  Tap("_okButton");
  Tap("skinsTab");
  EXPECT_EQ(Hard(), 100);
}

TEST_F(Market, ALostConnectionCostsNothing) {
  server->isDeaf = true;
  Tap("_item/buy");
  Tap("_okButton");
  EXPECT_NE(TapOn("skinsTab"), "") << "the market waits";
  EXPECT_TRUE(scene.RunUntil([] { return Gui().TryGet<SimpleDialog>() != nullptr; }, 120));
  scene.Run(1);
  server->isDeaf = false;
  Tap("_okButton");
  EXPECT_TRUE(scene.RunUntil([this] { return Seen().empty() && Scenes::Find<LobbyScreen>(); }, 60)) << Seen();
  scene.Run(2);
  EXPECT_EQ(Hard(), 100);
  Tap("_resourcesView/more");
  EXPECT_EQ(Offers(), "Coins, Stack of coins, Premium day, ");
}

TEST_F(Market, AnOfferOfDaysIsNotOverTomorrow) {
  const auto offerFor = [this](int seconds) {
    const std::int64_t end = static_cast<std::int64_t>(Clock::Utc()) + seconds;
    Restore(R"({"items": [{"cat": 2, "time": )" + std::to_string(end) + "}]}");
  };
  offerFor(49 * 3600 + 125);
  const auto timer = [] { return Scenes::FindNamed("timer")->FindInChildren<Text>()->text; };
  EXPECT_EQ(timer(), "Hurry! 49:2:4");
  scene.Run(2);
  EXPECT_EQ(timer(), "Hurry! 49:2:2");
  offerFor(2);
  scene.Run(4);
  EXPECT_EQ(timer(), "Hurry! 0:0:0") << "no time is less than none";
}

TEST_F(Market, ListsOnlyWhatThePlayerCanUse) {
  Restore(R"({"items": [
    {"cat": 2, "bucket": {"name": "own", "items": [{"type_id": 5, "value": "1:500"}]}},
    {"cat": 2, "bucket": {"name": "not own", "items": [{"type_id": 0, "value": "s:1"}, {"type_id": 3, "value": "7:1"}]}},
    {"cat": 2, "bucket": {"name": "nonsense", "items": [{"type_id": 5, "value": "gun"}]}},
    {"cat": 2, "time": 1, "bucket": {"name": "over"}},
    {"cat": 9, "bucket": {"name": "nowhere"}}]})");
  EXPECT_EQ(Offers(), "own, ");
}

}  // namespace
}  // namespace game
