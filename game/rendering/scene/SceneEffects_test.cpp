// What scenes add to the picture, tested by the picture itself.
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/samples/Shapes.h"
#include "engine/testing/StoredPicture.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/rendering/GraphicsManager.h"
#include "game/rendering/ISubResolutionRendering.h"
#include "game/rendering/TestHall.h"
#include "game/rendering/scene/UniqueShadows.h"

namespace game {
namespace {

struct SceneEffects : TestHall {
  SceneEffects() {
    scene.Log();
    Window::Resize(160, 90);
    scene.Run(0.5);
    Clock::SetScale(0);  // everybody stands still
  }
  std::string Picture() {
    scene.Frames(3);
    return Window::Picture();
  }
};

TEST_F(SceneEffects, TheCamerasPictureIsChangedOnItsWayToTheScreen) {
  auto& screen = *camera->Object().Add("SubResolutionRendering")->Object().Find<ISubResolutionRendering>();
  const std::string plain = Picture();
  screen.SetSaturation(0);
  EXPECT_NE(Picture(), plain);
  screen.SetSaturation(1);
  EXPECT_EQ(Picture(), plain);

  screen.SetVignettingColor({1, 0, 0, 1});
  screen.SetVignetting(2);
  scene.Frames(3);
  const std::vector<std::uint8_t> red = Screen();
  EXPECT_GT(red[0], 2 * red[1]) << "in its corners";
  screen.SetVignetting(0);
  EXPECT_EQ(Picture(), plain);

  screen.SetFishEyeSize(0.5f);
  EXPECT_NE(Picture(), plain);
  scene.Log();
  screen.SetFishEyeSize(1.2f);
  EXPECT_EQ(scene.Errors(), "Error: Fish eye not correct\n");
  EXPECT_EQ(Picture(), plain);

  const Ref<Texture> blurred = screen.CaptureDOFBackground();
  EXPECT_EQ(blurred->Settings().width, 720);
  const std::vector<std::uint8_t> pixels = blurred->Read();
  EXPECT_GT(std::ranges::max(pixels), std::ranges::min(pixels)) << "it holds what the camera sees";
  EXPECT_EQ(scene.Errors(), "");
  EXPECT_EQ(Picture(), plain);
}

// Effects that pictures of ordinary scenes don't have.
TEST_F(SceneEffects, LookAsStored) {
  Window::Resize(320, 180);
  UsePreset("high");
  PictureSheet sheet(5);
  const auto add = [&](const char* name) {
    scene.Frames(3);
    sheet.Add(name);
  };
  CinderPipelineAsset& pipeline = *CinderPipelineAsset::Current();
  pipeline.DOF = true;
  add("blurred");
  pipeline.DOF = false;
  data->subResolution = pipeline.quality().subResolution = pipeline.quality().sharpening = true;
  pipeline.quality().renderScale = 0.5f;
  add("of few pixels");
  auto& screen = *camera->Object().Add("SubResolutionRendering")->Object().Find<ISubResolutionRendering>();
  screen.ChangeStateSubResolution(true);
  add("of few pixels, sharpened");
  screen.SetBloom(10, 0, 100, 0);
  add("dazzling");
  screen.SetBloomDefault();
  screen.SetFishEyeSize(0.5f);
  screen.SetVignetting(2);
  screen.SetVignettingColor({1, 0, 0, 1});
  add("bent, with red edges");
  ExpectStoredSheet("game/rendering/pictures/effects.png", sheet, 6, 5);
}

TEST_F(SceneEffects, EdgesCanBeSwitchedOff) {
  GraphicsManager& graphics = scene.Add<GraphicsManager>();
  const std::string plain = Picture();
  graphics.SetOutlineEnabled(false);
  EXPECT_NE(Picture(), plain);
  graphics.SetOutlineEnabled(true);
  EXPECT_EQ(Picture(), plain);
}

TEST_F(SceneEffects, WhoFadesIsSeenFromOutside) {
  GraphicsManager& graphics = scene.Add<GraphicsManager>();
  graphics.SetOutlineEnabled(false);
  const SceneObject& person = people[0]->Object();
  Look(person.Position() + Vec3(1.5f, 1.6f, -1), person.Position() + Vec3(0, 1.5f, 0));
  Picture();
  const std::vector<std::uint8_t> solid = Screen();
  for (const Ref<Renderer>& renderer : person.FindAllInChildren<Renderer>()) {
    for (const Ref<Material>& material : renderer->Materials()) GraphicsManager::SetTransparent(*material, true);
  }
  Picture();
  EXPECT_LT(MeanDifference(Screen(), solid), 0.2) << "as long as one doesn't see through";
}

TEST_F(SceneEffects, AGroupThrowsShadowsOnItself) {
  UsePreset("medium");
  const std::string simple = Picture();
  UsePreset("high");
  const std::string plain = Picture();
  SceneObject& person = people[0]->Object();
  person.Add<UniqueShadows>();
  for (const Ref<Renderer>& renderer : person.FindAllInChildren<Renderer>())
    renderer->Object().Add<UniqueShadowsComponent>();
  EXPECT_NE(Picture(), plain);
  UsePreset("medium");
  EXPECT_EQ(Picture(), simple) << "the last shadow would stay where it was";
  UsePreset("high");
  EXPECT_NE(Picture(), plain);
  for (const auto& component : person.FindAllInChildren<UniqueShadowsComponent>()) component->Enable(false);
  EXPECT_EQ(Picture(), plain);
  EXPECT_EQ(scene.Errors(), "");
}

TEST_F(SceneEffects, ParticlesFadeAllTogether) {
  auto& sparks = SceneObject::Create("Sparks").Add<ParticleSystem>();
  sparks.Object().SetPosition({6, 2, 1});
  sparks.SetMaterials({Resources::Load<Material>("Materials/Particle")});
  const std::string plain = Picture();
  sparks.size = Vec2(1);
  sparks.Emit(20);
  EXPECT_NE(Picture(), plain);
  sparks.custom.x = 0;
  EXPECT_EQ(Picture(), plain);
}

TEST_F(SceneEffects, AMirrorShowsWhatIsBeforeIt) {
  samples::Shape sheet;
  sheet.Box({.size = {4, 0.01f, 4}});
  auto& mirror = SceneObject::Create("Mirror").Add<MeshRenderer>();
  mirror.mesh = sheet.Finish();
  mirror.SetMaterials({Resources::Load<Material>("Materials/Water")});
  mirror.Object().SetPosition({6.9f, 0.05f, 1});
  const std::string plain = Picture();
  mirror.Object().Add("PlanarReflections");
  Rendering::SetQualityLevel(2);
  EXPECT_NE(Picture(), plain);
  auto& screen = *camera->Object().Add("SubResolutionRendering")->Object().Find<ISubResolutionRendering>();
  screen.SetSaturation(0.5f);
  const std::string mirrored = Picture();
  Rendering::SetQualityLevel(1);
  EXPECT_NE(Picture(), mirrored) << "who is hurt sees mirrors, too";
  screen.SetSaturation(1);
  EXPECT_EQ(Picture(), plain) << "too dear for weaker machines";
  EXPECT_EQ(scene.Errors(), "");
}

}  // namespace
}  // namespace game
