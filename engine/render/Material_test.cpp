#include "engine/testing/PictureTest.h"

namespace engine {

namespace {

TEST_F(PictureTest, AValueIsSoughtInBlockMaterialGlobalsAndShader) {
  scene.Add<Camera>();
  Material& material = Material::Create("unlit");
  MeshRenderer& box = AddBox({0, 0, 3}, material);
  const auto seen = [&] {
    scene.Frames();
    return ScreenPixel(160, 90);
  };
  Shaders::Globals().Set("_Color", Color{0, 0, 0.6f, 1});
  EXPECT_EQ(seen(), (std::array{0, 0, 153, 255}));
  material.Set("_Color", Color{0, 0.6f, 0, 1});
  EXPECT_EQ(seen(), (std::array{0, 153, 0, 255}));
  box.block.Set("_Color", Color{0.6f, 0, 0, 1});
  EXPECT_EQ(seen(), (std::array{153, 0, 0, 255}));
  box.block.Clear();
  Shaders::Globals().Clear();
  EXPECT_EQ(Material::Create("unlit").Get<Color>("_Color"), Color());
  EXPECT_EQ(material.Get<float>("_DstBlend"), 10);
  EXPECT_FALSE(material.Has("_Nothing"));
}

TEST_F(PictureTest, ARendererChangesItsOwnCopyOfAnAsset) {
  TestScene::Put("Looks/Red.asset",
                 R"({"Material": {"shader": "unlit", "colors": {"_Color": [1, 0, 0, 1]}, "keywords": ["_DIGITS"],
                                  "hiddenPasses": ["Outline"], "queue": 3000}})");
  const Ref<Material> asset = Resources::Load<Material>("Looks/Red");
  ASSERT_TRUE(asset);
  MeshRenderer& box = AddBox({0, 0, 3}, asset);
  const Ref<Material> own = box.FirstMaterial();
  own->Set("_Color", Color{0, 1, 0, 1});

  EXPECT_EQ(own->name, "Red(Clone)");
  EXPECT_EQ(own->queue, 3000);
  EXPECT_TRUE(own->HasKeyword("_DIGITS"));
  EXPECT_FALSE(own->HasPass("Outline"));
  EXPECT_EQ(box.FirstMaterial(), own);
  EXPECT_EQ(box.SharedMaterials().front(), asset);
  EXPECT_EQ(asset->Get<Color>("_Color"), (Color{1, 0, 0, 1}));

  Material& made = Plain({});
  box.SetMaterials({made});
  EXPECT_EQ(box.FirstMaterial(), Ref<Material>(made)) << "taken as it is";
  box.Object().DestroyNow();
  EXPECT_FALSE(own);
  EXPECT_TRUE(asset);
}

TEST_F(PictureTest, WhatIsBehindGlassShinesThrough) {
  scene.Add<Camera>();
  for (const auto& [distance, color] : {std::pair(3, Color{1, 0, 0, 0.6f}), std::pair(5, Color{0, 0, 1, 0.6f})}) {
    Material& glass = Plain(color);
    glass.queue = 3000;
    AddBox({0, 0, distance}, glass);
  }
  scene.Frames();
  const auto [red, green, blue, alpha] = ScreenPixel(160, 90);
  EXPECT_GT(red, blue);
  EXPECT_GT(blue, 0);
}

TEST_F(PictureTest, ValuesThatAreNotFiniteAreRefused) {
  Material& material = Plain({});
  material.Set("_Value", 0.5);
  material.Set("_Value", std::numeric_limits<float>::infinity());
  EXPECT_EQ(material.Get<float>("_Value"), 0.5f);
  EXPECT_EQ(scene.Log(), "Error: Shader value _Value isn't finite\n");
}

}  // namespace

}  // namespace engine
