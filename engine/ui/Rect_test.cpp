#include <gtest/gtest.h>

#include "engine/core/Device.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"

namespace engine {
namespace {

SceneObject& AddRect(std::string name, SceneObject& parent, Vec2 size) {
  SceneObject& object = SceneObject::Create(std::move(name), parent);
  object.Add<UiRect>().SetSizeDelta(size);
  return object;
}

TEST(Rect, FollowsItsParentThroughItsLife) {
  TestScene scene;
  SceneObject& canvas = scene.Add<Canvas>().Object();
  SceneObject& panel = AddRect("Panel", canvas, {400, 200});
  SceneObject& button = AddRect("Button", panel, {100, 50});
  UiRect &outer = *RectOf(panel), &rect = *RectOf(button);
  EXPECT_EQ(button.Position(), Vec3(960, 540, 0));

  rect.SetAnchors({1, 0}, {1, 1});  // right edge, as high as the panel
  EXPECT_EQ(rect.Size(), Vec2(100, 250));
  EXPECT_EQ(button.Position(), Vec3(1160, 540, 0));
  rect.SetOffsetMin({-120, 10});
  rect.SetOffsetMax({-20, -30});
  EXPECT_EQ(rect.Size(), Vec2(100, 160));
  EXPECT_EQ(rect.AnchoredPosition(), Vec2(-70, -10));

  outer.SetSize({600, 400});
  EXPECT_EQ(rect.Size(), Vec2(100, 360));
  EXPECT_EQ(button.Position(), Vec3(1190, 530, 0));

  outer.SetPivot({0, 0});  // the panel's corner moves to where its pivot was, in the middle
  EXPECT_EQ(button.Position(), Vec3(960 + 530, 540 + 190, 0));
  EXPECT_EQ(rect.WorldCorners()[0], Vec3(960 + 480, 540 + 10, 0));
}

TEST(Rect, AnEdgeMovesAlone) {
  TestScene scene;
  UiRect& rect = *RectOf(AddRect("Panel", scene.Add<Canvas>().Object(), {400, 200}));
  for (const Vec2 pivot : {Vec2(0), Vec2(0.5f, 1), Vec2(1, 0.25f)}) {
    rect.SetPivot(pivot);
    const auto before = rect.WorldCorners();
    rect.SetOffsetMax(rect.OffsetMax() + Vec2(40, 8));
    EXPECT_EQ(rect.WorldCorners()[0], before[0]) << pivot.x;
    EXPECT_EQ(rect.WorldCorners()[2], before[2] + Vec3(40, 8, 0)) << pivot.x;
    rect.SetOffsetMin(rect.OffsetMin() - Vec2(16, 8));
    EXPECT_EQ(rect.WorldCorners()[0], before[0] - Vec3(16, 8, 0)) << pivot.x;
    EXPECT_EQ(rect.WorldCorners()[2], before[2] + Vec3(40, 8, 0)) << pivot.x;
  }
}

TEST(Rect, IsOneTruthWithItsObject) {
  TestScene scene;
  SceneObject& canvas = scene.Add<Canvas>().Object();
  SceneObject& panel = AddRect("Panel", canvas, {400, 200});
  UiRect& rect = *RectOf(AddRect("Button", panel, {100, 50}));
  rect.SetAnchors({0, 0}, {0, 0});
  rect.SetAnchoredPosition({0.1f, 70.3f});
  panel.SetLocalPosition({13.7f, 5.1f, 0});
  EXPECT_EQ(rect.AnchoredPosition(), Vec2(0.1f, 70.3f));
  rect.Object().SetPosition({1000, 500, 0});
  EXPECT_NEAR(rect.AnchoredPosition().x, 1000 - 960 - 13.7f + 200, 1e-3);

  rect.SetAnchoredPosition({NAN, 0});
  EXPECT_NEAR(rect.AnchoredPosition().y, 500 - 540 - 5.1f + 100, 1e-3);
  EXPECT_EQ(scene.Log(), "Error: Not a place or size for Test/Panel/Button\n");
}

TEST(Rect, KeepsItsFieldsOrItsPlaceInANewParent) {
  TestScene scene;
  SceneObject& canvas = scene.Add<Canvas>().Object();
  SceneObject &small = AddRect("Small", canvas, {400, 200}), &large = AddRect("Large", canvas, {800, 600});
  UiRect& rect = *RectOf(AddRect("Button", small, {-40, -40}));
  UiRect& inner = *RectOf(AddRect("Picture", rect.Object(), {0, 0}));
  for (UiRect* each : {&rect, &inner}) each->SetAnchors({0, 0}, {1, 1});

  rect.Object().SetParent(large, Keep::LocalPose);
  EXPECT_EQ(inner.Size(), Vec2(760, 560)) << "what is in it goes along, whoever asks first";
  EXPECT_EQ(rect.Size(), Vec2(760, 560));
  rect.Object().SetParent(small, Keep::WorldPose);
  EXPECT_EQ(rect.Size(), Vec2(760, 560));
}

TEST(Rect, CanvasesFitEveryScreen) {
  TestScene scene;
  Canvas& canvas = scene.Add<Canvas>();
  canvas.Object().Add<CanvasScaler>();
  UiRect& rect = *RectOf(canvas.Object());
  struct Case {
    int width, height;
    Vec2 units;
  };
  for (const Case& screen :
       {Case{1920, 1080, {1920, 1080}}, Case{960, 540, {1920, 1080}}, Case{2400, 1080, {2146.6f, 965.98f}},
        Case{1024, 768, {1662.8f, 1247.1f}}, Case{2560, 720, {3417.6f, 961.2f}},
        Case{960, 1080, {1662.7f, 1870.6f}}}) {
    Device::Current().screenWidth = screen.width;
    Device::Current().screenHeight = screen.height;
    scene.Frames();
    EXPECT_NEAR(rect.Size().x, screen.units.x, 0.1) << screen.width;
    EXPECT_NEAR(rect.Size().y, screen.units.y, 0.1) << screen.width;
    EXPECT_NEAR(rect.WorldCorners()[2].x, screen.width, 0.01);
  }
  canvas.Object().Find<CanvasScaler>()->mode = CanvasScaler::Mode::ConstantSize;
  scene.Frames();
  EXPECT_EQ(rect.Size(), Vec2(960, 1080)) << "a pixel is a pixel";
  SceneObject& camera = SceneObject::Create("Camera");
  canvas.Object().SetParent(camera);
  camera.SetRotation(FromEuler({10, 80, 0}));
  scene.Frames();
  EXPECT_NEAR(rect.WorldCorners()[2].x, Device::Current().screenWidth, 0.01) << "it doesn't turn with its camera";
}

}  // namespace
}  // namespace engine
