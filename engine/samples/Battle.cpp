#include "engine/samples/Battle.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/samples/Shapes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"

namespace engine::samples {

namespace {

const std::uint32_t Skin = Paint(0xE8B48C), Dark = Paint(0x2E3440), Metal = Paint(0x3B4252), Team = Paint(0xFFFFFF, 1);

constexpr Vec3 LeftLeg(-0.13f, 0.80f, 0), RightLeg(0.13f, 0.80f, 0), LeftArm(-0.31f, 1.34f, 0),
    RightArm(0.31f, 1.34f, 0);

Color FromWeb(std::uint32_t rgb) {
  return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1};
}

Mat4 Turned(Vec3 degrees) { return glm::mat4_cast(FromEuler(degrees)); }

void AddLimb(Shape& shape, Vec3 joint, Vec3 size, std::uint32_t rgba, std::uint32_t end) {
  const auto bone = std::uint32_t(shape.bones.size());
  const Mat4 hangs = glm::translate(Mat4(1), joint);
  shape.bones.push_back({"Limb " + std::to_string(bone), joint});
  shape.Box({{0, -size.y / 2, 0}, size, rgba, 0.9f, hangs, bone});
  shape.Box({{0, -size.y - 0.06f, 0.04f}, {size.x * 1.05f, 0.14f, size.z * 1.45f}, end, 0.95f, hangs, bone});
}

Mesh& MakeBody() {
  Shape s;
  s.bones.push_back({"Hips", Vec3(0)});
  for (Vec3 leg : {LeftLeg, RightLeg}) AddLimb(s, leg, {0.17f, 0.66f, 0.19f}, Dark, Metal);
  for (Vec3 arm : {LeftArm, RightArm}) AddLimb(s, arm, {0.14f, 0.42f, 0.15f}, Team, Skin);
  s.Box({{0, 1.10f, 0}, {0.46f, 0.56f, 0.28f}, Team, 1.15f});
  s.Box({{0, 1.14f, 0.15f}, {0.30f, 0.30f, 0.08f}, Dark});
  s.Box({{0, 0.84f, 0}, {0.42f, 0.10f, 0.27f}, Metal});
  s.Box({{0, 1.12f, -0.2f}, {0.30f, 0.40f, 0.16f}, Metal});
  s.Ball({0, 1.56f, 0}, 0.17f, Skin);
  s.Ball({0, 1.61f, -0.02f}, 0.195f, Team);
  s.Box({{0, 1.58f, 0.13f}, {0.26f, 0.09f, 0.14f}, Dark});
  s.Box({{0.20f, 1.30f, 0.55f}, {0.07f, 0.12f, 0.62f}, Metal});
  s.Box({{0.20f, 1.20f, 0.42f}, {0.06f, 0.18f, 0.09f}, Metal});
  s.Box({{0.20f, 1.38f, 0.5f}, {0.04f, 0.05f, 0.16f}, Dark});
  return s.Finish();
}

Mesh& MakeGun() {
  Shape s;
  s.Box({{0, 0, 0.25f}, {0.075f, 0.11f, 0.62f}, Metal});
  s.Box({{0, 0.075f, 0.18f}, {0.045f, 0.05f, 0.22f}, Dark});
  s.Box({{0, 0.015f, 0.60f}, {0.035f, 0.035f, 0.16f}, Dark});
  s.Box({{0, -0.12f, 0.12f}, {0.05f, 0.17f, 0.08f}, Dark});
  s.Box({{0, -0.13f, -0.04f}, {0.05f, 0.18f, 0.07f}, Metal, 1, Turned({15, 0, 0})});
  s.Box({{0, 0.02f, 0.32f}, {0.085f, 0.03f, 0.30f}, Team});
  s.Box({{0.02f, -0.17f, -0.08f}, {0.10f, 0.11f, 0.12f}, Skin});
  s.Box({{0.05f, -0.24f, -0.30f}, {0.13f, 0.13f, 0.38f}, Team, 1, Turned({-12, 0, 0})});
  s.Box({{-0.05f, -0.06f, 0.36f}, {0.09f, 0.09f, 0.13f}, Skin});
  s.Box({{-0.15f, -0.17f, 0.14f}, {0.12f, 0.12f, 0.40f}, Team, 1, Turned({-20, 22, 0})});
  return s.Finish();
}

Mesh& MakeSky() {
  Shape s;
  s.Face({{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}}, ~0u);
  Mesh& mesh = s.Finish();
  mesh.bounds = {Vec3(-1000), Vec3(1000)};
  return mesh;
}

}  // namespace

Battle::Battle(int crates) {
  SceneObject& eye = SceneObject::Create("Eye");
  eye.tag = "MainCamera";
  eye.SetPosition({0, 1.65f, -7});
  m_camera = eye.Add<Camera>();
  m_camera->nearPlane = 0.05f;
  m_camera->farPlane = 200;
  Turn(0);
  BuildMap();
  AddCrates(crates);
  BuildPeople();
  BuildGun();
  BuildSmoke();
  BuildLights();
  BuildHud();
}

void Battle::Turn(float degrees) { m_camera->Object().SetRotation(FromEuler({2, degrees, 0})); }

float Battle::Random(float from, float to) { return from + (to - from) * float(m_random()) / 4294967296.f; }

Material& Battle::Level(std::uint32_t rgb) {
  Material& material = Material::Create("surface");
  material.Set("_Color", FromWeb(rgb));
  material.SetKeyword("_GRID", true);
  return material;
}

Material& Battle::Team(std::uint32_t rgb, std::uint32_t edge) {
  Material& material = Material::Create("character");
  material.SetKeyword("_CUSTOMIZATION_PAINT", true);
  material.Set("_PaintColor1", FromWeb(rgb));
  material.Set("_EdgeColorNear", FromWeb(edge));
  material.Set("_EdgeColorFar", FromWeb(rgb));
  return material;
}

MeshRenderer& Battle::Place(Mesh& mesh, Vec3 at, Vec3 size, float yaw, Material& material) {
  SceneObject& object = SceneObject::Create("Shape");
  object.SetPosition(at);
  object.SetRotation(FromEuler({0, yaw, 0}));
  object.SetLocalScale(size);
  auto& renderer = object.Add<MeshRenderer>();
  renderer.mesh = mesh;
  renderer.SetMaterials({material});
  return renderer;
}

void Battle::BuildMap() {
  Shape cube;
  cube.Box({});
  for (Vertex& v : cube.vertices) {
    if (v.position.y < 0) v.rgba = Paint(0xCDCDD7, 1);
  }
  m_cube = cube.Finish();
  Material &sand = Level(0xD9C7A3), &wall = Level(0xB8C4CC), &roof = Level(0x8FA3AD);
  Material &blueZone = Level(0x7FA6D9), &redZone = Level(0xD98A7F);
  m_crate = Level(0xC98F4E);

  Place(*m_cube, {0, -0.5f, 0}, {64, 1, 64}, 0, sand);
  Place(*m_cube, {0, 3, 32}, {66, 6, 1}, 0, redZone);
  Place(*m_cube, {0, 3, -32}, {66, 6, 1}, 0, blueZone);
  for (float side : {-32.f, 32.f}) Place(*m_cube, {side, 3, 0}, {1, 6, 66}, 0, wall);
  Place(*m_cube, {-9, 2, 14}, {8, 4, 7}, 0, wall);
  Place(*m_cube, {-9, 4.2f, 14}, {8.6f, 0.4f, 7.6f}, 0, roof);
  Place(*m_cube, {10, 1.5f, 20}, {7, 3, 5}, 20, redZone);
  Place(*m_cube, {10, 3.15f, 20}, {7.5f, 0.3f, 5.5f}, 20, roof);
  Place(*m_cube, {0, 4.6f, 9}, {22, 0.5f, 2.4f}, 0, roof);
  for (float side : {-4.5f, 7.5f}) Place(*m_cube, {side, 2.3f, 9}, {0.8f, 4.6f, 0.8f}, 0, wall);

  Material& sky = Material::Create("sky");
  sky.queue = 2500;
  Place(MakeSky(), Vec3(0), Vec3(1), 0, sky).castsShadows = false;
}

void Battle::AddCrates(int count) {
  while (count > 0) {
    const float height = Random(0.8f, 1.6f), x = Random(-29, 29), z = Random(-29, 29);
    const Vec3 size(Random(0.9f, 2.2f), height, Random(0.9f, 2.2f));
    const float yaw = Random(0, 90);
    if (std::abs(x) < 5 && std::abs(z) < 12) continue;  // where the people are
    Place(*m_cube, {x, height / 2, z}, size, yaw, *m_crate);
    --count;
  }
}

void Battle::AddPerson(Vec3 at, float yaw, float stride, Material& look) {
  SceneObject& person = SceneObject::Create("Hips");
  person.SetPosition(at);
  person.SetRotation(FromEuler({0, yaw, 0}));
  const std::array limbs{std::pair(LeftLeg, stride), std::pair(RightLeg, -stride), std::pair(LeftArm, -70.f),
                         std::pair(RightArm, -78.f)};
  for (std::size_t i = 0; i < limbs.size(); ++i) {
    SceneObject& limb = SceneObject::Create("Limb " + std::to_string(i + 1), person);
    limb.SetLocalPosition(limbs[i].first);
    limb.SetLocalRotation(FromEuler({limbs[i].second, 0, 0}));
  }
  auto& renderer = SceneObject::Create("Body", person).Add<SkinnedMeshRenderer>();
  renderer.mesh = m_body;
  renderer.SetMaterials({look});
}

void Battle::BuildPeople() {
  m_body = MakeBody();
  Material &red = Team(0xE23B2E, 0x5A0E08), &blue = Team(0x2F6FE4, 0x0A1E55);
  Material &marked = CopyAsset(red), &safe = CopyAsset(blue), &fading = CopyAsset(red);
  marked.SetKeyword("_SHOWTHROUGHWALLS_ON", true);
  safe.SetKeyword("_STROKES_ON", true);
  safe.Set("_StrokesParams", Vec4(0, 1, 0, 0.625f));
  fading.Set("_Dissolve", 0.55f);

  AddPerson({-1.5f, 0, -1.2f}, 160, 17, red);
  AddPerson({1.7f, 0, 2.5f}, 200, 28, blue);
  AddPerson({4.0f, 0, 6}, 190, -2, red);
  AddPerson({-3.3f, 0, 1.5f}, 170, -2, fading);
  AddPerson({-8.5f, 0, 19}, 170, 28, marked);
  AddPerson({3.2f, 0, 0.2f}, 215, -29, safe);
  AddPerson({-4.4f, 0, 7}, 150, -29, blue);
  AddPerson({-1.0f, 4.85f, 9}, 180, 28, red);
  AddPerson({2, 0, 17}, 170, 17, red);
  AddPerson({-2.5f, 0, 24}, 185, -2, blue);
  AddPerson({6, 0, 27}, 180, -29, red);
}

void Battle::BuildGun() {
  Material& own = Team(0x2F6FE4, 0x0A1E55);
  own.Set("_FirstPerson", 1);
  own.SetKeyword("_USECUSTOMFOV_ON", true);
  Shaders::Globals().Set("_CustomProjectionMatrix", glm::perspective(glm::radians(50.f), 1.f, 0.1f, 10.f));
  MeshRenderer& gun = Place(MakeGun(), Vec3(0), Vec3(1), 0, own);
  gun.castsShadows = false;
  gun.Object().SetParent(m_camera->Object(), Keep::LocalPose);
  gun.Object().SetLocalPosition({0.20f, -0.20f, 0.42f});
}

void Battle::BuildSmoke() {
  Shape smoke;
  for (int i = 0; i < 40; ++i) {
    const Vec3 c(Random(1.5f, 4.5f), Random(0.3f, 2.5f), Random(2, 6));
    const float r = Random(0.3f, 0.8f);
    const auto grey = std::uint32_t(Random(0.75f, 0.95f) * 255);
    smoke.Face({c + Vec3(-r, -r, 0), c + Vec3(-r * 0.6f, r, 0), c + Vec3(r * 0.6f, r, 0), c + Vec3(r, -r * 0.5f, 0)},
               Paint(grey << 16 | grey << 8 | grey, 0.22f));
  }
  Material& material = Material::Create("unlit");
  material.queue = 3000;
  Place(smoke.Finish(), Vec3(0), Vec3(1), 0, material).castsShadows = false;
}

void Battle::BuildLights() {
  auto& sun = SceneObject::Create("Sun").Add<Light>();
  sun.Object().SetRotation(LookRotation(-Vec3(0.55f, 0.9f, -0.5f)));
  sun.color = {1.02f, 0.97f, 0.88f};
  sun.shadows = true;
  const std::pair<Vec3, Color> lamps[] = {{{-9, 1.6f, 9.6f}, {1, 0.73f, 0.41f}},
                                          {{6, 2, 15}, {0.37f, 0.63f, 1}},
                                          {{-2, 1, 5}, {0.91f, 0.77f, 0.45f}},
                                          {{4, 1.2f, 3}, {0.45f, 0.86f, 0.58f}}};
  for (const auto& [at, color] : lamps) {
    auto& lamp = SceneObject::Create("Lamp").Add<Light>();
    lamp.Object().SetPosition(at);
    lamp.type = Light::Type::Point;
    lamp.color = color;
    lamp.intensity = 3;
    lamp.range = 6;
  }
}

// Sizes are for a screen of 1280 x 720. Each piece keeps to the corner or edge near which it stands.
void Battle::BuildHud() {
  SceneObject& canvas = SceneObject::Create("HUD");
  canvas.Add<Canvas>();
  canvas.Add<CanvasScaler>().referenceResolution = {1280, 720};
  const auto place = [&](Graphic& graphic, Vec2 corner, Vec2 at, Vec2 size, Color color) {
    graphic.color = color;
    const Ref<UiRect> rect = graphic.Object().Find<UiRect>();
    rect->SetAnchors(corner, corner);
    rect->SetPivot(corner);
    rect->SetAnchoredPosition(at);
    rect->SetSize(size);
  };
  const auto box = [&](Vec2 corner, Vec2 at, Vec2 size, Color color) {
    SceneObject& object = SceneObject::Create("Box", canvas);
    object.Add<UiRect>();
    place(object.Add<Image>(), corner, at, size, color);
  };
  constexpr Color panel{0.12f, 0.16f, 0.22f, 0.7f}, white{1, 1, 1, 1}, blue{0.18f, 0.44f, 0.89f, 1};
  constexpr Color red{0.89f, 0.23f, 0.18f, 1};
  constexpr Vec2 left(0, 0), right(1, 0), top(0.5f, 1), middle(0.5f, 0.5f);
  box(left, {20, 20}, {300, 70}, panel);
  box(left, {30, 54}, {220, 26}, white);
  box(left, {30, 30}, {280, 16}, blue);
  box(right, {-20, 20}, {180, 70}, panel);
  for (int i = 0; i < 30; ++i) box(right, {-30 - 5.6f * float(i), 30}, {4, 30}, {1, 1, 1, i < 9 ? 0.3f : 1});
  box(top, {0, -10}, {180, 40}, panel);
  box(top, {-44, -16}, {80, 28}, blue);
  box(top, {44, -16}, {80, 28}, red);
  for (float side : {-14.f, 14.f}) {
    box(middle, {side, 0}, {10, 2}, white);
    box(middle, {0, side}, {2, 10}, white);
  }
  for (float side : {-44.f, 44.f}) {
    SceneObject& object = SceneObject::Create("Score", canvas);
    object.Add<UiRect>();
    auto& text = object.Add<Text>();
    text.text = side < 0 ? "21" : "17";
    text.fontSize = 22;
    text.alignment = Align::Center;
    place(text, top, {side, -16}, {80, 28}, white);
  }
}

}  // namespace engine::samples
