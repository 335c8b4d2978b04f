// What scenes, players and devices decide about the picture.
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/testing/StoredPicture.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/player/ISceneController.h"
#include "game/rendering/CinderGraphicsController.h"
#include "game/rendering/GraphicsManager.h"
#include "game/rendering/IQualitySettingsManager.h"
#include "game/rendering/scene/ProjectedShadows.h"

namespace game {
namespace {

struct LookTest : testing::Test {
  LookTest() {
    ControllersManager::Init();
    TheGame::SetServices(ServiceInitializers);
    Rendering::SetPipeline(pipeline);
  }
  TestScene scene{"[]", "build/content"};
  Ref<CinderPipelineAsset> pipeline = Resources::Load<CinderPipelineAsset>("Pipeline/Cinder");
};

TEST_F(LookTest, VolumesPullTheScenesValuesOneAfterAnother) {
  TestScene::Put("Scenes/Volumes.scene", R"([
    { "name": "Map", "components": { "CinderGraphicsController": {
      "postProcessEnabled": true, "lightingEnabled": true, "postProcessSettings": "Base", "lightCellSize": 4 } } },
    { "name": "First", "components": { "CinderAdditivePostProcess": {
      "graphicsController": "Map", "weight": 0.5, "settings": "Two" } } },
    { "name": "Second", "components": { "CinderAdditivePostProcess": {
      "graphicsController": "Map", "weight": 0.5, "settings": "Four", "fishEye": false } } } ])");
  TestScene::Put("Base.asset", R"({ "CinderPostProcessSettings": { "bloomIntensity": 1, "fishEye": 0 } })");
  TestScene::Put("Two.asset", R"({ "CinderPostProcessSettings": { "bloomIntensity": 2, "fishEye": 2 } })");
  TestScene::Put("Four.asset", R"({ "CinderPostProcessSettings": { "bloomIntensity": 4, "fishEye": 4 } })");
  Scenes::Load("Volumes");
  scene.Frames(3);
  ASSERT_TRUE(pipeline->postProcessSettings);
  EXPECT_FLOAT_EQ(pipeline->postProcessSettings->bloomIntensity, 2.75f);
  EXPECT_FLOAT_EQ(pipeline->postProcessSettings->fishEye, 1);
  EXPECT_EQ(pipeline->lightingVolume.value().cellSize, 4);
  Scenes::FindNamed("Map")->SetActive(false);
  EXPECT_FALSE(pipeline->postProcessSettings || pipeline->lightingVolume);
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(LookTest, ThePresetFollowsThePlayersSettings) {
  IClientSettings::GraphicsGroup& settings = TheGame::ioc().getClass<IClientSettings>()->Graphics();
  SceneObject::Copy(*Resources::Load<SceneObject>("InitServices/QualitySettingsManager"));
  const auto manager = FindController<IQualitySettingsManager>();
  EXPECT_FALSE(manager->SelectedQuality());
  scene.Frames();
  EXPECT_EQ(manager->SelectedQuality()->qualityName, "low") << "all that a machine without a graphics card deserves";
  EXPECT_EQ(settings.QualityLevel.Value(), "low");
  EXPECT_TRUE(settings.Use60FPS.Value());
  EXPECT_FALSE(pipeline->quality().bloom);
  const Ref<Component> flares =
      SceneObject::Copy(*Resources::Load<SceneObject>("Battle/Managers/Flares")).Find<Component>();
  scene.Frames();
  EXPECT_FALSE(flares->IsEnabled());

  settings.Use60FPS.SetValue(false);
  settings.QualityLevel.SetValue("high");
  EXPECT_EQ(manager->SelectedQuality()->qualityName, "high");
  EXPECT_EQ(Rendering::QualityLevel(), 2);
  EXPECT_TRUE(pipeline->quality().bloom && flares->IsEnabled());
  EXPECT_FALSE(settings.Use60FPS.Value()) << "chosen by the player";

  manager->ActivatePreset("splendid", false);
  EXPECT_EQ(manager->SelectedQuality()->qualityName, "high");
  settings.QualityLevel.SetValue("gone");
  EXPECT_EQ(settings.QualityLevel.Value(), "low") << "stored, but no preset any more";

  TheGame::ioc().RemoveAll();
  TheGame::ioc().getClass<IClientSettings>()->Graphics().QualityLevel.SetValue("high");
  EXPECT_EQ(manager->SelectedQuality()->qualityName, "high") << "after a reconnection";
}

struct FakeScene : BaseGameObject, ISceneController {
  game::SceneType SceneType() const override { return SceneType::BattleScene; }
  Ref<Camera> MainCamera() const override { return eye; }
  Ref<PlayerModel> MyPlayer() const override { return players.front(); }
  std::vector<Ref<PlayerModel>> OtherPlayerModels() const override { return {players.begin() + 1, players.end()}; }
  std::vector<Ref<PlayerModel>> AllPlayerModels() const override { return players; }
  void AddNewPlayer(PlayerModel&) override {}
  void RemovePlayer(PlayerModel&) override {}
  void RespawnPlayer(PlayerModel&) override {}
  std::vector<Ref<PlayerModel>> players;
  Ref<Camera> eye;
};

TEST_F(LookTest, TheFourNearestPeopleHaveSoftShadows) {
  auto& people = scene.Add<FakeScene>();
  ControllersManager::Instance().AddController(people);
  std::vector<std::unique_ptr<PlayerModel>> models;
  for (const float x : {0.f, 5.f, 3.f, 4.f, 1.f, 2.f}) {
    PlayerModel& model = *models.emplace_back(std::make_unique<PlayerModel>());
    model.PlayerTransform = SceneObject::Create("Player");
    model.PlayerTransform->SetPosition({x, 0, 0});
    SceneObject& head = SceneObject::Create("Head", *model.PlayerTransform);
    head.SetPosition({x, 1, 0});
    model.ShadowData.assign(3, {model.PlayerTransform, head, 0.5f, 1});
    people.players.push_back(model);
  }
  const auto shadows = [&] {
    scene.Frames();
    std::string text;
    const auto capsules = Shaders::Globals().Get<std::vector<Vec4>>("_CaplulesData1").value();
    const auto axes = Shaders::Globals().Get<std::vector<Vec4>>("_CaplulesData2").value();
    for (std::size_t i = 0; i < capsules.size(); ++i) {
      text += capsules[i].y < 0 ? "-" : std::to_string(int(capsules[i].x));
      EXPECT_EQ(axes[i], capsules[i].y < 0 ? Vec4(0) : Vec4(0, 1, 0, 1)) << "upright";
    }
    return text;
  };
  auto& manager = scene.Add<GraphicsManager>();
  EXPECT_EQ(shadows(), "------------") << "until a scene wants them";
  scene.Add<CinderGraphicsController>();
  EXPECT_EQ(shadows(), "111222333444");
  EXPECT_FALSE(Shaders::HasKeyword("_CAPSULES")) << "they cost too much below high quality";
  Rendering::SetQualityLevel(2);
  manager.ShadowForAllPlayers = true;
  models[2]->ShadowData.resize(1);
  EXPECT_EQ(shadows(), "0001112223--");
  EXPECT_TRUE(Shaders::HasKeyword("_CAPSULES"));
  models.resize(2);
  EXPECT_EQ(shadows(), "000555------");
}

TEST_F(LookTest, ShaftsOfLightAreSeenNearThemOnHighQuality) {
  auto& battle = scene.Add<FakeScene>();
  ControllersManager::Instance().AddController(battle);
  battle.eye = scene.Add<Camera>();
  const Ref<SceneObject> shaft =
      SceneObject::Copy(*Resources::Load<SceneObject>("Stage/CraneShafts")).Find<ShadowCookieProjector>()->Object();
  SceneObject::Create("GodRays").Add("GodRaysManager");
  const auto isSeen = [&](int quality, float distance) {
    Rendering::SetQualityLevel(quality);
    battle.eye->Object().SetPosition({distance, 0, 0});
    scene.Frames(3);
    return shaft->IsActive();
  };
  EXPECT_TRUE(isSeen(2, 5));
  EXPECT_FALSE(isSeen(2, 40));
  EXPECT_FALSE(isSeen(1, 5));
}

TEST_F(LookTest, TheSunGlaresAtWhoeverSeesIt) {
  Window::Open(Output::Memory, 160, 90);
  auto& battle = scene.Add<FakeScene>();
  ControllersManager::Instance().AddController(battle);
  battle.eye = scene.Add<Camera>();
  const Vec3 sun = -SceneObject::Copy(*Resources::Load<SceneObject>("Stage/Sun")).Forward();
  SceneObject::Copy(*Resources::Load<SceneObject>("Battle/Managers/Flares"));
  battle.eye->Object().SetRotation(LookRotation(sun));
  SceneObject& wall = SceneObject::Create("Wall");
  wall.SetPosition(5.0f * sun);
  wall.Add<BoxCollider>().size = Vec3(2);
  for (const auto& [place, glares] : {std::pair(Vec3(0), false), {Vec3(9, 0, 0), true}, {Vec3(0), false}}) {
    battle.eye->Object().SetPosition(place);
    scene.Run(0.2);
    EXPECT_EQ(Screen()[4 * (45 * 160 + 80)] > 100, glares) << place.x;
  }
}

TEST_F(LookTest, AMaterialBecomesTransparentAndOpaqueAgain) {
  Material& material = Material::Create("character");
  GraphicsManager::SetTransparent(material, true);
  EXPECT_EQ(material.queue, 3000);
  EXPECT_EQ(material.Get<float>("_DstBlend"), 10);
  EXPECT_FALSE(material.HasPass("Always"));
  GraphicsManager::SetTransparent(material, false);
  EXPECT_EQ(material.queue, 2000);
  EXPECT_EQ(material.Get<float>("_ZWrite"), 1);
  EXPECT_TRUE(material.HasPass("Always") && material.renderType.empty());
}

}  // namespace
}  // namespace game
