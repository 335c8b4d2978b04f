#include "engine/testing/PictureTest.h"

namespace engine {

namespace {

std::string story;

struct Witness : Component, VisibilityListener, CameraListener {
  void BecameVisible() override { story += "+" + Object().name + " "; }
  void BecameInvisible() override { story += "-" + Object().name + " "; }
  void BeforeCamera(Camera&) override { story += "before " + Object().name + ", "; }
  void AfterCamera(Camera&) override { story += "after " + Object().name + "\n"; }
};

std::string Told() { return std::exchange(story, ""); }

struct CameraTest : testing::Test {
  TestScene scene;  // has no window, so nothing is drawn
  CameraTest() {
    Told();
    Window::Resize(1280, 720);
  }
};

void ExpectNear(Vec3 a, Vec3 b) { EXPECT_LT(glm::distance(a, b), 0.01f) << a.x << " " << a.y << " " << a.z; }

TEST_F(CameraTest, APlaceOnTheScreenAndBack) {
  auto& camera = scene.Add<Camera>();
  camera.Object().SetPosition({3, 2, 1});
  camera.Object().SetRotation(FromEuler({10, 120, 0}));
  const Vec3 place = camera.Object().ToWorld(Vec3(1, 0.5f, 4));
  for (bool orthographic : {false, true}) {
    camera.orthographic = orthographic;
    const Vec3 onScreen = camera.ToScreen(place);
    EXPECT_NEAR(onScreen.z, 4, 1e-3);
    EXPECT_GT(onScreen.x, 640);
    EXPECT_GT(onScreen.y, 360);
    const Ray ray = camera.ScreenRay(Vec2(onScreen));
    ExpectNear(ray.origin + ray.direction * glm::dot(place - ray.origin, ray.direction), place);
  }
  EXPECT_LT(camera.ToScreen(camera.Object().ToWorld(Vec3(0, 0, -2))).z, 0);
}

TEST_F(CameraTest, ListenersStandAroundTheDrawingOfEachCamera) {
  for (const char* name : {"A", "B"}) scene.Add<Camera>(name).Object().Add<Witness>();
  Rendering::CameraBegins() += [](RenderContext&, Camera& camera) {
    story += "begins " + camera.Object().name + ", ";
    camera.Render();  // refused: else it would never end
  };
  scene.Frames();
  EXPECT_EQ(Told(), "before A, begins A, after A\nbefore B, begins B, after B\n");
  EXPECT_EQ(scene.Log(),
            "Error: Camera A: asked to draw while a frame is being drawn\n"
            "Error: Camera B: asked to draw while a frame is being drawn\n");
}

// A renderer is told once when the first camera sees it, and once when the last one no longer does, even without a
// window.
TEST_F(CameraTest, WhatIsSeenIsTold) {
  auto& first = scene.Add<Camera>("First");
  auto& second = scene.Add<Camera>("Second");
  MeshRenderer& box = PictureTest::AddBox({0, 0, 5});
  box.Object().Add<Witness>();
  scene.Frames(2);
  EXPECT_EQ(Told(), "+Box ");
  first.Object().SetRotation(FromEuler({0, 180, 0}));
  scene.Frames();
  EXPECT_EQ(Told(), "");
  second.layers = {};
  scene.Frames(2);
  EXPECT_EQ(Told(), "-Box ");
  EXPECT_FALSE(box.IsVisible());
}

TEST_F(CameraTest, ALevelOfDetailIsShownByItsHeight) {
  auto& camera = scene.Add<Camera>();
  MeshRenderer &fine = PictureTest::AddBox(Vec3(0)), &coarse = PictureTest::AddBox(Vec3(0));
  MeshRenderer& hat = PictureTest::AddBox(Vec3(0));
  hat.Object().SetLocalScale(Vec3(0.1f));
  scene.Add<LodGroup>().levels = {{0.2f, {hat, fine}}, {0.02f, {coarse}}};
  const auto shownFrom = [&](float away) {
    camera.Object().SetPosition({0, 0, -away});
    scene.Frames();
    return std::string(fine.IsVisible() ? "fine" : "") + (coarse.IsVisible() ? "coarse" : "");
  };
  EXPECT_EQ(shownFrom(3), "fine");
  EXPECT_EQ(shownFrom(20), "coarse");
  EXPECT_EQ(shownFrom(200), "");
  Rendering::LodBias() = 10;
  EXPECT_EQ(shownFrom(20), "fine");
}

TEST_F(CameraTest, OnlyWhatAWallHidesWhollyIsLeftOut) {
  auto& camera = scene.Add<Camera>();
  MeshRenderer& box = PictureTest::AddBox({0, 0, 10});
  auto& occlusion = scene.Add<Occlusion>();
  occlusion.walls = {{{-9, -9, -9}, {9, 9, -8}}, {{-1, -1, 4}, {1, 1, 5}}};
  occlusion.renderers = {box, nullptr};
  const auto isSeenFrom = [&](Vec3 eye) {
    camera.Object().SetPosition(eye);
    scene.Frames();
    return box.IsVisible();
  };
  EXPECT_FALSE(isSeenFrom({0, 0, 0}));
  EXPECT_TRUE(isSeenFrom({0, 1.5f, 0})) << "over the wall";
  EXPECT_TRUE(isSeenFrom({0, 0, 4.5f})) << "from within";
  EXPECT_TRUE(isSeenFrom({0, 0, 7})) << "from behind";
  camera.orthographic = true;
  EXPECT_TRUE(isSeenFrom({0, 0, 0}));
}

TEST_F(CameraTest, ALampShinesAlsoFromBehind) {
  const auto& camera = scene.Add<Camera>();
  auto& lamp = scene.Add<Light>("Lamp");
  lamp.type = Light::Type::Point;
  lamp.range = 5;
  for (const auto& [away, shines] : {std::pair(4, true), {6, false}}) {
    lamp.Object().SetPosition({0, 0, -away});
    RenderContext context;
    EXPECT_EQ(context.Cull(*context.Culling(camera)).lights.size(), shines) << away;
  }
}

TEST_F(CameraTest, WhoAimsLosesNoShadows) {
  auto& camera = scene.Add<Camera>();
  auto& sun = scene.Add<Light>("Sun");
  sun.Object().SetRotation(FromEuler({50, 30, 0}));
  const auto reach = [&](float fieldOfView) {
    camera.fieldOfView = fieldOfView;
    const Culled seen{.lights = {{.light = sun, .type = Light::Type::Directional, .toWorld = sun.Object().ToWorld()}},
                      .settings = {.view = camera.View(), .projection = camera.Projection()}};
    return 1 / seen.ShadowView(0).projection[0][0];
  };
  EXPECT_NEAR(reach(20), reach(60), 0.1f);
}

TEST_F(PictureTest, AMirroredViewShowsTheMirroredPicture) {
  auto& camera = scene.Add<Camera>();
  AddBox({1, 0, 4}, Material::Create("surface"));
  AddBox({-1, 0, 3}, Material::Create("surface"));
  scene.Frames();
  const auto before = std::pair(ScreenPixel(244, 90), ScreenPixel(75, 90));
  camera.ownView = glm::scale(Mat4(1), Vec3(-1, 1, 1)) * camera.View();
  scene.Frames();
  EXPECT_EQ(std::pair(ScreenPixel(319 - 244, 90), ScreenPixel(319 - 75, 90)), before);
  EXPECT_NE(before.first, before.second);
}

}  // namespace

}  // namespace engine
