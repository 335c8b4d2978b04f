/*
 * Draws small scenes through the whole pipeline into a window in memory and checks the pixels that
 * come out. Two tests call only the resolution functions and one only the lighting class, with
 * lights put together by hand. The fixture installs the pipeline asset with a default quality, and
 * tests then change the asset, the quality or a camera's additional data between frames. Pixel
 * positions assume the fixture's window of 160 by 90 unless a test resizes it.
 */
#include "game/rendering/pipeline/CinderPipeline.h"

#include "engine/core/Device.h"
#include "engine/render/gpu/Gpu.h"
#include "engine/samples/Battle.h"
#include "engine/samples/Shapes.h"
#include "engine/testing/StoredPicture.h"
#include "game/rendering/CameraAdditionalData.h"

namespace game {
namespace {

// Members are built in the order of their declaration and before the constructor's body, so the
// scene exists when the asset is loaded, and it is destroyed last. Tests change quality after it
// was handed over and expect the next frame to follow.
struct CinderTest : testing::Test {
  CinderTest() {
    Window::Open(Output::Memory, 160, 90);
    Rendering::SetPipeline(asset);
    asset->SetQuality(quality);
  }

  Camera& AddCamera(const std::string& name, float depth = 0) {
    SceneObject& object = SceneObject::Create(name);
    // Not rotated, the camera looks along +z, so things around the origin are in view.
    object.SetPosition({0, 0, -4});
    auto& camera = object.Add<Camera>();
    camera.depth = depth;
    return camera;
  }

  static MeshRenderer& AddBox(Vec3 at, const char* layer = "Default") {
    samples::Shape shape;
    shape.Box({});
    auto& renderer = SceneObject::Create("Box").Add<MeshRenderer>();
    renderer.mesh = shape.Finish();
    renderer.Object().SetPosition(at);
    renderer.Object().layer = Layers::Index(layer);
    return renderer;
  }

  static Light& AddLight(Light::Type type, Vec3 at = Vec3(0), float range = 10) {
    auto& light = SceneObject::Create("Light").Add<Light>();
    light.type = type;
    light.range = range;
    light.Object().SetPosition(at);
    return light;
  }

  // Draws the next frame, in which nothing is left of the last one.
  std::vector<std::uint8_t> Drawn() {
    CommandBuffer wipe("Wipe");
    // Pixels that a frame fails to cover stay magenta and can't pass for those of the frame
    // before.
    wipe.SetTarget({});
    wipe.ClearTarget(true, true, {1, 0, 1, 1});
    wipe.Execute();
    scene.Frames();
    return Screen();
  }

  static Color ScreenAt(int x, int y) {
    const std::vector<std::uint8_t> pixels = Screen();
    // Four bytes for each pixel in rows of 160, so this holds only while the window is 160 wide.
    const std::uint8_t* p = &pixels[4 * (std::size_t(y) * 160 + x)];
    return {p[0] / 255.f, p[1] / 255.f, p[2] / 255.f, 1};
  }

  TestScene scene{"[]", "build/content"};
  Ref<CinderPipelineAsset> asset = Resources::Load<CinderPipelineAsset>("Pipeline/Cinder");
  CinderPipelineQualitySettings quality;
};

TEST_F(CinderTest, ABattleLooksAsStored) {
  Window::Resize(640, 360);
  asset->SetQuality(Resources::Load<CinderPipelineQualitySettings>("Pipeline/high"));
  asset->lightingVolume = {.size = Vec2(64)};
  samples::Battle battle;
  battle.Eye().Object().Add<CameraAdditionalData>().postProcessing = true;
  scene.Frames();
  ExpectStoredPicture("game/rendering/pictures/battle.png");
  const std::vector<std::uint8_t> first = Screen();
  // With the clock stopped, a second drawing must match exactly. Anything carried over from one
  // frame to the next that shows in the picture would fail here.
  Clock::SetScale(0);
  scene.Frames();
  EXPECT_EQ(Screen(), first) << "to the last bit";
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(CinderTest, FramesAreAsHighAsTheScreenAllows) {
  // The pairs sit on both sides of each limit: 863 / 720 is just under 1.2 and keeps its height,
  // 1151 / 720 is just under 1.6 and gives 720, and 1152 is halved to 576.
  const std::pair<int, float> heights[] = {{720, 720},  {863, 863},  {864, 432},  {1000, 720}, {1080, 720},
                                           {1151, 720}, {1152, 576}, {1440, 720}, {2160, 1080}};
  Device& device = Device::Current();
  for (const auto& [screen, height] : heights) {
    device.screenHeight = screen;
    EXPECT_EQ(CinderPipelineQuality::ChooseHeightResolution(), height) << screen;
  }
  struct Case {
    int width, height;
    float scale;
    Resolution expected;
  };
  // Scales of 0.05 and NAN are both raised to 0.1, hence 160 by 72. The last case is halved from
  // 1440 to 720 and needs no scaling of its own.
  for (const Case& c : {Case{2400, 1080, 1, {1600, 720}}, Case{2400, 1080, 0.05f, {160, 72}},
                        Case{2400, 1080, NAN, {160, 72}}, Case{2960, 1440, 1, {1480, 720}}}) {
    device.screenWidth = c.width;
    device.screenHeight = c.height;
    const CinderPipelineQuality scaled{.renderScale = c.scale};
    EXPECT_EQ(scaled.ChooseResolution(true, nullptr), c.expected);
    EXPECT_EQ(scaled.ChooseResolution(false, nullptr), (Resolution{c.width, c.height}));
    const CinderPipelineQuality high{.subResolution = false};
    EXPECT_EQ(high.ChooseResolution(true, nullptr), (Resolution{c.width, c.height}));
  }
}

TEST_F(CinderTest, SmallScreensAreDrawnPixelForPixel) {
  Device& device = Device::Current();
  device.screenHeight = 480;
  // Multiplying the height by the rounded quotient of width and height can land just below a whole
  // number, and rounding down then loses a pixel. Which widths suffer isn't obvious, so a thousand
  // of them are tried.
  for (device.screenWidth = 800; device.screenWidth < 1800; ++device.screenWidth) {
    const Resolution screen{device.screenWidth, device.screenHeight};
    ASSERT_EQ(CinderPipelineQuality().ChooseResolution(true, nullptr), screen);
  }
}

TEST_F(CinderTest, TilesNameTheFirstFourLampsThatReachThem) {
  Culled culled;
  // The returned reference holds only until the next call, since adding to the vector may move its
  // elements.
  const auto add = [&](Light& light) -> VisibleLight& {
    culled.lights.push_back(
        {.light = light, .type = light.type, .range = light.range, .toWorld = light.Object().ToWorld()});
    return culled.lights.back();
  };
  add(AddLight(Light::Type::Point, {1, 5, 1}, 1)).baked = true;
  add(AddLight(Light::Type::Point, {1, 50, 1}, 1));  // counts at any height, but not in tile 9, which it only touches
  for (int i = 0; i < 4; ++i) add(AddLight(Light::Type::Point, {1, 0, 1}, 1.1f));
  add(AddLight(Light::Type::Directional));

  CinderPipelineLighting lighting;
  const CinderPipelineLightingVolume volume;
  lighting.InitDynamicLighting(volume);
  lighting.SetupLighting(culled, true);
  lighting.SetupDynamicLighting(volume);
  const auto tile = [&](int x, int y) {
    return std::vector<int>(lighting.Tile(x, y).begin(), lighting.Tile(x, y).end());
  };
  // The baked light gets no index, so the high lamp is 0 and the four with range 1.1 are 1 to 4.
  // All five reach tile 8, and the last finds no place. Tile 9 is only touched by lamp 0, which
  // leaves room for lamp 4.
  EXPECT_EQ(tile(8, 8), (std::vector{0, 1, 2, 3}));
  EXPECT_EQ(tile(9, 8), (std::vector{1, 2, 3, 4}));
  EXPECT_EQ(tile(10, 8), (std::vector{255, 255, 255, 255}));
  EXPECT_EQ(lighting.DirectionalLights().size(), 1);
  lighting.SetupLighting({}, true);
  EXPECT_TRUE(lighting.GetDominantLight()) << "the last camera's stays";
}

TEST_F(CinderTest, EachLayerHasItsOwnSun) {
  AddCamera("Eye");
  AddBox({-1, 0, 0}, "Player");
  AddBox({1, 0, 0}, "Enemy");
  // With sky and ground black, only the two directional lights can add colour, which is why the
  // other channel can be expected to be exactly 0.
  SceneObject::Create("Dark").Add<SceneLight>().sky = {0, 0, 0, 1};
  SceneLight::Current()->ground = {0, 0, 0, 1};
  Light &red = AddLight(Light::Type::Directional), &blue = AddLight(Light::Type::Directional);
  red.color = {1, 0, 0, 1};
  red.layers = Layers::GetLayerMasks({"Player"});
  blue.color = {0, 0, 1, 1};
  blue.layers = Layers::GetLayerMasks({"Enemy"});
  scene.Frames();
  // The boxes at x = -1 and x = 1 appear about 20 pixels to either side of the middle column, 80.
  const Color left = ScreenAt(60, 45), right = ScreenAt(100, 45);
  EXPECT_GT(left.r, 0.5f);
  EXPECT_EQ(left.b, 0);
  EXPECT_GT(right.b, 0.5f);
  EXPECT_EQ(right.r, 0);
}

TEST_F(CinderTest, ALampLightsWhatIsNearItNow) {
  AddCamera("Eye");
  AddBox({-1, 0, 0});
  AddBox({1, 0, 0});
  SceneObject::Create("Dark").Add<SceneLight>().sky = {0, 0, 0, 1};
  SceneLight::Current()->ground = {0, 0, 0, 1};
  asset->lightingVolume = {.size = Vec2(64)};
  // The range of 1.5 is less than the 2 units between the boxes' centres, so the lamp can't reach
  // the middle of the box it isn't in front of.
  const Light& lamp = AddLight(Light::Type::Point, Vec3(0), 1.5f);
  // Moving the lamp between frames shows that the list and the tiles are written anew: a grid left
  // from the first round would light the wrong box.
  for (const int side : {-1, 1}) {
    lamp.Object().SetPosition({side, 0, -1});
    scene.Frames();
    EXPECT_GT(ScreenAt(80 + side * 20, 45).r, 0.2f) << side;
    EXPECT_EQ(ScreenAt(80 - side * 20, 45).r, 0) << side;
  }
}

TEST_F(CinderTest, AThingMayHaveALightOfItsOwn) {
  AddCamera("Eye");
  MeshRenderer &lit = AddBox({-1, 0, 0}), &other = AddBox({1, 0, 0});
  SceneObject::Create("Dark").Add<SceneLight>().sky = {0, 0, 0, 1};
  SceneLight::Current()->ground = {0, 0, 0, 1};
  lit.probes = Renderer::Probes::Custom;
  // Red from both sides, so the result doesn't depend on which way a face points. The other box
  // has neither a probe nor a light and must stay black.
  lit.customProbe = LightProbe::Between({1, 0, 0, 1}, {1, 0, 0, 1});
  other.probes = Renderer::Probes::Off;
  scene.Frames();
  EXPECT_GT(ScreenAt(60, 45).r, 0.5f);
  EXPECT_EQ(ScreenAt(100, 45).r, 0);
}

TEST_F(CinderTest, WaterFlows) {
  AddCamera("Eye");
  MeshRenderer& water = AddBox({0, -1, 0});
  water.Object().SetLocalScale({9, 0.1f, 9});
  water.SetMaterials({Resources::Load<Material>("Materials/Water")});
  // Nothing in the scene moves between the two drawings, so a difference can only come from the
  // time that has passed.
  const std::vector<std::uint8_t> before = Drawn();
  scene.Run(0.5);
  EXPECT_NE(Drawn(), before);
}

TEST_F(CinderTest, CamerasAreDrawnByDepthAndWithoutLightFromTheirOwn) {
  std::string order;
  Rendering::CameraBegins() += {[&](RenderContext&, Camera& camera) { order += camera.Object().name + " "; }};
  // Added in an order other than that of their depths, so that drawing them as added would fail.
  AddCamera("Late", 1);
  AddCamera("Early", -1);
  AddCamera("Preview", 2).kind = Camera::Kind::Preview;
  AddBox({0, 0, 0});
  AddLight(Light::Type::Directional).color = {0, 0, 0, 1};
  scene.Frames();
  EXPECT_EQ(order, "Early Late Preview ");
  // The preview camera comes last, so this pixel is from its picture, and it must be bright
  // although the scene's only light is black.
  EXPECT_GT(ScreenAt(80, 45).r, 0.5f);
}

TEST_F(CinderTest, PostProcessingKeepsTheLightAsItIs) {
  CameraAdditionalData& data = AddCamera("Eye").Object().Add<CameraAdditionalData>();
  AddBox({0, 0, 0}).Object().SetRotation(FromEuler({30, 40, 0}));
  AddLight(Light::Type::Directional, {}).shadows = true;
  // Bloom adds a glow of its own, which would hide whether the rest of the post-processing keeps
  // the brightness.
  quality.bloom = false;
  const std::vector<std::uint8_t> plain = Drawn();
  data.postProcessing = true;
  EXPECT_LT(MeanDifference(Drawn(), plain), 1);
  data.subResolution = true;
  quality.renderScale = 0.5f;
  EXPECT_LT(MeanDifference(Drawn(), plain), 5) << "fewer pixels of the same";
  data.subResolution = false;
  // The quality's switch outranks the camera's flag, which is still on: the picture must equal the
  // plain one exactly.
  quality.postProcessing = false;
  EXPECT_EQ(Drawn(), plain);
  asset->lowPower = true;
  EXPECT_LT(MeanDifference(Drawn(), plain), 5);
  asset->lowPower = false;
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(CinderTest, WhatStandsFarAwayTakesNoShadows) {
  AddCamera("Eye");
  const MeshRenderer& other = AddBox(Vec3(0));
  AddBox({0, -1, 0}).Object().SetLocalScale({9, 0.1f, 9});
  AddBox({0, 1, 0});
  Light& sun = AddLight(Light::Type::Directional);
  // Turned to shine straight down, so the upper box throws its shadow on the floor right below it.
  sun.Object().SetRotation(FromEuler({90, 0, 0}));
  sun.shadows = true;
  for (const float away : {8, 30, 90}) {
    other.Object().SetPosition({0, 0, away});
    scene.Frames();
    // The first pixel lies on the floor under the upper box, the second on the floor beside it.
    // Moving the third box far away must not cost the near shadow its contrast.
    EXPECT_LT(ScreenAt(80, 25).r, ScreenAt(120, 25).r - 0.1f) << away;
  }
}

TEST_F(CinderTest, AnotherSizeOrQualityTakesNoMoreVideoMemory) {
  Camera& camera = AddCamera("Eye");
  CameraAdditionalData& data = camera.Object().Add<CameraAdditionalData>();
  data.postProcessing = data.subResolution = true;
  const auto held = [&](int height, float scale) {
    Window::Resize(160, height);
    quality.renderScale = scale;
    camera.Enable(true);
    scene.Frames();
    // Without a camera nothing asks for temporary textures any more, and running on for a while
    // gives unused ones time to be freed. What is counted next is what remains.
    camera.Enable(false);
    scene.Run(2);
    int count = 0;
    // Both calls return 1 for a live object and 0 otherwise, so this counts the textures and
    // renderbuffers among the first 999 names.
    for (GLuint name = 1; name < 1000; ++name) count += glIsTexture(name) + glIsRenderbuffer(name);
    return count;
  };
  const int before = held(90, 1);
  EXPECT_EQ(held(120, 1), before);
  EXPECT_EQ(held(120, 0.5f), before);
}

TEST_F(CinderTest, ABlurredPictureIsGivenOnceACameraIsPostProcessed) {
  CameraAdditionalData& data = AddCamera("Eye").Object().Add<CameraAdditionalData>();
  AddBox({0, 0, 0}).Object().SetLocalScale(Vec3(5));
  Texture& picture = Texture::Create({.width = 40, .height = 22});
  asset->EnqueueDOF(picture);
  // A null request must not displace the picture that is already waiting.
  asset->EnqueueDOF(nullptr);
  scene.Frames();
  EXPECT_TRUE(asset->dofReturns);
  data.postProcessing = true;
  scene.Frames();
  EXPECT_FALSE(asset->dofReturns);
  const std::vector<std::uint8_t> pixels = picture.Read();
  // Row 11 of 22 and column 20 of 40. The box is so large that around the middle the blur mixes
  // only its own colours.
  const std::size_t middle = 4 * (11 * 40 + 20);
  EXPECT_NEAR(pixels[middle] / 255.f, ScreenAt(80, 45).r, 0.05f) << "as bright as on the screen";
}

}  // namespace
}  // namespace game
