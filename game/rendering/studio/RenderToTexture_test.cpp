#include "engine/testing/StoredPicture.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/data/weapons/WeaponContainer.h"
#include "game/rendering/IRenderToTextureManager.h"
#include "game/rendering/TestHall.h"

namespace game {
namespace {

struct Studio : TestHall {
  Studio() : manager(*Put("InitServices/RenderToTextureManager").Find<IRenderToTextureManager>()) {
    Window::Resize(320, 180);
    scene.Frames(2);
    scene.Log();
  }

  SceneObject& AddWeapon(const std::string& name = "S4_Rifle") {
    SceneObject& weapon = SceneObject::Create(name, rack);
    auto& renderer = weapon.Add<MeshRenderer>();
    renderer.mesh = Resources::Load<Mesh>("Shapes/Weapons/" + name);
    renderer.SetMaterials({Resources::Load<Material>("Materials/Weapon")});
    weapon.layer = Layers::Index("Shootable");
    weapon.SetLocalPosition({0, 1, 0});
    return weapon;
  }

  // The object's parent, layer, height, size and place among its siblings, and whether it is visible.
  static std::string PlaceOf(const SceneObject& object) {
    const Ref<SceneObject> parent = object.Parent();
    return (parent ? parent->name : "nowhere") + ", " + std::string(Layers::Name(object.layer)) + ", at " +
           std::to_string(object.LocalPosition().y) + ", " + std::to_string(object.LocalScale().x) + " large, behind " +
           std::to_string(object.SiblingIndex()) + (object.IsActive() ? "" : ", hidden");
  }

  static int Alpha(const Texture& picture, int x, int y) {
    return picture.Read()[4 * (std::size_t(y) * picture.Settings().width + x) + 3];
  }

  IRenderToTextureManager& manager;
  Ref<SceneObject> rack = SceneObject::Create("Rack");
  const SnapshotSettings shop{
      .offset = Resources::Load<WeaponContainer>("Weapons/S4_Rifle/S4_Rifle")->RenderingOffsets().shopOffset};
};

TEST_F(Studio, AWeaponIsShownOnNothingWhileTheSceneGoesOn) {
  rack->SetPosition({0, -20, 0});
  Clock::SetScale(0);
  scene.Frames();
  const std::vector<std::uint8_t> hall = Screen();

  SceneObject& weapon = AddWeapon();
  weapon.SetLocalScale(Vec3(0.5f));
  AddWeapon("S1_Pistol");
  const std::string place = PlaceOf(weapon);
  const Ref<Texture> picture = manager.CreateTexture(640, 320);
  manager.RenderContinuoslyTo(picture, weapon, shop);
  const SceneObject& scope = SceneObject::Create("Scope", weapon);
  manager.RenderContinuoslyTo(picture, weapon, shop);  // the weapon has a new part
  EXPECT_EQ(scope.layer, weapon.layer) << "which is seen too";
  scene.Frames(3);
  EXPECT_EQ(Alpha(*picture, 2, 2), 0);
  EXPECT_EQ(Alpha(*picture, 320, 180), 255);
  EXPECT_EQ(Screen(), hall);
  EXPECT_TRUE(manager.IsObjectUsed(weapon));

  manager.StopContinuousRender(true);
  EXPECT_EQ(PlaceOf(weapon), place);
  EXPECT_FALSE(manager.IsObjectUsed(weapon));
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(Studio, QueuedPicturesComeOneAFrameTheUrgentFirst) {
  std::string order;
  const auto add = [&](const char* name, RenderPriority priority) -> SceneObject& {
    SceneObject& weapon = AddWeapon(name);
    manager.Render(weapon, priority, 64, 32, {[&order, name](Ref<Texture>) { order += std::string(name) + " "; }},
                   shop);
    return weapon;
  };
  SceneObject& pistol = add("S1_Pistol", RenderPriority::Normal);
  add("S1_Rifle", RenderPriority::Normal);
  add("S1_Knife", RenderPriority::High);
  EXPECT_TRUE(manager.IsObjectUsed(pistol));
  for (int i = 0; i < 3; ++i) {
    scene.Frames();
    order += "| ";
  }
  EXPECT_EQ(order, "S1_Knife | S1_Pistol | S1_Rifle | ");
  EXPECT_FALSE(manager.IsObjectUsed(pistol));
}

TEST_F(Studio, PicturesHaveTheirColoursInAPaleBattle) {
  const Ref<GlobalSaturationContainer> global = GlobalSaturationContainer::Instance();
  const auto shoot = [&](float saturation) {
    global->saturation = saturation;
    const Ref<Texture> picture = manager.CreateTexture(64, 32);
    manager.RenderImmediateTo(picture, AddWeapon(), {.offset = shop.offset, .destroyObject = true});
    return picture->Read();
  };
  const std::vector<std::uint8_t> colourful = shoot(1);
  EXPECT_EQ(shoot(0.1f), colourful);
  EXPECT_FLOAT_EQ(global->saturation, 0.1f);
  scene.Frames();
  EXPECT_TRUE(rack->Children().empty());
}

TEST_F(Studio, NothingToDrawOrToDrawIntoIsTold) {
  SceneObject& weapon = AddWeapon();
  manager.RenderImmediateTo(nullptr, weapon, shop);
  const Ref<Texture> picture = manager.CreateTexture(64, 32);
  manager.RenderTo(picture, weapon, RenderPriority::Low);
  weapon.DestroyNow();
  scene.Frames();
  EXPECT_EQ(scene.Log(),
            "Log: Unable to render, render texture is null\nLog: Unable to render, target game object is null\n");
}

}  // namespace
}  // namespace game
