#include <gtest/gtest.h>

#include "engine/render/Renderer.h"
#include "engine/testing/TestScene.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/weapons/WeaponContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/rendering/IRenderToTextureManager.h"
#include "game/session/match/IMatchController.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

// What the Preloader has asked for, in order.
std::string story;

struct Weapons : Tracked, IWeaponFactory {
  Ref<IWeaponPreset> preset;
  Ref<SceneObject> Make(std::string_view name) const {
    SceneObject& weapon = preset ? SceneObject::Copy(*Resources::Load<SceneObject>("Gun")) : SceneObject::Create("");
    weapon.name = name;
    return weapon;
  }
  Ref<IWeaponPreset> GetWeaponPreset(std::string_view) override { return preset; }
  void GetWeapon(std::string_view name, WeaponVisionType, OperationPriority, Delegate<Ref<SceneObject>> done) override {
    story += std::string(name) + " ";
    done(name == "Missing" ? nullptr : Make(name));
  }
};

struct Packages : Tracked, IResourceManager {
  Tracked* Find(std::string_view, Extensions, Fits) override { return nullptr; }
  void FindPacked(std::string_view path, Extensions, Fits, std::function<void(Tracked*)> done) override {
    story += std::string(path) + " ";
    done(nullptr);
  }
};

struct Abilities : Tracked, IAbilitiesData {
  std::vector<Ref<ArmorAbility>> armor;
  std::vector<Ref<ActiveAbility>> active;
  const std::vector<Ref<ArmorAbility>>& AllArmorAbilities() const override { return armor; }
  const std::vector<Ref<ActiveAbility>>& AllActiveAbilities() const override { return active; }
  Ref<ArmorAbility> GetArmorAbilityByPresetId(std::string_view) const override { return nullptr; }
  Ref<ActiveAbility> GetActiveAbilityByPresetId(std::string_view) const override { return nullptr; }
  Ref<ActiveAbility> GetActiveAbilityByType(ActiveAbilityType) const override { return nullptr; }
};

struct Equipment : Tracked, IPlayerEquipment {
  std::array<EquippedWeaponData, 2> weapons;
  EquippedAbilityData ability{"Y"};
  Equipment() { weapons[1].ServerData.ApplyConfig({.sid = "A"}); }
  const std::array<EquippedWeaponData, 2>& MainWeapons() const override { return weapons; }
  const EquippedAbilityData& Ability() const override { return ability; }
  bool IsMainWeaponEquipped(int) const override { return false; }
  bool CanEquipWeapon(int) const override { return false; }
  bool CanEquipWeapon(const ServerWeaponContainer&) const override { return false; }
  bool TryEquipMainWeapon(int, int, std::array<int, 3>, Result) override { return false; }
  void TrySwapWeapons(Result) override {}
  void TryEquipAbility(std::string_view) override {}
  const EquippedWeaponData* WeaponByRemoteId(int) const override { return nullptr; }
  std::vector<MainWeaponModel> MainWeaponModels() const override { return {}; }
};

struct Match : Tracked, IMatchController {
  BattleMatchMaker maker;
  BattleMatchMaker& Battle() override { return maker; }
};

constexpr IServiceInitializer Services[] = {[](IIoC& ioc) {
  ioc.Register<IWeaponFactory, Weapons>();
  ioc.Register<IResourceManager, Packages>();
  ioc.Register<IAbilitiesData, Abilities>();
  ioc.Register<IPlayerEquipment, Equipment>();
  ioc.Register<IMatchController, Match>();
}};

TEST(Preloader, LoadsWhatThePlayerCarriesFirst) {
  TestScene scene(R"([{"name": "Preloader", "components": {"Preloader": {}}}])");
  story.clear();
  ControllersManager::Init();
  TheGame::SetServices(Services);
  scene.Frames(2);

  BattleMatchMaker& maker = Matches();
  maker.InviteRequest.Raise({.CurrentRoomWeapons = {"Missing", "B", "A"}, .CurrentAbilities = {"X", "Y"}});
  scene.Run(1);
  EXPECT_EQ(story,
            "A Abilities/ActiveAbilities/TPS/Y Abilities/ActiveAbilities/FPS/Y "
            "Missing B Abilities/ActiveAbilities/TPS/X Abilities/ActiveAbilities/FPS/X ");
  EXPECT_FALSE(Scenes::FindNamed("A"));

  // After a full reset there is another match controller.
  story.clear();
  TheGame::ioc().remove<IMatchController>();
  const Ref<IMatchController> match = TheGame::ioc().getClass<IMatchController>();
  Broadcaster::Raise(BattleMatchMakerCreated{*match});
  match->Battle().InviteRequest.Raise({.CurrentRoomWeapons = {"C"}});
  scene.Run(1);
  EXPECT_EQ(std::exchange(story, {}), "C ");

  MatchNewUser late;
  late.CurrentRoomWeapons = {"D"};
  late.CurrentAbilities = {"Z"};
  Broadcaster::Raise(late);
  scene.Run(1);
  EXPECT_EQ(story, "D Abilities/ActiveAbilities/TPS/Z Abilities/ActiveAbilities/FPS/Z ");
}

// Notes what it takes pictures of.
struct Studio : Tracked, IRenderToTextureManager {
  Ref<Texture> CreateTexture(int, int) override { return nullptr; }
  Ref<Texture> RenderImmediate(SceneObject&, const SnapshotSettings&) override { return nullptr; }
  void RenderImmediateTo(Ref<Texture>, SceneObject& weapon, const SnapshotSettings&) override {
    const bool isPainted = weapon.Find<MeshRenderer>()->FirstMaterial()->HasKeyword(ShaderKeywords::PAINT);
    story += weapon.name + (isPainted ? " painted, " : ", ");
  }
  void Render(SceneObject&, RenderPriority, int, int, Done, const SnapshotSettings&) override {}
  void RenderTo(Ref<Texture>, SceneObject&, RenderPriority, Done, const SnapshotSettings&) override {}
  void RenderContinuoslyTo(Ref<Texture>, SceneObject&, const SnapshotSettings&) override {}
  void StopContinuousRender(bool) override {}
  bool IsObjectUsed(const SceneObject&) const override { return false; }
  Ref<engine::Light> Light() const override { return nullptr; }
};

TEST(Preloader, ShowsTheLobbyEachGunInItsSkinOnce) {
  TestScene scene(R"([{"name": "Preloader", "components": {"Preloader": {}}}])", "build/content");
  TestScene::Put("Gun.prefab", R"({"components": {"MeshRenderer": {"materials": ["Materials/Weapon"]},
                                                  "RendererManager": {}}})");
  ControllersManager::Init();
  TheGame::SetServices(Services);
  Studio studio;
  ControllersManager::Instance().AddController(studio);
  scene.Frames(2);
  auto& weapons = dynamic_cast<Weapons&>(*TheGame::ioc().getClass<IWeaponFactory>());
  weapons.preset = Resources::Load<WeaponContainer>("Weapons/S4_Rifle/S4_Rifle");
  auto& equipment = dynamic_cast<Equipment&>(game::Equipment());
  const auto shown = [] {
    story.clear();
    Broadcaster::Raise(PlayerUpdatedByServer{});
    return story;
  };
  EXPECT_EQ(shown(), "A A, ");
  EXPECT_EQ(shown(), "");
  equipment.weapons[1].SkinId = "Ember";
  EXPECT_EQ(shown(), "A A painted, ");
}

}  // namespace
}  // namespace game
