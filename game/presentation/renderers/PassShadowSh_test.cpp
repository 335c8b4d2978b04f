#include "game/presentation/renderers/PassShadowSh.h"

#include <gtest/gtest.h>

#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/testing/TestScene.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/rendering/CinderGraphicsController.h"

namespace game {
namespace {

TEST(PassShadowSh, PeopleAreAsLightAsThePlaceWhereTheyStand) {
  TestScene scene{"[]", "build/content"};
  auto& renderer = scene.Add<MeshRenderer>();
  renderer.SetMaterials({Material::Create("character")});
  const PassShadowSh::Renderers renderers{renderer.Object().Add<RendererManager>()};
  const auto light = [&] { return renderer.FirstMaterial()->Get<float>("_DirectDiffuseShadowProbe"); };

  ShadowProbesAsset data;
  data.shadowProbe = {0, 0.5f, 1};
  const PassShadowSh shadow(data, renderer.Object());
  EXPECT_EQ(light(), 0) << "nothing is known of the map yet";
  shadow.Update(renderers);
  EXPECT_EQ(light(), 1) << "it has no probes";

  ProbeSet probes;
  probes.places = {{0, 0, 0}, {100, 0, 0}, {200, 0, 0}};
  probes.probes.resize(3);
  for (std::size_t i = 0; i < 3; ++i) probes.probes[i].c[0][0] = float(i) / 2;
  scene.Add<SceneLight>().baked = probes;
  for (const auto& [x, expected] : {std::pair(0.f, 0.f), {100.f, 0.5f}, {200.f, 1.f}}) {
    renderer.Object().SetPosition({x, 0, 0});
    shadow.Update(renderers);
    EXPECT_NEAR(light(), expected, 1e-3f);
    EXPECT_NEAR(SceneLight::Current()->At({x, 0, 0}).Towards({0, 1, 0}).r, expected, 1e-3f);
    EXPECT_NEAR(renderer.FirstMaterial()->Get<float>("_IndirectSpecularShadowProbe"), 0.3f + 0.7f * expected, 1e-3f);
  }
}

}  // namespace
}  // namespace game
