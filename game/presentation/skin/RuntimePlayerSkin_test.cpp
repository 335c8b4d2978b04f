#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/presentation/TestPerson.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "tests/TestPlayer.h"
#include "tests/TestRoom.h"

namespace game {

// Somebody who walks about in the lobby.
struct TestWalker : TestCharacter<IPlayerController> {
  void Begin() { StartRoutine(SetUp()); }
  Routine SetUp() {
    co_await PlayerComponent::InitializeAll(Object());
    TrySetInited();
  }
};
static const Registered<TestWalker> registered;

namespace {

// The local player, and somebody else in the same room.
struct SkinsInARoom : SkinTest {
  SkinsInARoom() {
    TestScene::Put("Walker.prefab", R"({ "template": "People/Character", "components": {
        "NetObject": {}, "TestWalker": {}, "RuntimePlayerSkinController": { "m_TPVRoot": "Body",
            "_headBone": "Body/Rig/Root/Pelvis/Spine/Chest/Neck/Head", "playerAnimator": "Body" } } })");
    NetObject::FindTemplate() = [](std::string_view name) { return Resources::Load<SceneObject>(name); };
    EXPECT_TRUE(Profile().Restore(R"({ "id": "1", "pbi": { "st": 0,
        "sk": { "mh": "HeadM2", "mb": "BodyM2", "mhl": "HelmetM2", "fh": "", "fb": "", "fhl": "" } },
        "m": {}, "w0": {}, "w1": {}, "pp": [], "di": {}, "r": {}, "wl": [] })"));
  }

  static Bytes Written(const PlayerAppearance& appearance) {
    ByteWriter writer;
    appearance.Write(writer);
    return writer.Payload();
  }
  static std::string Worn(const SceneObject& who) {
    const PlayerAppearance* worn = who.Find<RuntimePlayerSkinController>()->Configuration();
    return worn ? worn->HelmetId + " " + worn->HeadId + " " + worn->BodyId : "nothing";
  }

  TestRoom room{scene};
};

TEST_F(SkinsInARoom, MineIsTheProfilesAndTheOthersAreTold) {
  const Ref<SceneObject> me = NetObject::Create("Walker", Vec3(0), Quat(1, 0, 0, 0));
  EXPECT_EQ(Worn(*me), "nothing");
  me->Find<RuntimePlayerSkinController>()->SendCurrentConfiguration();  // too early, which does no harm
  me->Find<TestWalker>()->Begin();
  scene.Frames(8);
  EXPECT_EQ(Worn(*me), "HelmetM2 HeadM2 BodyM2");
  EXPECT_TRUE(me->FindChild("Body/BodyM2_Near"));
  EXPECT_NE(room.other.Heard().find("SendSkinConfigurationRPC"), std::string::npos);

  TestPeer late;
  late.Enter(Enter::Join, TestRoom::Name, "Bob");
  scene.Frames(8);
  EXPECT_NE(late.Heard().find("SendSkinConfigurationRPC"), std::string::npos);
}

TEST_F(SkinsInARoom, OthersWearWhatTheirOwnersSay) {
  constexpr int TheirId = 200001;
  room.other.Spawn({TheirId}, false, "Walker");
  room.other.Call(TheirId, To::OthersKept, "SendSkinConfigurationRPC",
                  {Written({"HelmetF1", "HeadF3", "BodyF3", BodyType::HumanFemale})});
  scene.Frames(8);
  const SceneObject& them = NetObject::Find(TheirId)->Object();
  EXPECT_EQ(Worn(them), "nothing") << "not before it is ready";
  them.Find<TestWalker>()->Begin();
  scene.Frames(8);
  EXPECT_EQ(Worn(them), "HelmetF1 HeadF3 BodyF3");
  EXPECT_TRUE(them.FindChild("Body/BodyF3_Near"));

  room.other.Call(TheirId, To::Others, "SendSkinConfigurationRPC", {Bytes{200, 1, 2}});
  scene.Frames(8);
  EXPECT_EQ(Worn(them), "HelmetF1 HeadF3 BodyF3");
  them.Find<RuntimePlayerSkinController>()->SetBodyPart(BodyPart::Body, "BodyF1");
  EXPECT_EQ(Worn(them), "HelmetF1 HeadF3 BodyF3") << "only its owner changes it";
}

TEST_F(SkinsInARoom, NobodyIsInvisibleByTheirClothes) {
  int id = 200000;
  for (const BodyType body : {BodyType::Unknown, BodyType::HumanFemale}) {
    room.other.Spawn({++id}, false, "Walker");
    room.other.Call(id, To::OthersKept, "SendSkinConfigurationRPC", {Written({"", "", "", body})});
    scene.Frames(8);
    const SceneObject& them = NetObject::Find(id)->Object();
    them.Find<TestWalker>()->Begin();
    scene.Frames(8);
    EXPECT_FALSE(them.FindAllInChildren<SkinnedMeshRenderer>().empty());
  }
}

TEST_F(SkinsInARoom, NobodyDressesMe) {
  const Ref<SceneObject> me = NetObject::Create("Walker", Vec3(0), Quat(1, 0, 0, 0));
  me->Find<TestWalker>()->Begin();
  scene.Frames(8);
  room.other.Call(me->Find<NetObject>()->netId, To::Others, "SendSkinConfigurationRPC",
                  {Written({"HelmetM1", "HeadM1", "BodyM1", BodyType::HumanMale})});
  scene.Frames(8);
  EXPECT_EQ(Worn(*me), "HelmetM2 HeadM2 BodyM2");
}

TEST_F(SkinsInARoom, InvisibilityIsTakenOffAgain) {
  const Ref<SceneObject> me = NetObject::Create("Walker", Vec3(0), Quat(1, 0, 0, 0));
  me->Find<TestWalker>()->Begin();
  scene.Frames(8);
  const Ref<Renderer> body = me->FindChild("Body/BodyM2_Near")->Find<Renderer>();
  const Ref<RuntimePlayerSkinController> skin = me->Find<RuntimePlayerSkinController>();
  ASSERT_TRUE(SetField(*skin, "_abilitySkinsContainer", R"("Data/AbilitySkinsContainer")"));
  skin->SetMaterialForSkin(AbilitySkinType::Invisibility, false);
  const Ref<Material> glass = body->DrawnMaterials().front();
  EXPECT_LT(glass->Get<float>("_Alpha"), 0.5f);
  skin->SetMaterialForSkin(AbilitySkinType::None, false);
  EXPECT_EQ(body->DrawnMaterials().front()->Get<float>("_Alpha"), 1);
  EXPECT_FALSE(glass);
}

}  // namespace
}  // namespace game
