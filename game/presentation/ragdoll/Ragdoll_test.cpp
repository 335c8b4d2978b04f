#include "engine/core/Bytes.h"
#include "engine/physics/Body.h"
#include "engine/render/Renderer.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/ragdoll/RagdollController.h"
#include "game/presentation/ragdoll/RagdollPool.h"
#include "game/presentation/ragdoll/RagdollSkeleton.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/presentation/renderers/RenderersCollection.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct RagdollTest : testing::Test {
  RagdollTest() {
    for (const Ref<TestPlayer>& player : {battle.me, battle.opponent}) player->Instantiated.Raise({});
    battle.scene.Frames(3);
    battle.scene.Errors();
  }

  // The local player kills `victim`. The report of the death comes a third of a second later.
  void Kill(TestPlayer& victim, KillData push) {
    const PlayerWasKilledEventData kill{.Killer = battle.me, .Victim = victim, .KillData = push};
    victim.LocalPlayerKilledSomebody.Raise(kill);
    battle.scene.Frames(20);
    victim.PlayerWasKilled.Raise(kill);
  }
  Ref<RagdollController> Fallen(const TestPlayer& player) {
    return RagdollPool::Instance().GetSpawnedRagdollBy(player);
  }
  Vec3 Head(const TestPlayer& player) { return Fallen(player)->Info()->headBone->Position(); }

  TestBattle battle{R"("RenderersCollection": {}, "PlayerRagdollCreater": {"_ragdollPrefab": "template:People/Ragdoll"},
                       "RagdollOnKill": {}, "RuntimePlayerSkinController": {"m_TPVRoot": "BattleCharacter/Body",
                       "_headBone": "BattleCharacter/Body/Rig/Root/Pelvis/Spine/Chest/Neck/Head",
                       "playerAnimator": "BattleCharacter/Body"})"};
};

TEST_F(RagdollTest, TheDeadFallWhereTheyStoodAndLieStill) {
  EXPECT_FALSE(Fallen(*battle.opponent));
  const CharacterInfoModel& living = *battle.opponent->CharacterInfo();
  const Vec3 stood = living.headBone->Position();
  const KillData push{.direction = {0, 0, 100}};
  battle.opponent->LocalPlayerKilledSomebody.Raise({.Killer = battle.me, .Victim = battle.opponent, .KillData = push});
  ASSERT_TRUE(Fallen(*battle.opponent));
  const std::vector<Ref<SceneObject>>& fallen = Fallen(*battle.opponent)->Info()->targetBones;
  for (std::size_t bone = 0; bone < fallen.size(); ++bone)
    EXPECT_LT(glm::distance(fallen[bone]->Position(), living.targetBones[bone]->Position()), 0.01f) << "as he stood";
  Kill(*battle.opponent, push);
  EXPECT_LT(glm::distance(Head(*battle.opponent), stood), 1.2f);

  battle.scene.Run(6);
  const Vec3 lies = Head(*battle.opponent);
  EXPECT_LT(lies.y, 0.4f);
  EXPECT_GT(lies.y, 0);
  EXPECT_GT(lies.z, stood.z);
  EXPECT_LT(glm::distance(lies, stood), 5);
  battle.scene.Run(1);
  EXPECT_EQ(Head(*battle.opponent), lies);

  const auto isDrawn = [&] {
    const auto& renderers = battle.opponent->Object().Find<RenderersCollection>()->Renderers();
    return std::ranges::all_of(renderers, [](const auto& renderer) { return renderer->Renderer().IsEnabled(); });
  };
  EXPECT_FALSE(isDrawn());
  battle.opponent->RemotePlayerRespawned.Raise(*battle.opponent);
  EXPECT_FALSE(Fallen(*battle.opponent));
  EXPECT_TRUE(isDrawn());
  Kill(*battle.opponent, {});
  EXPECT_TRUE(Fallen(*battle.opponent) && !isDrawn()) << "and falls in his next life, too";
  battle.scene.Run(3);
  EXPECT_LT(Head(*battle.opponent).y, 0.4f) << "also if nothing pushes him";
  EXPECT_EQ(battle.scene.Errors(), "");
}

TEST_F(RagdollTest, AGrenadeThrowsTheDeadFurtherThanAShot) {
  const auto flown = [&](WeaponSlotType by) {
    battle.opponent->LocalPlayerKilledSomebody.Raise(
        {.Killer = battle.me, .Victim = battle.opponent, .WeaponSlotType = by, .KillData = {.direction = {0, 0, 100}}});
    battle.scene.Run(0.5);
    const float way = Head(*battle.opponent).z - battle.opponent->Object().Position().z;
    battle.opponent->RemotePlayerRespawned.Raise(*battle.opponent);
    return way;
  };
  const float byGrenade = flown(WeaponSlotType::Ability), byShot = flown(WeaponSlotType::MainPrimary);
  EXPECT_GT(byGrenade, byShot + 1);
}

TEST_F(RagdollTest, TheDeadWearWhatTheyWore) {
  ByteWriter clothes;
  PlayerAppearance{"HelmetF1", "HeadF3", "BodyF3", BodyType::HumanFemale}.Write(clothes);
  battle.room.other.Call(battle.opponent->View()->netId, To::OthersKept, "SendSkinConfigurationRPC",
                         {clothes.Payload()});
  battle.scene.Frames(20);
  Kill(*battle.opponent, {.direction = {0, 0, 100}});
  std::string worn;
  for (const Ref<Renderer>& part : Fallen(*battle.opponent)->Object().FindAllInChildren<Renderer>())
    worn += part->Object().name + " ";
  EXPECT_NE(worn.find("BodyF3"), std::string::npos) << worn;

  const Ref<SceneObject> fallen = Fallen(*battle.opponent)->Object();
  battle.opponent->Object().DestroyNow();
  battle.scene.Frames();
  EXPECT_FALSE(fallen) << "who leaves doesn't stay there";
}

// One's own body falls whole even if the hands of the character, which nobody sees, are far from their place.
TEST_F(RagdollTest, OneselfFallsWhole) {
  const auto hands = [](const CharacterInfoModel& rig) {
    std::vector<Ref<SceneObject>> hands = rig.AllBones();
    std::erase_if(hands, [](const auto& bone) { return !bone->name.starts_with("Hand"); });
    return hands;
  };
  for (const Ref<SceneObject>& hand : hands(*battle.me->CharacterInfo())) hand->SetLocalPosition({1, 0, 0});
  Kill(*battle.me, {.direction = {0, 0, 100}});
  for (const Ref<SceneObject>& hand : hands(*Fallen(*battle.me)->Info()))
    EXPECT_LT(glm::length(hand->LocalPosition()), 0.3f) << hand->name;
}

}  // namespace
}  // namespace game
