#include "engine/testing/PictureTest.h"

namespace engine {

namespace {

MeshData SmallMesh() {
  MeshData mesh;
  for (float x : {0.f, 1.f, 2.f}) mesh.vertices.push_back({.position = {x, x * x, 0}, .bone = x == 1 ? 1u : 0u});
  mesh.indices = {0, 1, 2};
  mesh.bones = {{"Root", Vec3(0)}, {"Arm", {1, 0, 0}}};
  mesh.FitBounds();
  return mesh;
}

TEST(MeshFile, IsReadAsWrittenAndRefusedWhenDamaged) {
  const MeshData mesh = SmallMesh();
  const std::string bytes = mesh.ToBytes();
  const std::optional<MeshData> read = MeshData::FromBytes(bytes);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->ToBytes(), bytes);
  EXPECT_EQ(read->bones[1].name, "Arm");

  for (std::size_t length = 0; length < bytes.size(); ++length) {
    EXPECT_FALSE(MeshData::FromBytes(std::string_view(bytes).substr(0, length))) << length;
  }
  const auto damaged = [&](auto change) {
    MeshData other = mesh;
    change(other);
    return !MeshData::FromBytes(other.ToBytes());
  };
  EXPECT_TRUE(damaged([](MeshData& m) { m.indices[1] = 3; }));
  EXPECT_TRUE(damaged([](MeshData& m) { m.vertices[0].bone = 2; }));
  EXPECT_TRUE(damaged([](MeshData& m) { m.vertices[0].uv.x = NAN; }));
  std::string huge = bytes;
  huge.replace(4, 4, "\xff\xff\xff\xff");
  EXPECT_FALSE(MeshData::FromBytes(huge));
}

TEST(Pictures, DamagedOnesAreRefused) {
  TestScene scene;
  TestScene::Put("Bad.png", "\x89PNG\r\n\x1a\n but no more");
  TestScene::Put("Bad.mesh", "MESH");
  EXPECT_FALSE(Resources::Load<Texture>("Bad"));
  EXPECT_FALSE(Resources::Load<Mesh>("Bad"));
  const std::string log = scene.Log();
  EXPECT_THAT(log, testing::HasSubstr("Picture Bad"));
  EXPECT_THAT(log, testing::HasSubstr("Mesh Bad: damaged"));
}

TEST(Pictures, AreReadWithoutAScreenToo) {
  TestScene scene;
  Texture& texture = Texture::Create({.width = 2, .height = 1});
  texture.Write(std::array<std::uint8_t, 8>{255, 0, 0, 255, 0, 64, 0, 128});
  TestScene::Put("Two.png", texture.ToPng());
  const Ref<Texture> loaded = Resources::Load<Texture>("Two");
  ASSERT_TRUE(loaded);
  EXPECT_EQ(loaded->Read(), texture.Read());
  EXPECT_EQ(Texture::Create({.format = Format::RGBA16F}).Read(), std::vector<std::uint8_t>(4)) << "never written";
  EXPECT_EQ(Window::Picture(), "");
}

struct OpenSkin : SkinnedMeshRenderer {
  const Mesh& Posed(const Camera& camera) {
    Mat4 toWorld;
    return *Geometry(camera, toWorld);
  }
};

TEST_F(PictureTest, WhatHangsOnAMissingBoneStaysWithItsObject) {
  const auto& camera = scene.Add<Camera>();
  auto& renderer = scene.Add<OpenSkin>("Top");
  Mesh& mesh = Mesh::Create();
  static_cast<MeshData&>(mesh) = SmallMesh();
  renderer.mesh = mesh;
  renderer.Object().SetPosition({0, 0, 5});
  SceneObject& arm = SceneObject::Create("Arm", renderer.Object());
  arm.SetPosition({10, 0, 0});
  arm.SetRotation(FromEuler({0, 0, 90}));

  const std::vector<Vertex>& posed = renderer.Posed(camera).vertices;
  const auto expectAt = [&](int vertex, Vec3 place) { EXPECT_LT(glm::distance(posed[vertex].position, place), 1e-4f); };
  expectAt(0, {0, 0, 5});
  expectAt(1, {9, 0, 0});
  expectAt(2, {2, 4, 5});
  EXPECT_NEAR(renderer.WorldBounds().max.x, 9, 1e-4);

  Mesh& other = Mesh::Create();
  static_cast<MeshData&>(other) = SmallMesh();
  other.vertices[1].position.y += 3;
  renderer.mesh = other;
  scene.Frames();
  EXPECT_EQ(renderer.Posed(camera).vertices[1].uv1, Vec4(other.vertices[1].position, 1)) << "paint stays on the body";
}

}  // namespace

}  // namespace engine
