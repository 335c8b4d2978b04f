// How players look, apart from their movements.
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Pipeline.h"
#include "game/abilities/radar/RadarInstance.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/IPlayerEffectController.h"
#include "game/presentation/decals/DecalController.h"
#include "game/presentation/outline/OutlineStateData.h"
#include "game/presentation/ragdoll/RagdollController.h"
#include "game/presentation/ragdoll/RagdollPool.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/presentation/renderers/RenderersCollection.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/rendering/GraphicsManager.h"
#include "game/rendering/IDecalsController.h"
#include "game/rendering/ISubResolutionRendering.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

// The scene for these tests: a battle with me, a mate and an opponent, whose characters get the
// components listed below. The helpers read the material that is really drawn, so a test sees the
// result of all components together and not the state of one.
struct PlayerLook : testing::Test {
  Material& Body(const TestPlayer& player) { return Body(player.Object()); }
  Material& Body(const SceneObject& person) {
    // Takes the first renderer whose name starts with "BodyM". Someone who wears another kind of
    // body, or none yet, ends in the exception, which fails the test with a message.
    for (const Ref<RendererManager>& renderer : person.Find<RenderersCollection>()->Renderers())
      if (renderer->Object().name.starts_with("BodyM")) return *renderer->Renderer().DrawnMaterials().front();
    throw std::runtime_error("nobody is dressed");
  }
  static Color Of(const Material& material, const char* name) {
    const auto value = material.Get<Vec4>(name);
    return {value.x, value.y, value.z, value.w};
  }

  TestBattle battle{
      R"("RenderersCollection": {}, "RadarInstance": {}, "PlayerOutlineController": {"m_StateData": "Data/OutlineStateData"},
      "PlayerEffectController": {}, "PlayerDecalsController": {"noDamageDecal": "template:Effects/HitProtected"},
      "PlayerRagdollCreater": {"_ragdollPrefab": "template:People/Ragdoll"}, "RagdollOnKill": {},
      "PlayerPortalController": {"_preset": "Data/Portals/Death", "_respawnPreset": "Data/Portals/Respawn",
        "_portalBlueDeathPrefab": "template:Effects/PortalBlueDeath", "_portalRedDeathPrefab": "template:Effects/PortalRedDeath",
        "_portalBlueRespawnPrefab": "template:Effects/PortalBlueRespawn",
        "_portalRedRespawnPrefab": "template:Effects/PortalRedRespawn"},
      "RuntimePlayerSkinController": {"m_TPVRoot": "BattleCharacter/Body",
        "_headBone": "BattleCharacter/Body/Rig/Root/Pelvis/Spine/Chest/Neck/Head", "playerAnimator": "BattleCharacter/Body",
        "_abilitySkinsContainer": "Data/AbilitySkinsContainer"})"};
  TestPlayer& eve = *battle.opponent;
  // The same asset that the outline component is given above, so the expected colours follow the
  // data when somebody tunes it.
  const OutlineStateData& data = *Resources::Load<OutlineStateData>("Data/OutlineStateData");
};

TEST_F(PlayerLook, TellsFriendFromEnemyAndWhoIsProtected) {
  // Compares red with blue instead of naming exact colours, so that the palette may change as long
  // as the sides can be told apart.
  const auto isRed = [](const Color& color) { return color.r > color.b; };
  for (const char* color : {"_EdgeColorNear", "_EdgeColorFar", "_StrokesColor"}) {
    EXPECT_TRUE(isRed(Of(Body(eve), color))) << color;
    EXPECT_FALSE(isRed(Of(Body(*battle.mate), color))) << color;
  }
  eve.eChangeOutline.Raise(OutlineStates::NoDamage);
  EXPECT_EQ(Of(Body(eve), "_StrokesColor"), data.m_NoDamageColor);
  // A copy, so that the loops below don't depend on the collection's own list while they switch
  // its renderers off and on.
  const std::vector<Ref<RendererManager>> worn = battle.mate->Object().Find<RenderersCollection>()->Renderers();
  for (const Ref<RendererManager>& part : worn) part->Enable(false);
  // Raised while all his renderers are off. The colour must reach them nevertheless once they are
  // on again.
  battle.mate->eChangeOutline.Raise(OutlineStates::NoDamage);
  for (const Ref<RendererManager>& part : worn) part->Enable(true);
  EXPECT_EQ(Of(Body(*battle.mate), "_StrokesColor"), data.m_NoDamageColor) << "also what one puts on later";
  // Changing sides may replace the edge colours only; the strokes must go on showing the
  // protection that began before.
  eve.eChangeTagPlayer.Raise(false);  // she changes sides meanwhile
  EXPECT_EQ(Of(Body(eve), "_EdgeColorFar"), data.m_FriendOutlineColorFar);
  EXPECT_EQ(Of(Body(eve), "_StrokesColor"), data.m_NoDamageColor);
  eve.eChangeOutline.Raise(OutlineStates::None);
  EXPECT_FALSE(Body(eve).HasPass("Outline") || Body(eve).HasKeyword("_STROKES_ON"));
}

TEST_F(PlayerLook, WhoIsProtectedSeesItOnHisArms) {
  auto& arm = SceneObject::Create("Arm", battle.me->Object()).Add<MeshRenderer>();
  arm.SetMaterials({Material::Create("character")});
  // Group 0 is FirstPersone. The manager has no setter for it, so the test writes the field as a
  // prefab would.
  ASSERT_TRUE(SetField(arm.Object().Add<RendererManager>(), "_rendererGroup", "0"));
  // The order matters: Default comes second and has to take away the keyword that NoDamage has
  // set.
  for (const OutlineStates state : {OutlineStates::NoDamage, OutlineStates::Default}) {
    battle.me->eChangeOutline.Raise(state);
    EXPECT_EQ(arm.FirstMaterial()->HasKeyword("_STROKES_ON"), state == OutlineStates::NoDamage);
  }
}

TEST_F(PlayerLook, TheDebugPanelsColoursCountAtOnce) {
  // The flag lives in the loaded asset, which the test otherwise only reads, hence the cast.
  const_cast<OutlineStateData&>(data).m_UseSRDebugger = true;
  SRDebuggerProxyData& tuned = OutlineStateData::SRDebuggerProxy();
  tuned.OutlineColorFriendDebug = {1, 0, 1, 1};
  tuned.Save();
  // No frame runs between Save and this check, so saving itself must recolour the outline.
  EXPECT_EQ(Of(Body(*battle.mate), "_EdgeColorNear"), (Color{1, 0, 1, 1}));
  // Wiped in memory first, so that the colour can come back only from what Save has stored.
  tuned.OutlineColorFriendDebug = {};
  tuned.TryLoad();
  EXPECT_EQ(tuned.OutlineColorFriendDebug, (Color{1, 0, 1, 1})) << "the device remembers it";
}

TEST_F(PlayerLook, EffectsAreSeenByWhoeverTheyAreMeantFor) {
  auto& effects = *battle.me->PlayerEffectController();
  effects.ShowEffect(EffectType::Heal, EffectShowMode::Myself);
  // Myself calls the handler directly, so the room must not hear of it.
  EXPECT_EQ(battle.room.Heard().find("ShowEffectRPC"), std::string::npos);
  effects.ShowEffect(EffectType::Heal, EffectShowMode::Others);
  effects.StopEffect(EffectType::Heal);
  // Read once and kept, since both checks need the same text. The 0 in brackets is
  // EffectType::Heal, the first of the enum.
  const std::string heard = battle.room.Heard();
  EXPECT_NE(heard.find("ShowEffectRPC (0)"), std::string::npos) << heard;
  EXPECT_NE(heard.find("StopEffectRPC (0)"), std::string::npos) << heard;
}

TEST_F(PlayerLook, EffectsEndAndComeAgain) {
  SceneObject::Copy(*Resources::Load<SceneObject>("People/Effects"), {.parent = eve.Object()});
  auto& effects = *eve.PlayerEffectController();
  // The effects were put under her only now, so the controller has to gather its list again;
  // without this call it wouldn't know them and nothing would play.
  dynamic_cast<PlayerComponent&>(effects).OnPlayerInitialized();
  const int id = eve.View()->netId;
  const auto all = eve.Object().FindAllInChildren<PlayerEffectModel>();
  // The second round starts from what a stop has left behind, such as a fade that stands at 0, and
  // must look like the first.
  for (const char* time : {"first", "second"}) {
    for (const bool isShown : {true, false}) {
      for (const Ref<PlayerEffectModel>& effect : all) {
        const auto type = static_cast<std::uint8_t>(effect->Type());
        // Comes from the other client by the handler's name, so renaming a handler breaks this
        // test. The type travels as one byte.
        battle.room.other.Call(id, To::Others, isShown ? "ShowEffectRPC" : "StopEffectRPC", {type});
      }
      // A tenth of a second is enough to see an effect begin. Three seconds let the last particles
      // die and the fade run out, which takes half a second at its default speed of 2.
      battle.scene.Run(isShown ? 0.1 : 3);
      for (const Ref<PlayerEffectModel>& effect : all) {
        const ParticleSystem& particles = *effect->Object().FindInChildren<ParticleSystem>();
        // Shown means both: particles are playing and the fade is above 0. Ended needs only one of
        // them to be over.
        EXPECT_EQ(particles.IsPlaying() && particles.custom.x > 0, isShown)
            << effect->Object().name << ", the " << time << " time";
      }
    }
  }
  // Started on the models themselves this time, because the point is the end: the death event
  // alone has to stop them all, without any call from the room.
  for (const Ref<PlayerEffectModel>& effect : all) effect->Play();
  battle.scene.Run(0.1);
  eve.PlayerWasKilled.Raise({.Killer = battle.me, .Victim = eve});
  battle.scene.Run(3);
  for (const Ref<PlayerEffectModel>& effect : all)
    EXPECT_FALSE(effect->Object().FindInChildren<ParticleSystem>()->IsPlaying()) << effect->Object().name;
}

TEST_F(PlayerLook, ShotsGlanceOffTheProtected) {
  const SceneObject& hit = *Resources::Load<SceneObject>("Effects/HitEnemy");
  IDecalsController& marks = *eve.Object().Find<IDecalsController>();
  // The same shot each time, so that only her protection can make the difference between the two
  // marks.
  const auto mark = [&] { return marks.CreateDecal({0, 1, 10}, {0, 0, -1}, eve.Object(), hit, {0, 0, 1}); };
  EXPECT_EQ(mark()->Object().name, "HitEnemy");
  eve.eChangeOutline.Raise(OutlineStates::NoDamage);
  const Ref<DecalController> glanced = mark();
  EXPECT_EQ(glanced->Object().name, "HitProtected");
  // Within about eight degrees of straight back along z, as the cosine of 8 degrees is roughly
  // 0.99.
  EXPECT_LT(glanced->Object().Forward().z, -0.99f);
  battle.scene.Run(1.5);
  // Either is fine after its time: the mark may be destroyed, which empties the reference, or just
  // be switched off for its next use.
  EXPECT_FALSE(glanced && glanced->Object().IsActive());
}

TEST_F(PlayerLook, TheDeadGoThroughAPortalAndComeBackThroughAnother) {
  eve.Instantiated.Raise({});
  battle.scene.Frames(3);
  // Counts only active roots, so a portal that is kept switched off for later counts as closed.
  const auto portals = [](const char* name) {
    int open = 0;
    for (const SceneObject* root : Scenes::Roots()) open += root->name == name && root->IsActive();
    return open;
  };
  const auto isBelowHer = [&](const char* portal) {
    // Her position with the height set to 0: if she stands at (3, 2, 5), the portal has to be less
    // than 1 away from (3, 0, 5).
    return glm::distance(Scenes::FindNamed(portal)->Position(), eve.Object().Position() * Vec3(1, 0, 1)) < 1;
  };
  const PlayerWasKilledEventData kill{.Killer = battle.me, .Victim = eve, .KillData = {{0, 0, 50}}};
  // A kill of mine raises both events, somebody else's only the second. Each way must open exactly
  // one portal.
  for (const bool byMe : {true, false}) {
    if (byMe) eve.LocalPlayerKilledSomebody.Raise(kill);
    eve.PlayerWasKilled.Raise(kill);
    battle.scene.Run(0.5);
    ASSERT_EQ(portals("PortalRedDeath"), 1);
    EXPECT_TRUE(isBelowHer("PortalRedDeath"));
    battle.scene.Run(4);
    EXPECT_EQ(portals("PortalRedDeath"), 0);
    // Above 1 the ragdoll's body counts as wholly dissolved here, so it must have got there by the
    // time the portal has closed.
    EXPECT_GT(Body(RagdollPool::Instance().GetSpawnedRagdollBy(eve)->Object()).Get<float>("_Dissolve"), 1)
        << "nothing of her stays";

    eve.RemotePlayerRespawned.Raise(eve);
    battle.scene.Frames(2);
    // Right after coming back she is still more than half dissolved; two seconds later the value
    // must be exactly 0 and the outline back.
    EXPECT_GT(Body(eve).Get<float>("_Dissolve"), 0.5f);
    ASSERT_EQ(portals("PortalRedRespawn"), 1);
    battle.scene.Run(2);
    EXPECT_TRUE(isBelowHer("PortalRedRespawn"));
    EXPECT_EQ(Body(eve).Get<float>("_Dissolve"), 0);
    EXPECT_TRUE(Body(eve).HasPass("Outline"));
    // Gives the respawn portal time to close, or the next round would count it along with its own.
    battle.scene.Run(4);
  }
  battle.mate->Instantiated.Raise({});
  battle.scene.Frames(3);
  battle.mate->PlayerWasKilled.Raise({.Killer = eve, .Victim = battle.mate});
  battle.scene.Run(0.5);
  EXPECT_EQ(portals("PortalBlueDeath"), 1) << "friends go through another one";
  battle.mate->RemotePlayerRespawned.Raise(*battle.mate);
  battle.scene.Frames(2);
  EXPECT_EQ(portals("PortalBlueRespawn"), 1) << "and come back through another one";

  battle.me->Instantiated.Raise({});
  for (const char* time : {"first", "second"}) {
    // Waits first, because the mate's blue death portal, and in the second round my own, would
    // otherwise be counted too.
    battle.scene.Run(4);
    battle.me->PlayerWasKilled.Raise({.Killer = eve, .Victim = battle.me});
    battle.scene.Run(0.5);
    EXPECT_EQ(portals("PortalBlueDeath"), 1) << "so does one's own body, the " << time << " time";
    battle.me->LocalPlayerRespawned.Raise(*battle.me);
  }
}

TEST_F(PlayerLook, WhoIsScannedIsSeenThroughWalls) {
  // Feeds the radar component the bytes of a state, as if they had been received, and lets two
  // frames pass before it looks at her body.
  const auto isSeenThrough = [&](bool isMarked) {
    ByteWriter state;
    state.Put(isMarked);
    ByteReader told(state.Written());
    eve.Object().Find<RadarInstance>()->ReadState(told);
    battle.scene.Frames(2);
    return Body(eve).HasKeyword("_SHOWTHROUGHWALLS_ON");
  };
  EXPECT_FALSE(isSeenThrough(true)) << "who is in sight is seen anyway";
  // Out of sight from here to the end, so the mark alone decides in the checks that follow.
  eve.isVisible = false;
  EXPECT_TRUE(isSeenThrough(true));
  EXPECT_FALSE(isSeenThrough(false));

  auto& gun = SceneObject::Create("Gun", eve.Object()).Add<MeshRenderer>();
  gun.SetMaterials({Material::Create("character")});
  gun.Object().Add<RendererManager>();
  for (const bool isMarked : {true, false}) {
    gun.Object().SetActive(false);
    // Called for its effect; the result is of no use here. The mark changes while the gun is
    // inactive, and the gun must have caught up as soon as it is active again.
    isSeenThrough(isMarked);
    gun.Object().SetActive(true);
    EXPECT_EQ(gun.FirstMaterial()->HasKeyword("_SHOWTHROUGHWALLS_ON"), isMarked) << "like a gun that she draws later";
  }
}

TEST_F(PlayerLook, WhatComesToHimMeanwhileAppearsWithHimAndStaysAsItIs) {
  battle.scene.Frames(3);
  eve.RemotePlayerRespawned.Raise(eve);
  battle.scene.Frames(3);
  // Arrives in the middle of the dissolve. The new body must join in at the current value, hence
  // the check for more than 0.5 below, instead of standing there complete.
  eve.SkinController()->SendCurrentConfiguration({"", "HeadM1", "BodyM2", BodyType::HumanMale});
  battle.scene.Frames(2);
  EXPECT_GT(Body(eve).Get<float>("_Dissolve"), 0.5f);
  battle.scene.Run(2);
  EXPECT_EQ(Body(eve).Get<float>("_Dissolve"), 0);
  // The end of the dissolve must leave alone what the new skin brought along: its colour and its
  // paint keyword.
  EXPECT_EQ(Of(Body(eve), "_Color"), (Color{1, 1, 1, 1}));
  EXPECT_TRUE(Body(eve).HasKeyword("_CUSTOMIZATION_PAINT"));
}

TEST_F(PlayerLook, WhoHidesAsHeComesBackStaysHidden) {
  battle.scene.Frames(3);
  eve.RemotePlayerRespawned.Raise(eve);
  battle.scene.Frames(3);
  // Hides while the respawn is still running. When that ends it must not give back the visible
  // material, which the alpha two seconds later would show.
  eve.InvisibilityChanged.Raise(true);
  eve.SkinController()->SetMaterialForSkin(AbilitySkinType::Invisibility, false);
  battle.scene.Run(2);
  EXPECT_LT(Body(eve).Get<float>("_Alpha"), 0.5f);
}

TEST_F(PlayerLook, WhoIsHitSeesRedAtTheEdges) {
  battle.scene.Frames(3);
  const auto picture = battle.me->CameraInfo()->mainCamera->Object().Find<ISubResolutionRendering>();
  // Kept for the end, where the value must come back to exactly this and not just near it.
  const float usual = picture->Vignetting();
  for (int hits = 0; hits < 5; ++hits) {
    battle.me->LocalPlayerGetsDamage.Raise({});
    battle.scene.Run(0.1);
    // Checked after each of five hits, a tenth of a second apart: a new hit must not start again
    // from the usual value while the last one still shows.
    EXPECT_GT(picture->Vignetting(), 1.5f) << "it doesn't flicker";
  }
  EXPECT_GT(picture->VignettingColor().r, 2 * picture->VignettingColor().g);
  battle.scene.Run(1);
  EXPECT_EQ(picture->Vignetting(), usual);
}

TEST_F(PlayerLook, AnExplosionCloseBeforeOnesEyesGlares) {
  Rendering::SetQualityLevel(1);
  SceneObject::Copy(*Resources::Load<SceneObject>("InitServices/GraphicsManager"));
  battle.me->Object().SetPosition({0, 0, -30});
  battle.scene.Frames(3);
  const SceneObject& eye = battle.me->CameraInfo()->mainCamera->Object();
  const Material& screen = *SubResolutionContainer::Instance()->blitMaterial;
  // Gives the bloom shortly after the explosion divided by the bloom a second later, when it has
  // calmed down. So 1 means no glare, and the test needn't know the usual strength. The way is in
  // the eye's own axes: (0, 0, 5) is 5 ahead, wherever the camera looks.
  const auto glare = [&](Vec3 way, float metres) {
    GraphicsManager::Glare(eye.Position() + eye.Rotation() * way, metres);
    battle.scene.Run(0.1);
    const float strength = screen.Get<float>("_BloomIntensity");
    battle.scene.Run(1);
    return strength / screen.Get<float>("_BloomIntensity");
  };
  // The one case that glares; each of the next three changes a single thing about it: the side,
  // the distance or the size.
  EXPECT_GT(glare({0, 0, 5}, 3), 2);
  EXPECT_EQ(glare({0, 0, -5}, 3), 1) << "behind";
  EXPECT_EQ(glare({0, 0, 50}, 3), 1) << "far away";
  EXPECT_EQ(glare({0, 0, 5}, 0.5f), 1) << "a small one";
}

TEST_F(PlayerLook, TheWorldLosesItsColourWithOnesHealth) {
  const Ref<GlobalSaturationContainer> world = GlobalSaturationContainer::Instance();
  battle.scene.Frames(3);
  battle.me->health.hp = 0;
  battle.me->PlayerHealthUpdated.Raise(true);
  battle.scene.Run(1);
  // Expected from the curve's own value at no health, so the curve can be tuned without touching
  // the test.
  EXPECT_FLOAT_EQ(world->saturation, DamageEffectsContainer::Instance()->desaturationCurve.At(0));
  battle.me->LocalPlayerBecomesDead.Raise({});
  battle.scene.Run(3);
  EXPECT_FLOAT_EQ(world->saturation, DamageEffectsContainer::Instance()->killerSaturation) << "one watches the killer";
  battle.me->LocalPlayerRespawned.Raise(*battle.me);
  // No frame runs in between: the colour has to be back at once and not fade in.
  EXPECT_EQ(world->saturation, 1);
  for (const int health : {700, 100}) {
    battle.me->health.hp = health;
    battle.me->PlayerHealthUpdated.Raise(true);
    battle.scene.Run(1);
    // The 500 only tells the two cases apart, 700 with full colour and 100 with less. It doesn't
    // pin down where the loss begins.
    EXPECT_EQ(world->saturation < 1, health < 500) << "of 1000";
  }
  // Health is still 100 here, so the world is pale when the camera goes. Its removal has to
  // restore the value, as no respawn will.
  battle.me->CameraInfo()->Object().DestroyNow();
  EXPECT_EQ(world->saturation, 1) << "who leaves like that finds the lobby as it was";
}

}  // namespace
}  // namespace game
