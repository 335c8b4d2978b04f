#include "game/rendering/scene/SceneHelpers.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Effects.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/ControllersManager.h"
#include "game/rendering/DesignerValues.h"
#include "game/rendering/scene/SphereMeshes.h"
#include "game/rendering/studio/LightProbeAsset.h"

namespace game {
namespace {

TEST(SceneHelpers, ThingsTurnToWhereTheyTravel) {
  TestScene scene;
  SceneObject& root = SceneObject::Create("Root");
  SceneObject& child = SceneObject::Create("Child", root);
  child.Add<ChildRotator>();
  scene.Frames();
  root.SetPosition({2, 0, 0});
  scene.Frames(2);
  EXPECT_NEAR(child.Forward().x, 1, 1e-4f);
}

TEST(SceneHelpers, SunRaysTurnAndFade) {
  TestScene::Put("Rays.prefab", R"({ "components": { "SpriteRenderer": { "color": [1, 0, 0, 1] },
      "SunRaysController": { "rotateAmount": [0, 0, 2], "rotateSpeed": 10, "alpha": 0.5 } } })");
  TestScene scene;
  const SceneObject& rays = SceneObject::Copy(*Resources::Load<SceneObject>("Rays"));
  scene.Run(1);
  EXPECT_EQ(rays.Find<SpriteRenderer>()->color, (Color{1, 0, 0, 0.5f}));
  EXPECT_NEAR(ToEuler(rays.LocalRotation()).z, 20, 0.5f);
}

TEST(SceneHelpers, SunsGoOutAndComeBackTogether) {
  TestScene::Put("Suns.prefab", R"({ "name": "Suns", "components": { "SceneDirectionalLightManager": {
    "directionalLights": ["Suns/A", "Suns/B"] } }, "children": [
    { "name": "A", "components": { "Light": {} } }, { "name": "B", "components": { "Light": {} } } ] })");
  TestScene scene;
  ControllersManager::Init();
  const SceneObject& suns = SceneObject::Copy(*Resources::Load<SceneObject>("Suns"));
  for (const bool on : {false, true}) {
    suns.Find<SceneDirectionalLightManager>()->ActivateLights(on);
    for (const Ref<Light>& light : suns.FindAllInChildren<Light>()) EXPECT_EQ(light->IsEnabled(), on);
  }
}

TEST(SceneHelpers, ALightFlickersAlongItsCurve) {
  TestScene scene;
  auto& light = scene.Add<Light>();
  auto& flicker = light.Object().Add<LightBehaviorAuto>();
  flicker.LightCurve = {{{0, 0}, {1, 6}}};
  flicker.GraphScaleX = 1;
  flicker.GraphScaleY = 2;
  scene.Run(0.5);
  EXPECT_NEAR(light.intensity, 1.5f, 0.1f);
  scene.Run(0.75);
  EXPECT_NEAR(light.intensity, 0.7f, 0.1f);
}

TEST(SceneHelpers, EveryLookIsShownOnceBeforeTheBattle) {
  TestScene::Put("WarmUp.prefab", R"({ "name": "WarmUp", "components": { "ShaderWarmUp": {
    "mesh": "Tin", "looks": [["Person", "_STROKES_ON"], ["Person", ""]] } } })");
  TestScene::Put("Person.asset", R"({ "Material": { "shader": "character" } })");
  TestScene::Put("Tin.mesh", MeshData().ToBytes());
  TestScene scene;
  const Ref<SceneObject> warmUp = SceneObject::Copy(*Resources::Load<SceneObject>("WarmUp"));
  scene.Frames(2);
  EXPECT_TRUE(warmUp->Children().empty()) << "nobody looks yet";
  scene.Add<Camera>().Object().tag = "MainCamera";
  scene.Frames(1);
  ASSERT_EQ(warmUp->Children().size(), 1u);
  EXPECT_TRUE(warmUp->Children().front()->Find<MeshRenderer>()->FirstMaterial()->HasKeyword("_STROKES_ON"));
  scene.Frames(5);
  EXPECT_FALSE(warmUp);
}

TEST(SceneHelpers, NumbersOfDesignersStartFromWhatIsStored) {
  TestScene::Put("Offset.asset", R"({ "Float4Variable": { "value": [1, 2, 3, 4] } })");
  TestScene scene;
  const auto offset = Resources::Load<Float4Variable>("Offset");
  offset->runtameValue.x = 9;
  EXPECT_EQ(offset->value, Vec4(1, 2, 3, 4));
  offset->Destroy();
  EXPECT_EQ(Resources::Load<Float4Variable>("Offset")->runtameValue, Vec4(1, 2, 3, 4));
}

TEST(SceneHelpers, SpheresAreMadeOfFacets) {
  TestScene scene;
  const std::pair<MeshData, std::size_t> spheres[] = {{OctahedronSphere::Create(2, 3), 8 * 16},
                                                      {OctahedronSphere::Create(-1, 3), 8},
                                                      {IcosahedronSphere::Create(2, 3), 20 * 16}};
  for (const auto& [mesh, facets] : spheres) {
    EXPECT_EQ(mesh.indices.size(), 3 * facets);
    for (const Vertex& vertex : mesh.vertices) {
      EXPECT_NEAR(glm::length(vertex.position), 3, 1e-4f);
      EXPECT_GT(glm::dot(vertex.normal, vertex.position), 0);
    }
  }
  EXPECT_EQ(scene.Log(), "Warning: Octahedron Sphere subdivisions increased to minimum, which is 0.\n");
}

TEST(SceneHelpers, TheFalloffOfLampsIsWrittenAsAPicture) {
  TestScene scene;
  ASSERT_TRUE(LutGen::LUT());
  TestScene::Put("Lut4.png", *ReadFile(Folders::Data() / "Lut4.png"));
  const std::vector<std::uint8_t> pixels = Resources::Load<Texture>("Lut4")->Read();
  EXPECT_EQ((std::vector{pixels[3], pixels[7], pixels[11], pixels[15]}), (std::vector<std::uint8_t>{255, 46, 9, 0}));
}

}  // namespace
}  // namespace game
