/*
 * Checks who decides what a character wears in a room: its owner's client, which takes it from the
 * profile and tells the others. The fixture runs a room server in this process, brings this client
 * into a room and lets a test peer join. Each test then creates a Walker here or has the peer
 * spawn one, and calls Begin, before which the character stays undressed. Frames have to run
 * between a call and its check, since messages take some to arrive.
 */
#include "backend/rooms/RoomServer.h"
#include "engine/net/NetObject.h"
#include "engine/testing/TestPeer.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/presentation/RuntimePlayerSkinController.h"
#include "game/presentation/TestPerson.h"

namespace game {

// A character without anything else to it.
struct TestPlayer : BaseGameObject, IPlayerController {
  // Qualified, because a plain Object() would be this very function and call itself without end.
  SceneObject& Object() const override { return Component::Object(); }
  Ref<NetObject> View() const override { return Object().Find<NetObject>(); }
  Ref<PlayerModel> CurrentPlayerModel() const override { return nullptr; }
  Ref<SceneObject> HeadPoint() const override { return nullptr; }
  Ref<game::IKAimController> IKAimController() const override { return nullptr; }
  Ref<PlayerAnimationEventsController> AnimationEventsController() const override { return nullptr; }
  bool IsCurrentPlayer() const override { return View()->IsMine(); }
  bool IsPlayer() const override { return true; }
  bool IsBotControl() const override { return false; }
  bool IsControlable() const override { return IsCurrentPlayer(); }
  bool IsInitialized() const override { return isInitialized; }
  void OnPlayerControllerInitialized(Delegate<> action) override {
    // Who asks late is served at once; who asks early waits in Initialized until Begin has done
    // its work.
    if (isInitialized) return action();
    Initialized += action;
  }
  void PerformDestroy() override {}

  void Begin() {
    Object().Find<RuntimePlayerSkinController>()->TryInitialize([this](PlayerComponent&) {
      Initialized.Raise();
      // Emptied so that no waiting action runs a second time if Begin is called again.
      Initialized.Clear();
      isInitialized = true;
    });
  }
  bool isInitialized = false;
};
static const Registered<TestPlayer> registered;

namespace {

// Me, and somebody else in the same room.
struct SkinsInARoom : SkinTest {
  // The order counts: template and profile first, then the server, then connecting. A room can be
  // created only from the lounge, and the peer can join only once the room exists. The checks are
  // EXPECT because ASSERT returns from its function, which a constructor doesn't allow.
  SkinsInARoom() {
    TestScene::Put("Walker.prefab", R"({ "template": "People/Character", "components": {
        "NetObject": {}, "TestPlayer": {}, "RuntimePlayerSkinController": { "m_TPVRoot": "Body",
            "_headBone": "Body/Rig/Root/Pelvis/Spine/Chest/Neck/Head", "playerAnimator": "Body" } } })");
    // Lets the name "Walker" lead to the prefab above, for characters created here as well as for
    // those the peer spawns.
    NetObject::FindTemplate() = [](std::string_view name) { return Resources::Load<SceneObject>(name); };
    // The male parts are the ones the tests expect on my own character.
    EXPECT_TRUE(TheGame::ioc().getClass<IGameModel>()->Player().Restore(R"({ "id": "1", "pbi": { "st": 0,
        "sk": { "mh": "HeadM2", "mb": "BodyM2", "mhl": "HelmetM2", "fh": "", "fb": "", "fhl": "" } },
        "m": {}, "w0": {}, "w1": {}, "pp": [], "di": {}, "r": {}, "wl": [] })"));
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
    Room::Current().Connect("1");
    EXPECT_TRUE(scene.RunUntil([] { return Room::Current().Now() == Room::State::Lounge; }));
    Room::Current().Create("hall", {});
    EXPECT_TRUE(scene.RunUntil([] { return Room::Current().Now() == Room::State::Inside; }));
    peer.emplace();
    peer->Enter(Enter::Join, "hall", "Ann");
    scene.Frames(8);
    // Throws away what the peer heard while entering, so that the tests find only what they caused
    // themselves.
    peer->Heard();
  }

  // The call carries the whole appearance as one byte array, so a test can also send bytes that
  // are no appearance.
  static Bytes Written(const PlayerAppearance& appearance) {
    ByteWriter writer;
    appearance.Write(writer);
    return writer.Payload();
  }
  static std::string Worn(const SceneObject& who) {
    const PlayerAppearance* worn = who.Find<RuntimePlayerSkinController>()->Configuration();
    return worn ? worn->HelmetId + " " + worn->HeadId + " " + worn->BodyId : "nothing";
  }

  std::optional<TestPeer> peer;
};

TEST_F(SkinsInARoom, MineIsTheProfilesAndTheOthersAreTold) {
  const Ref<SceneObject> me = NetObject::Create("Walker", Vec3(0), Quat(1, 0, 0, 0));
  EXPECT_EQ(Worn(*me), "nothing");
  me->Find<TestPlayer>()->Begin();
  scene.Frames(8);
  EXPECT_EQ(Worn(*me), "HelmetM2 HeadM2 BodyM2");
  EXPECT_TRUE(me->FindChild("Body/BodyM2_Near"));
  EXPECT_NE(peer->Heard().find("SendSkinConfigurationRPC"), std::string::npos);

  // Enters after the configuration was sent, so it hears of it only if the room keeps the call for
  // latecomers.
  TestPeer late;
  late.Enter(Enter::Join, "hall", "Bob");
  scene.Frames(8);
  EXPECT_NE(late.Heard().find("SendSkinConfigurationRPC"), std::string::npos);
}

TEST_F(SkinsInARoom, OthersWearWhatTheirOwnersSay) {
  constexpr int TheirId = 200001;
  peer->Spawn({TheirId}, false, "Walker");
  // Sent before the character has begun. It must be remembered and put on at Begin, neither lost
  // nor applied too early.
  peer->Call(TheirId, To::OthersKept, "SendSkinConfigurationRPC",
             {Written({"HelmetF1", "HeadF3", "BodyF3", BodyType::HumanFemale})});
  scene.Frames(8);
  const SceneObject& them = NetObject::Find(TheirId)->Object();
  EXPECT_EQ(Worn(them), "nothing") << "not before it is ready";
  them.Find<TestPlayer>()->Begin();
  scene.Frames(8);
  EXPECT_EQ(Worn(them), "HelmetF1 HeadF3 BodyF3");
  EXPECT_TRUE(them.FindChild("Body/BodyF3_Near"));

  // Three bytes that don't make up an appearance: they must be dropped as a whole and leave the
  // old looks.
  peer->Call(TheirId, To::Others, "SendSkinConfigurationRPC", {Bytes{200, 1, 2}});
  scene.Frames(8);
  EXPECT_EQ(Worn(them), "HelmetF1 HeadF3 BodyF3");
  them.Find<RuntimePlayerSkinController>()->SetBodyPart(BodyPart::Body, "BodyF1");
  EXPECT_EQ(Worn(them), "HelmetF1 HeadF3 BodyF3") << "only its owner changes it";
}

TEST_F(SkinsInARoom, NobodyDressesMe) {
  const Ref<SceneObject> me = NetObject::Create("Walker", Vec3(0), Quat(1, 0, 0, 0));
  me->Find<TestPlayer>()->Begin();
  scene.Frames(8);
  // Names my character's id but comes from somebody who doesn't own it, so it must change nothing.
  peer->Call(me->Find<NetObject>()->netId, To::Others, "SendSkinConfigurationRPC",
             {Written({"HelmetM1", "HeadM1", "BodyM1", BodyType::HumanMale})});
  scene.Frames(8);
  EXPECT_EQ(Worn(*me), "HelmetM2 HeadM2 BodyM2");
}

TEST_F(SkinsInARoom, InvisibilityIsTakenOffAgain) {
  const Ref<SceneObject> me = NetObject::Create("Walker", Vec3(0), Quat(1, 0, 0, 0));
  me->Find<TestPlayer>()->Begin();
  scene.Frames(8);
  const Ref<Renderer> body = me->FindChild("Body/BodyM2_Near")->Find<Renderer>();
  const Ref<RuntimePlayerSkinController> skin = me->Find<RuntimePlayerSkinController>();
  // The fixture's prefab leaves this field out. The inner quotes belong to the value, which is
  // JSON.
  ASSERT_TRUE(SetField(*skin, "_abilitySkinsContainer", R"("Data/AbilitySkinsContainer")"));
  skin->SetMaterialForSkin(AbilitySkinType::Invisibility, false);
  const Ref<Material> glass = body->FirstMaterial();
  EXPECT_EQ(glass->shader, "unlit");
  skin->SetMaterialForSkin(AbilitySkinType::None, false);
  EXPECT_EQ(body->FirstMaterial()->shader, "character");
  // The reference must have become empty: the material made for invisibility is destroyed when it
  // is taken off, or each use would leave one behind.
  EXPECT_FALSE(glass);
}

}  // namespace
}  // namespace game
