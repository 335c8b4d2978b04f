#include "game/battle/pickups/NetworkInteractable.h"
#include "tests/TestRoom.h"

namespace game {
namespace {

struct Interactables : testing::Test {
  Interactables() {
    TestScene::Put(
        "Crate.prefab",
        R"({ "components": { "NetObject": {}, "NetworkInteractable": {}, "Body": { "kinematic": true }, "SphereCollider": {} } })");
    TestScene::Put("Hand.prefab", R"({ "components": { "NetObject": {}, "NetworkInteractionController": {},
                                                       "SphereCollider": { "trigger": true, "radius": 2 } } })");
    NetObject::FindTemplate() = [](std::string_view name) { return Resources::Load<SceneObject>(name); };
    crate = Make("Crate", {0, 0, 0});
  }
  static Ref<NetworkInteractable> Make(const char* name, Vec3 at) {
    return NetObject::Create(name, at, {1, 0, 0, 0})->Find<NetworkInteractable>();
  }
  void Ask() {
    crate->RequestInteract({crate.Get(), [this](bool yes) { story += yes ? "yes " : "no "; }});
  }

  TestScene scene;
  TestRoom room{scene};
  Ref<NetworkInteractable> crate;
  std::string story;
};

TEST_F(Interactables, OneMayUseIt) {
  const int id = crate->Object().Find<NetObject>()->netId;
  room.Heard();
  room.other.Call(id, To::All, "RequsetInteractRPC", {std::int32_t{2}});
  const std::string heard = room.Heard();
  EXPECT_NE(heard.find("ResponseInteractRPC (2 1)"), std::string::npos) << heard;
  Ask();
  EXPECT_EQ(story, "no ");
  room.other.Call(id, To::All, "SetBusyBuffered", {false});  // only the crate's own client may say so
  scene.Frames(3);
  EXPECT_FALSE(crate->CanBeUsed());
}

TEST_F(Interactables, WhoAsksForWhatVanishesGetsItNot) {
  constexpr int Theirs = 200001;
  room.other.Spawn({Theirs}, false, "Crate");
  scene.Frames(3);
  crate = NetObject::Find(Theirs)->Object().Find<NetworkInteractable>();
  Ask();
  EXPECT_EQ(story, "") << "its owner decides";
  crate->Object().DestroyNow();
  EXPECT_EQ(story, "no ");
}

TEST_F(Interactables, ItGoesAfterAWhileAndTheHandKnows) {
  const auto hand = NetObject::Create("Hand", {1, 0, 0}, {1, 0, 0, 0})->Find<NetworkInteractionController>();
  hand->PeekInteractableObject += [this](auto&) { story += "found "; };
  hand->LostInteractableObject += [this](auto&) { story += "lost "; };
  const auto farther = Make("Crate", {-0.5f, 0, 0});
  scene.Frames(3);
  EXPECT_EQ(hand->Nearest(), crate);
  Ask();
  scene.Run(8);
  EXPECT_TRUE(crate);
  scene.Run(3);
  EXPECT_EQ(story, "found found yes lost lost ");
  EXPECT_FALSE(crate || farther || hand->Nearest());
}

}  // namespace
}  // namespace game
