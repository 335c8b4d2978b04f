#include <gtest/gtest.h>

#include <set>

#include "engine/assets/Package.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/testing/TestScene.h"
#include "game/data/weapons/WeaponContainer.h"
#include "game/data/weapons/WeaponSkinContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "game/rendering/IRenderToTextureManager.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

struct WeaponPaint : testing::Test {
  WeaponPaint() {
    ControllersManager::Init();
    TheGame::SetServices(ServiceInitializers);
  }
  void Paint(std::string_view skinId) { TryPaintWeaponGameObject(preset->SkinContainer(), *weapon, skinId); }

  TestScene scene{"[]", "build/content"};
  const std::shared_ptr<Package> package = Package::Open("build/content/streaming/bundles/high/default/weapons.zip");
  const Ref<WeaponContainer> preset = Resources::Load<WeaponContainer>("Weapons/S4_Rifle/S4_Rifle");
  const Ref<SceneObject> weapon = SceneObject::Copy(*package->Load<SceneObject>("Weapons/S4_Rifle/S4_Rifle_SHP"));
};

TEST_F(WeaponPaint, EverySkinIsSeenAndComesOffAgain) {
  Window::Open(Output::Memory);
  Rendering::SetPipeline(Resources::Load<RenderPipelineAsset>("Pipeline/Cinder"));
  SceneObject::Copy(*Resources::Load<SceneObject>("InitServices/RenderToTextureManager"));
  scene.Frames(2);
  const auto studio = FindController<IRenderToTextureManager>();
  const auto pictureWith = [&](const std::string& skinId) {
    Paint(skinId);
    const Ref<Texture> picture = studio->CreateTexture(320, 160);
    studio->RenderImmediateTo(picture, *weapon, {.offset = preset->RenderingOffsets().shopOffset});
    return picture->Read();
  };

  const std::vector<std::uint8_t> ownLook = pictureWith("");
  std::set<std::vector<std::uint8_t>> looks;
  const std::vector<SkinData> skins = preset->SkinContainer()->All();
  for (const SkinData& skin : skins) {
    const std::vector<std::uint8_t> look = pictureWith(skin.skinId);
    EXPECT_TRUE(looks.insert(look).second) << skin.skinId << " looks like another one";
    EXPECT_EQ(pictureWith(skin.skinId), look) << skin.skinId << ", painted twice";
    EXPECT_EQ(pictureWith("Unknown"), ownLook) << "after " << skin.skinId;
  }
  EXPECT_EQ(looks.size(), 7u);
  EXPECT_EQ(scene.Errors(), "");
}

TEST_F(WeaponPaint, SomePartsKeepTheirLook) {
  TestScene::Put("Gun.prefab", R"({ "children": [
      { "name": "Barrel", "components": { "MeshRenderer": { "materials": ["Materials/Weapon"] }, "RendererManager": {} } },
      { "name": "Flash", "components": { "MeshRenderer": { "materials": ["Materials/Weapon"] },
                                         "RendererManager": { "m_IgnoreSkinning": true } } },
      { "name": "Scope", "components": { "MeshRenderer": { "materials": ["Materials/Weapon"] }, "RendererManager": {} } }
    ] })");
  SceneObject& gun = SceneObject::Copy(*Resources::Load<SceneObject>("Gun"));
  gun.FindChild("Scope")->SetActive(false);
  TryPaintWeaponGameObject(preset->SkinContainer(), gun, "Ember");
  std::string painted;
  for (const Ref<MeshRenderer>& part : gun.FindAllInChildren<MeshRenderer>(Which::All)) {
    if (part->FirstMaterial()->HasKeyword(ShaderKeywords::PAINT)) painted += part->Object().name + " ";
  }
  EXPECT_EQ(painted, "Barrel ");
}

TEST_F(WeaponPaint, WithoutSkinsNothingChanges) {
  const Ref<RendererManager> renderer = weapon->FindInChildren<RendererManager>();
  Paint("Ember");
  TryPaintWeaponGameObject(nullptr, *weapon, "");
  EXPECT_EQ(scene.Errors(), "");
  WeaponSkinContainer none;
  none.name = "Bow_Skins";
  TryPaintWeaponGameObject(none, *weapon, "");
  EXPECT_EQ(scene.Errors(), "Error: Bow_Skins doesn't have any skins\n");
  EXPECT_TRUE(renderer->Renderer().FirstMaterial()->HasKeyword(ShaderKeywords::PAINT));
}

}  // namespace
}  // namespace game
