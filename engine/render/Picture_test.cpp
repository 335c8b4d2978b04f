#include "engine/assets/Json.h"
#include "engine/core/Files.h"
#include "engine/render/Effects.h"
#include "engine/render/gpu/Shader.h"
#include "engine/samples/Battle.h"
#include "engine/testing/PictureTest.h"
#include "engine/testing/StoredPicture.h"

namespace engine {

namespace {

using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;

TEST_F(PictureTest, WithoutAPipelineABattleIsDrawnPlainly) {
  Window::Resize(640, 360);
  samples::Battle battle;
  scene.Frames();
  ExpectStoredPicture("engine/render/pictures/plain.png");
  const std::vector<std::uint8_t> first = Screen();
  Clock::SetScale(0);
  scene.Frames();
  EXPECT_EQ(Screen(), first) << "to the last bit";
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(PictureTest, EveryShaderCompilesWithEachKeyword) {
  for (const auto& file : std::filesystem::directory_iterator("content/shaders")) {
    if (file.is_directory()) continue;
    Shader& shader = Shader::Find(file.path().stem());
    const std::uint32_t all = (1u << shader.Keywords().size()) - 1;
    for (int pass = 0; pass < int(shader.Passes().size()); ++pass) {
      std::vector<std::uint32_t> choices{0, all};
      for (std::size_t i = 0; i < shader.Keywords().size(); ++i) choices.push_back(1u << i);
      for (std::uint32_t keywords : choices) EXPECT_TRUE(shader.Compile(pass, keywords)) << shader.name;
    }
  }
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(PictureTest, MaterialsNameOnlyWhatTheirShaderDeclares) {
  for (const auto& file : std::filesystem::directory_iterator("content/resources/Materials")) {
    const Json material = ParseJson(*ReadFile(file.path())).value().at("Material");
    const Shader& shader = Shader::Find(material.at("shader"));
    for (const char* kind : {"colors", "floats", "vectors", "textures"}) {
      const Json values = material.value(kind, Json::object());
      for (const auto& [name, value] : values.items()) {
        EXPECT_TRUE(shader.FindProperty(name)) << file.path() << " " << name;
      }
    }
    for (const std::string& keyword : material.value("keywords", std::vector<std::string>())) {
      EXPECT_THAT(shader.Keywords(), Contains(ShaderName(keyword))) << file.path();
    }
  }
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(PictureTest, WhateverMovesIsSeenWhereItIsNow) {
  scene.Add<Camera>();
  samples::Shape shape;
  shape.Box({});
  auto& thing = scene.Add<MeshRenderer>("Thing");
  auto& person = scene.Add<SkinnedMeshRenderer>("Person");
  thing.mesh = person.mesh = shape.Finish();
  auto& line = scene.Add<LineRenderer>("Line");
  line.points = {{-0.2f, 0, 0}, {0.2f, 0, 0}};
  line.inWorld = false;
  line.width = 0.5f;
  constexpr Vec3 Behind{0, 0, -9};
  const std::array<Renderer*, 3> all{&thing, &person, &line};
  for (Renderer* each : all) each->Object().SetPosition(Behind);
  for (Renderer* each : all) {
    for (const int side : {-1, 1}) {
      each->Object().SetPosition({side, 0, 4});
      scene.Frames();
      EXPECT_GT(ScreenPixel(160 + 40 * side, 90)[3], 0) << each->Object().name;
      EXPECT_EQ(ScreenPixel(160 - 40 * side, 90)[3], 0) << each->Object().name << " has left";
    }
    each->Object().SetPosition(Behind);
  }
}

// The texture stays transparent around the object.
TEST_F(PictureTest, APreviewIsDrawnOnceIntoATexture) {
  Texture& target = Texture::Create({.width = 64, .height = 64, .depthBits = 16, .samples = 4});
  auto& camera = scene.Add<Camera>();
  camera.Enable(false);
  camera.target = target;
  AddBox({0, 0, 3}, Plain({1, 0.5f, 0, 1}));
  camera.Render();
  EXPECT_EQ(Pixel(target, 0, 0), (std::array{0, 0, 0, 0}));
  const std::array<int, 4> middle = Pixel(target, 32, 32);
  EXPECT_EQ(middle[3], 255);
  EXPECT_GT(middle[0], middle[1]);
  scene.Frames();
  EXPECT_EQ(ScreenPixel(160, 90)[0], 0) << "nobody draws to the screen";
}

TEST_F(PictureTest, ASlipInAPassIsTold) {
  const Shader shader("slip", "#pragma pass Slip cull=back ztest=nearer if=_UNLISTED\n");
  EXPECT_EQ(shader.Passes().at(0).cull, ShaderPass::Cull::Back);
  EXPECT_THAT(scene.Log(), AllOf(HasSubstr("ztest=nearer"), HasSubstr("if=_UNLISTED")));
}

TEST_F(PictureTest, ABorrowedTextureComesBackForTheSameWish) {
  const TextureSettings wish{.width = 8, .height = 8, .samples = 8};
  const Ref<Texture> texture = Texture::Borrow(wish);
  Texture::Return(texture);
  EXPECT_EQ(Texture::Borrow(wish), texture);
}

TEST_F(PictureTest, ABrokenShaderNamesItsLineAndDrawsMagenta) {
  const TemporaryFolder folder;
  const std::filesystem::path& content = folder.Path();
  WriteFile(content / "shaders/lib/wrong.glsl", "// fine\nfloat Half() { return nothing; }\n");
  WriteFile(content / "shaders/wrong.glsl",
            "#pragma pass CinderForward\n#include \"lib/wrong.glsl\"\nvoid main() { gl_Position = vec4(0); }\n");
  scene.~TestScene();
  new (&scene) TestScene("[]", content);
  Window::Open(Output::Memory, 320, 180);
  scene.Add<Camera>();
  AddBox({0, 0, 3}, Material::Create("wrong"));
  scene.Frames(2);
  EXPECT_EQ(ScreenPixel(160, 90), (std::array{255, 0, 255, 255}));
  const std::string log = scene.Log();
  EXPECT_THAT(log, HasSubstr("lib/wrong.glsl:2"));
  EXPECT_EQ(log.find("Error"), log.rfind("Error: ")) << "said once";
}

}  // namespace

}  // namespace engine
