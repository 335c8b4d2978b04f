/*
 * Checks the angle helpers with plain vectors, then the projections and screen checks with a
 * camera and a canvas in a test scene. The second test moves one rect about step by step, so its
 * expectations depend on the order of the lines. Projected boxes are compared with points that the
 * same camera projects, which keeps pixel numbers out of the test.
 */
#include "game/foundation/tools/ScreenUtils.h"

#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"

namespace game {
namespace {

TEST(ScreenUtils, Angles) {
  const Vec3 ahead(0, 0, 1), right(1, 0, 0);
  EXPECT_NEAR(AngleUtils::angle360(ahead, ahead, right), 0, 0.1f);
  EXPECT_NEAR(AngleUtils::angle360(ahead, right, right), 90, 0.1f);
  EXPECT_NEAR(AngleUtils::angle360(ahead, -right, right), 270, 0.1f);
  // 350 and -270 pass through the full-turn step first, becoming -10 and 90. The others go
  // straight to the limits.
  const std::pair<float, float> restricted[] = {{350, -10}, {100, 89}, {-270, 89}, {-100, -89}, {5, 5}};
  for (const auto& [degrees, result] : restricted) EXPECT_EQ(CommonUtils::RestrictAngle(degrees, -89, 89), result);
}

TEST(ScreenUtils, WhereThingsStandOnTheScreen) {
  TestScene scene;
  Camera& camera = scene.Add<Camera>();
  SceneObject& canvas = scene.Add<Canvas>().Object();
  UiRect& rect = SceneObject::Create("Mark", canvas).Add<UiRect>();
  rect.SetSize({800, 400});
  EXPECT_EQ(UIUtils::WorldToCanvas(rect, {0, 0, 10}, camera), Vec2(0));
  EXPECT_GT(UIUtils::WorldToCanvas(rect, {1, 0, 10}, camera).x, 0);
  EXPECT_EQ(UIUtils::WorldToCanvas(rect, {0, 0, -10}, camera), Vec2(-900));

  EXPECT_TRUE(UIUtils::InScreen(rect));
  // Half of the width is 400, so the right edge now lies 1000 from the centre and the left edge
  // 200.
  rect.SetAnchoredPosition({600, 0});
  EXPECT_FALSE(UIUtils::InScreen(rect)) << "its right edge is outside";
  EXPECT_TRUE(UIUtils::OverlapsScreen(rect));
  // Far enough for the near edge to leave the screen too: 1400 - 400 is 1000 sideways, 800 - 200
  // is 600 up or down.
  for (const Vec2 beside : {Vec2(1400, 0), Vec2(-1400, 0), Vec2(0, 800), Vec2(0, -800)}) {
    rect.SetAnchoredPosition(beside);
    EXPECT_FALSE(UIUtils::OverlapsScreen(rect)) << beside.x << " " << beside.y;
  }

  const Bounds box{{-1, -1, 9}, {1, 1, 11}};
  const Rect seen = ColliderUtils::CalculateBoxColliderScreenBounds(box, camera);
  const Rect larger = ColliderUtils::CalculateBoxColliderScreenBounds(box, camera, Vec3(1));
  // The box's near face looks largest, so its corner sets the left edge of the bounds.
  const Vec3 nearest = camera.ToScreen({-1, -1, 9});
  EXPECT_NEAR(seen.min.x, nearest.x, 0.01f);
  EXPECT_NEAR(seen.min.x + seen.size.x / 2, camera.ToScreen({0, 0, 10}).x, 0.01f);
  EXPECT_GT(larger.size.y, seen.size.y);
  EXPECT_EQ(ColliderUtils::ScreenRect(camera, {0, 0, 10}, {40, 20}).size, Vec2(40, 20));
}

}  // namespace
}  // namespace game
