#include "engine/render/Renderer.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/lobby/preview/ShopWepaonController.h"
#include "game/meta/server/Pushed.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/screens/TestLobby.h"
#include "game/screens/market/MarketItemView.h"

namespace game {
namespace {

struct BattlePass : LobbyTest {
  static std::vector<SceneObject*> Columns() {
    std::vector<SceneObject*> columns = Scenes::FindNamed("strip")->FindChild("children")->Children();
    std::erase_if(columns, [](const SceneObject* column) { return !column->IsActive(); });
    return columns;
  }
  // The texts that one sees in this child of each column.
  static std::string Texts(const char* child) {
    std::string texts;
    for (const SceneObject* column : Columns()) {
      for (const auto& text : column->FindChild(child)->FindAllInChildren<Text>()) {
        const Ref<engine::CanvasGroup> group = text->Object().FindInParents<engine::CanvasGroup>();
        if (group->Alpha() > 0) texts += text->text + " ";
      }
      texts += "| ";
    }
    return texts;
  }
  static std::string Page() { return Scenes::FindNamed("numbers")->Find<Text>()->text; }
};

TEST_F(BattlePass, ShowsWhatEachStepGives) {
  ServerHandlers::OnEvent("battle_pass", R"({"steps": [
    {"step": 0, "reward": {"items": [{"type_id": 0, "value": "s:500,h:0,e:20"}]}, "collected": true,
                "premReward": {"items": [{"type_id": 2, "value": "24"}]}},
    {"step": 1, "reward": {"items": [{"type_id": 5, "value": "1:300"}]},
                "premReward": {"items": [{"type_id": 0, "value": "odd"}]}},
    {"step": 2}]})");
  Tap("aside/pass");
  EXPECT_EQ(Texts("knot"), "1 | 2 | 3 | ");
  EXPECT_EQ(Texts("_metalReward"), "500 20 | 300 | | ");
  EXPECT_EQ(Texts("_premReward"), "24 | | | ");
  EXPECT_EQ(Page(), "1/1");
  int collected = 0;
  for (const SceneObject* column : Columns()) {
    for (const char* reward : {"_metalReward/_collected", "_premReward/_collected"})
      collected += column->FindChild(reward)->IsActive();
  }
  EXPECT_EQ(collected, 1);
  Tap("_backButton");
  EXPECT_FALSE(Scenes::FindNamed("nothing"));
  ServerHandlers::OnEvent("battle_pass", R"({"steps": []})");
  Tap("aside/pass");
  EXPECT_TRUE(Scenes::FindNamed("nothing")) << "between two seasons";
}

TEST_F(BattlePass, IsAsItWasAfterTheMarketButForWhatWasBought) {
  const auto push = [](std::string_view hasPass) {
    ServerHandlers::OnEvent("battle_pass", Format(R"({"steps": [{"reward": {"items": [{"type_id": 1, "value": "2:2"}]},
                                             "premReward": {"items": [{"type_id": 3, "value": "1:2"}]},
                                             "collected": true, "premCollected": {0}}]})",
                                                  hasPass));
  };
  const auto body = [] { return FindController<InventoryPlayerView>()->SkinController().Configuration().BodyId; };
  push("false");
  Tap("aside/pass");
  EXPECT_EQ(body(), "BodyM2");
  const SceneObject& gun =
      FindController<InventoryPlayerView>()->Object().FindInChildren<ShopWepaonController>(Which::All)->Object();
  EXPECT_TRUE(gun.FindInChildren<Renderer>(Which::All)->FirstMaterial()->HasKeyword(ShaderKeywords::PAINT));
  Tap("_resourcesView/more"), Tap("skinsTab");
  push("true");
  EXPECT_EQ(body(), "BodyM3") << "the one that the market offers";
  Tap("_backButton");
  EXPECT_EQ(body(), "BodyM2");
  EXPECT_TRUE(Scenes::FindNamed("Mirror")->IsActive()) << "one sees it";
  EXPECT_TRUE(Columns().front()->FindChild("_premReward/_collected")->IsActive());
  Tap("_backButton");
  EXPECT_EQ(body(), "BodyM1");
}

TEST_F(BattlePass, TellsHowFarOneIsAndLeadsToItsOffer) {
  Tap("aside/pass");
  EXPECT_EQ(Scenes::FindNamed("nextStep")->Find<Text>()->text, "Step 1: score 0 of 200");
  ServerHandlers::OnEvent("battle_pass", R"({"steps": [{"step": 0, "score": 200, "scoreNeed": 200},
                                                       {"step": 1, "score": 200, "scoreNeed": 400}]})");
  scene.Frames(2);
  EXPECT_EQ(Scenes::FindNamed("nextStep")->Find<Text>()->text, "Step 2: score 200 of 400");
  Tap("premium/offer");
  EXPECT_EQ(Seen(), "BattlePassScreen MarketScreen ");
  engine::Tap(*Scenes::FindAll<MarketItemView>().back()->Object().FindChild("buy"));
  scene.Run(1);
  Tap("_okButton");
  Tap("_backButton");
  EXPECT_EQ(TapOn("premium/offer"), "premium/offer is not active") << "once one has it";
  Tap("_backButton"), Tap("aside/pass");
  EXPECT_EQ(TapOn("premium/offer"), "premium/offer is not active") << "nor when one comes again";
}

TEST_F(BattlePass, BeginsWhereOneIs) {
  const auto open = [this](int done) {
    std::string steps;
    for (int step = 0; step < 10; ++step) {
      const int score = step < done ? 200 : 0;
      steps += Format(R"({0}{"step": {1}, "score": {2}, "scoreNeed": 200})", step ? "," : "", step, score);
    }
    ServerHandlers::OnEvent("battle_pass", R"({"steps": [)" + steps + "]}");
    Tap("aside/pass");
  };
  open(5);
  EXPECT_EQ(Page(), "2/3");
  EXPECT_TRUE(Scenes::FindNamed("hint"));
  Tap("_backButton");
  open(10);
  EXPECT_EQ(Page(), "3/3");
  EXPECT_EQ(Scenes::FindNamed("nextStep")->Find<Text>()->text, "") << "all is done";
  EXPECT_FALSE(Scenes::FindNamed("hint")) << "nor is one told how to get further";
}

TEST_F(BattlePass, TellsThePage) {
  Tap("aside/pass");
  EXPECT_EQ(Page(), "1/3");
  Scenes::FindNamed("strip")->Find<ScrollView>()->SetPosition({1, 0});
  scene.Run(0.5);
  EXPECT_EQ(Page(), "3/3");
  Tap("_backButton");
  EXPECT_EQ(Seen(), "");
  EXPECT_EQ(scene.Log(), "");
}

}  // namespace
}  // namespace game
