#include "engine/render/Effects.h"

#include "engine/render/ParticleSystem.h"
#include "engine/testing/PictureTest.h"

namespace engine {

namespace {

struct Sparks : ParticleSystem {
  std::size_t Alive(const Camera& camera) {
    MeshData mesh;
    Build(camera, mesh);
    return mesh.vertices.size() / 8;  // each particle is an octagon
  }
  Vec3 Place(const Camera& camera) {  // of the first particle
    MeshData mesh;
    Build(camera, mesh);
    return (mesh.vertices.at(0).position + mesh.vertices.at(4).position) / 2.0f;
  }
};

TEST(Particles, AreBornAndDieInTheirTime) {
  TestScene scene;
  const auto& camera = scene.Add<Camera>();
  auto& sparks = scene.Add<Sparks>();
  sparks.StopAndClear();
  sparks.rate = 60;
  sparks.burst = 5;
  sparks.duration = 0.5f;
  sparks.lifetime = Vec2(0.25f);
  Light& lamp = scene.Add<Light>();
  sparks.lamp = lamp;
  sparks.Play();
  EXPECT_EQ(sparks.Alive(camera), 5u);
  scene.Frames(6);
  EXPECT_EQ(sparks.Alive(camera), 11u);
  scene.Run(0.3);
  EXPECT_NEAR(double(sparks.Alive(camera)), 15, 1);
  scene.Run(0.3);
  EXPECT_FALSE(sparks.Alive(camera) == 0) << "the last are still flying";
  EXPECT_TRUE(lamp.IsEnabled());
  scene.Run(0.3);
  EXPECT_FALSE(sparks.IsPlaying() || lamp.IsEnabled());
  sparks.rate = 0;
  sparks.loop = true;
  sparks.Play();
  scene.Run(0.6);
  EXPECT_EQ(sparks.Alive(camera), 5u) << "each round has its burst";
  sparks.Stop();
  EXPECT_EQ(sparks.Alive(camera), 5u) << "what flies already ends by itself";
  sparks.StopAndClear();
  EXPECT_EQ(sparks.Alive(camera), 0u);
}

TEST(Particles, AreGoneOnceTheyWereHidden) {
  TestScene scene;
  const auto& camera = scene.Add<Camera>();
  auto& flash = scene.Add<Sparks>();
  flash.StopAndClear();
  flash.rate = 0;
  flash.burst = 3;
  const auto afterHiding = [&] {
    flash.Object().SetActive(false);
    flash.Object().SetActive(true);
    return flash.Alive(camera);
  };
  EXPECT_EQ(afterHiding(), 3u) << "what plays by itself begins anew";
  EXPECT_EQ(afterHiding(), 3u);
  flash.playOnEnable = false;
  EXPECT_EQ(afterHiding(), 0u) << "a gun that is drawn again doesn't flash";
}

// Shells that guns eject, for example, fly equally far on slow and fast clients.
TEST(Particles, FlyTheSameWayWhateverTheFrameRate) {
  TestScene scene;
  const auto& camera = scene.Add<Camera>();
  std::vector<Vec3> places;
  for (const int rate : {30, 144}) {
    auto& shells = scene.Add<Sparks>();
    shells.StopAndClear();
    shells.lifetime = Vec2(2);
    shells.speed = Vec2(3);
    shells.size = Vec2(0.1f);
    shells.angle = shells.radius = 0;
    shells.gravity = 9.81f;
    shells.drag = 1;
    shells.Emit(1);
    for (int frame = 0; frame < rate; ++frame) Engine::Current().Step(1.0 / rate);
    places.push_back(shells.Place(camera));
    shells.Object().DestroyNow();
  }
  EXPECT_LT(places[0].y, -3);
  EXPECT_GT(places[0].z, 1.5f) << "forwards";
  EXPECT_NEAR(glm::distance(places[0], places[1]), 0, 0.01f);
}

TEST_F(PictureTest, ASpriteStandsAroundItsObjectAsItWasPainted) {
  scene.Add<Camera>();
  Texture& painted = Texture::Create({.width = 2, .height = 1, .smooth = false});
  painted.Write(std::array<std::uint8_t, 8>{255, 0, 0, 255, 0, 0, 255, 255});
  auto& sprite = scene.Add<SpriteRenderer>();
  sprite.sprite = Sprite::Whole(painted);
  sprite.pixelsPerMetre = 1;
  sprite.Object().SetPosition({0, 0, 4});
  scene.Frames();
  const auto left = ScreenPixel(130, 90), right = ScreenPixel(190, 90);
  EXPECT_TRUE(left[0] > 200 && left[2] == 0) << "red";
  EXPECT_TRUE(right[2] > 200 && right[0] == 0) << "blue";
  for (const int outside : {110, 210}) EXPECT_EQ(ScreenPixel(outside, 90)[3], 0);
}

TEST_F(PictureTest, ATrailShowsWhereItsObjectWas) {
  scene.Add<Camera>();
  auto& trail = scene.Add<TrailRenderer>();
  trail.width = 0.5f;
  trail.colors.colors = {{0, {1, 1, 1, 1}}, {1, {1, 0, 0, 1}}};
  for (int i = 0; i <= 10; ++i) {
    trail.Object().SetPosition({float(i) * 0.2f - 1, 0, 4});
    scene.Frames();
  }
  EXPECT_GT(ScreenPixel(160, 90)[0], 200);
  EXPECT_GT(ScreenPixel(190, 90)[1], ScreenPixel(130, 90)[1] + 50) << "its colours begin at the object";
  EXPECT_EQ(ScreenPixel(160, 120)[0], 0);
  scene.Run(1);
  EXPECT_EQ(ScreenPixel(160, 90)[0], 0);
  trail.Enable(false);
  trail.Object().SetPosition({-1, 0, 4});
  trail.Enable(true);
  scene.Frames();
  EXPECT_EQ(ScreenPixel(160, 90)[0], 0) << "used again it begins anew";
}

}  // namespace

}  // namespace engine
