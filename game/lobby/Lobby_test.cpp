// One's own client in the lobby, and somebody else there whose packets the test writes.
#include <gtest/gtest.h>

#include "engine/assets/Json.h"
#include "engine/audio/Audio.h"
#include "engine/core/Device.h"
#include "engine/core/Files.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/testing/TestPeer.h"
#include "engine/ui/Hand.h"
#include "engine/ui/TestButtons.h"
#include "engine/ui/Text.h"
#include "game/arsenal/InventoryStartScreen.h"
#include "game/battle/RespawnController.h"
#include "game/data/IconContainers.h"
#include "game/data/ModeData.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/Presenters.h"
#include "game/gui/dialogs/ScreenMessage.h"
#include "game/gui/widgets/scrolling/SnapableScrollView.h"
#include "game/lobby/ILobbySceneController.h"
#include "game/lobby/LobbyEvents.h"
#include "game/lobby/LobbyFooter.h"
#include "game/lobby/LobbyScreen.h"
#include "game/lobby/camera/LobbyCameraController.h"
#include "game/lobby/interaction/InteractableObject.h"
#include "game/lobby/interaction/InteractionMenu.h"
#include "game/lobby/people/FloatingNickname.h"
#include "game/lobby/people/LobbyEmojiController.h"
#include "game/lobby/people/LobbyPlayerController.h"
#include "game/lobby/people/LobbyPlayerMover.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/Pushed.h"
#include "game/presentation/IKAimController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/session/match/MatchPendingScreen.h"
#include "game/session/room/PhotonTransformViewCustom.h"
#include "tests/Ears.h"
#include "tests/TestClient.h"
#include "tests/TestGame.h"

namespace game {
namespace {

struct Lobby : testing::Test {
  Lobby() {
    game.StartWithServers();
    EXPECT_TRUE(scene.RunUntil([] { return Me() && Scenes::Find<LobbyScreen>(); }));
    scene.Run(1);
    EXPECT_EQ(scene.Log(), "");
  }

  static Ref<LobbyPlayerController> Me() { return FindController<LobbyPlayerController>(); }
  static Ref<LobbyPlayerController> Other() {
    for (const auto& player : Scenes::FindAll<LobbyPlayerController>()) {
      if (!player->IsCurrentPlayer()) return player;
    }
    return nullptr;
  }
  TestPeer& AddOther() {
    peer.emplace();
    peer->Enter(Enter::Join, Room::Current().Name(), "Eve");
    peer->Spawn({OtherId}, false, "LobbyPlayer");
    scene.Frames(30);
    return *peer;
  }

  float WalkFor(double seconds, char key) {
    const Vec3 start = Me()->Object().Position();
    Input::Current().Press(KeyCode{key}, true);
    scene.Run(seconds);
    Input::Current().Press(KeyCode{key}, false);
    return glm::distance(start, Me()->Object().Position());
  }

  static constexpr int OtherId = 200001;
  TestGame game;
  TestScene& scene = game.scene;
  std::optional<TestPeer> peer;
};

TEST_F(Lobby, IsWalkedThroughAndLookedAt) {
  EXPECT_GT(WalkFor(1, 'w'), 1.5f);
  scene.Run(1);
  EXPECT_LT(WalkFor(0.1, 'x'), 0.01f) << "it stands again";

  const Vec3 before = LobbyCameraController::Current()->DesiredMoveDirection();
  Input& input = Input::Current();
  input.Land(7, {1500, 300});
  for (int x = 0; x <= 400; x += 20) scene.Frames(), input.Move(7, {1500 - x, 300 + x / 10});
  scene.Frames(10);
  const auto turned = [&] {
    return SignedAngle(before, LobbyCameraController::Current()->DesiredMoveDirection(), {0, 1, 0});
  };
  EXPECT_LT(turned(), -20) << "to the left, as the finger";
  input.Lift(7);
  scene.Run(2);
  EXPECT_LT(turned(), -20) << "and stays so for a while";
}

TEST(LobbyBegins, ForThumbsThatRestOnTheScreen) {
  TestGame game;
  game.StartWithServers();
  const Vec2 size(Device::Current().screenWidth, Device::Current().screenHeight);
  const Vec2 stick = size * Vec2(0.15f, 0.25f), free = size * Vec2(0.7f, 0.4f);
  Input& hands = Input::Current();
  hands.Land(1, stick);
  hands.Land(2, free);
  const auto me = [] { return FindController<LobbyPlayerController>(); };
  ASSERT_TRUE(game.scene.RunUntil([&] { return me() && Scenes::Find<LobbyScreen>(); }));
  game.scene.Run(1);
  const Vec3 start = me()->Object().Position(), ahead = LobbyCameraController::Current()->DesiredMoveDirection();
  for (int i = 1; i < 30; ++i, game.scene.Frames()) {
    hands.Move(1, stick + Vec2(0, 10) * float(i));
    hands.Move(2, free - Vec2(10, 0) * float(i));
  }
  EXPECT_GT(glm::distance(me()->Object().Position(), start), 0.5f);
  EXPECT_GT(Angle(LobbyCameraController::Current()->DesiredMoveDirection(), ahead), 10);
}

TEST_F(Lobby, BeginsBehindOnesBack) {
  const LobbyCameraController& camera = *LobbyCameraController::Current();
  EXPECT_LT(Angle(camera.ZeroOffsetRotation() * Vec3(0, 0, 1), Me()->Object().Forward()), 10);

  const auto show = [](bool isShown) { Broadcaster::Raise(EnableMainRenderer{isShown}); };
  show(false), show(true);
  scene.Frames(5);
  EXPECT_TRUE(camera.Object().Find<Camera>()->IsEnabled()) << "what was switched on last counts";
}

TEST_F(Lobby, BackFromTheWardrobeOneSeesOnesFaceFirst) {
  const auto isInFront = [] {
    return glm::dot(LobbyCameraController::Current()->Object().Position() - Me()->Object().Position(),
                    Me()->Object().Forward()) > 1;
  };
  EXPECT_EQ(TapOn("wardrobe"), "");
  scene.Run(2);
  Gui().OnAndroidBackButtonPressed();
  scene.Frames(3);
  EXPECT_TRUE(isInFront());
  for (int frame = 0; frame < 60; ++frame, scene.Frames()) {
    const Vec3 eye = LobbyCameraController::Current()->Object().Position();
    ASSERT_GT(glm::distance(eye, Me()->HeadPoint()->Position()), 1) << "around oneself, not through";
  }
  EXPECT_FALSE(isInFront());
}

// Near a wall, whoever comes from a battle would see nothing but the wall, or the back of their own head.
TEST_F(Lobby, FromEveryPlaceOneSeesOneselfAndTheHall) {
  const RespawnsCollection::Places& places = FindController<RespawnsCollection>()->All();
  ASSERT_EQ(places.size(), 8u) << "as many as may be in the room";
  const LobbyCameraController& camera = *LobbyCameraController::Current();
  const auto isCovered = [&](Vec2 corner) {
    constexpr float BeforeOneself = 2;
    const Ray ray = camera.Object().Find<Camera>()->ScreenRay(corner);
    return Physics::Cast(ray, BeforeOneself, Layers::GetLayerMasks({"Level"})).has_value();
  };
  for (const auto& place : places) {
    place->SpawnPlayer(Me()->Object());
    LobbyCameraController::Current()->SetOrbitState();
    scene.Run(1);
    const Vec3 at = place->Object().Position();
    EXPECT_GT(glm::distance(camera.Object().Position(), Me()->HeadPoint()->Position()), 2.4f) << at.x << ", " << at.z;
    const Vec2 size = camera.Object().Find<Camera>()->Size();
    for (const Vec2 corner : {Vec2(0), Vec2(1, 0), Vec2(0, 1), Vec2(1)})
      EXPECT_FALSE(isCovered(corner * size)) << at.x << ", " << at.z << ", corner " << corner.x << corner.y;
    for (const auto& other : places)
      EXPECT_TRUE(other == place || other->GetMinDistanceToPawn({&at, 1}) >= 3) << "one person may crowd two places";
  }
}

TEST_F(Lobby, OneTurnsAboutWithinASecond) {
  const Vec3 before = Me()->Object().Forward();
  WalkFor(1.2, 's');
  EXPECT_GT(Angle(before, Me()->Object().Forward()), 160);
}

TEST_F(Lobby, KeysWalkOnASlowMachineToo) {
  const Vec3 start = Me()->Object().Position();
  Input::Current().Press(KeyCode{'w'}, true);
  for (int frame = 0; frame < 10; ++frame) Engine::Current().Step(0.15);
  EXPECT_GT(glm::distance(start, Me()->Object().Position()), 1.5f);
}

TEST_F(Lobby, WhoStepsIntoTheWaterGetsOut) {
  Me()->Object().SetPosition({-2, -0.3f, -2});
  Me()->Object().SetRotation(Quat(1, 0, 0, 0));
  LobbyCameraController::Current()->SetOrbitState();
  scene.Run(1);
  EXPECT_LT(Me()->Object().Position().y, -0.1f);
  WalkFor(4, 'w');
  EXPECT_GT(Me()->Object().Position().y, -0.05f);
}

TEST_F(Lobby, WallsStopWhoWalks) {
  WalkFor(20, 'a');
  Input::Current().Press(KeyCode{'a'}, true);
  scene.Run(1);
  EXPECT_EQ(Me()->MainAnimator()->GetFloat("Speed Straight"), 0);
  EXPECT_GT(Me()->MainAnimator()->GetFloat("Obstacle Height"), 0);
  EXPECT_EQ(Me()->MainAnimator()->State().nameHash, NameHash("Blocked")) << "and shrugs";
}

TEST_F(Lobby, WhoStandsTooNearToTheCameraFadesOut) {
  const auto alphaAt = [&](float x) {  // my alpha at x, with the western wall behind the camera
    Me()->Object().SetPosition({x, 0, 3});
    Me()->Object().SetRotation(AngleAxis(90, {0, 1, 0}));
    LobbyCameraController::Current()->SetOrbitState();
    scene.Run(2);
    float alpha = -1;
    Me()->SkinController()->ForAllThirdPersonRenderersDo([&](Renderer& renderer) {
      if (!renderer.IsVisible()) return;
      const Material& skin = *renderer.FirstMaterial();
      alpha = skin.Get<float>("_Alpha");
      EXPECT_EQ(skin.queue > 2500, alpha < 1) << "one sees through him only then";
    });
    return alpha;
  };
  EXPECT_EQ(alphaAt(-17.4f), 0);
  EXPECT_EQ(alphaAt(-12), 1);
}

TEST_F(Lobby, OthersHaveANameAndAPicture) {
  AddOther();
  ASSERT_TRUE(Other() && Other()->IsInitialized());
  EXPECT_EQ(Other()->Object().name.substr(0, 20), "Remote player: ID: 2");
  const Ref<InteractableObject> target = Other()->Object().FindInChildren<InteractableObject>();
  EXPECT_EQ(target->Name(), "Eve");
  EXPECT_EQ(&AudioListener::Current()->Object(), &Me()->Object()) << "one hears with one's own ears";

  const auto avatars = Resources::Load<AvatarContainer>("Data/AvatarContainer");
  const int count = int(avatars->avatars.size());
  for (const auto& [told, seen] :
       {std::pair(3, 3), {0, 0}, {count - 1, count - 1}, {count, count - 1}, {-1, count - 1}}) {
    peer->Call(OtherId, To::Others, "SetAvatar", {std::int16_t(told)});
    scene.Frames(5);
    EXPECT_EQ(target->Icon(), avatars->At(seen)) << told;
  }
  scene.Log();
  for (int i = 1; i < 10; ++i) peer->Spawn({OtherId + i}, false, "LobbyPlayer");
  scene.Frames(30);
  EXPECT_EQ(Scenes::FindAll<LobbyPlayerController>().size(), 2u) << "nobody takes the place of all";
  EXPECT_EQ(scene.Errors(), "");
  peer->Heard();
  Profile().SetAvatarIndex(2);
  scene.Frames(5);
  EXPECT_NE(peer->Heard().find("SetAvatar"), std::string::npos) << "nor does one keep a new picture to oneself";
  peer->Say(Op::Player, std::string("Kim"), NestProperties({}));
  scene.Frames(5);
  EXPECT_EQ(Other()->Nickname()->Object().FindInChildren<Text>()->text, "Kim") << "who has another name now";
  TestPeer late;
  late.Enter(Enter::Join, Room::Current().Name(), "Bob");
  scene.Frames(5);
  EXPECT_NE(late.Heard().find("SetAvatar"), std::string::npos) << "who comes later sees one's picture, too";
  late.Leave();
  peer->Leave();
  scene.Run(1);
  EXPECT_FALSE(Other());
  EXPECT_TRUE(FindController<ILobbySceneController>()->OtherPlayerModels().empty());
}

TEST_F(Lobby, OthersSeeWhetherOneWalks) {
  AddOther();
  const auto pace = [&] {  // the other character's speed, after it has heard my state
    ByteWriter told;
    Me()->Mover()->WriteState(told);
    ByteReader heard(told.Written());
    Other()->Mover()->ReadState(heard);
    scene.Run(0.5);
    return Other()->MainAnimator()->GetFloat("Speed Straight");
  };
  EXPECT_NEAR(pace(), 0, 0.01f);
  Input::Current().Press(KeyCode{'w'}, true);
  scene.Run(0.5);
  EXPECT_GT(pace(), 0.5f);
  Other()->Object().Find<PhotonTransformViewCustom>()->HorizontalLookAngle = 120;
  scene.Frames(2);
  EXPECT_NEAR(ToEuler(Other()->Object().Rotation()).y, 120, 1) << "and whither";

  Input::Current().Press(KeyCode{'w'}, false);
  scene.Run(1);
  pace();  // tells the other character that I stand
  Other()->Object().Find<PhotonTransformViewCustom>()->HorizontalHeadAngle = 150;
  scene.Run(4);
  const auto look = [](const LobbyPlayerController& player) { return player.IKAimController()->LookDirection().x; };
  EXPECT_NEAR(look(*Other()), 150, 10) << "where one looks";
  const float told = Me()->Object().Find<PhotonTransformViewCustom>()->HorizontalHeadAngle;
  EXPECT_NEAR(DeltaAngle(told, look(*Me())), 0, 5);
}

TEST_F(Lobby, NamesOfWhoStandTogetherMakeRoom) {
  AddOther();
  TestPeer bob;
  bob.Enter(Enter::Join, Room::Current().Name(), "Bob");
  bob.Spawn({300001}, false, "LobbyPlayer");
  scene.Frames(30);
  std::vector<Ref<FloatingNickname>> names;
  for (const auto& player : Scenes::FindAll<LobbyPlayerController>()) {
    if (player->IsCurrentPlayer()) continue;
    player->Object().Find<PhotonTransformViewCustom>()->Enable(false);
    player->Object().SetPosition({-9, 0, names.empty() ? -3 : -1});
    names.push_back(player->Nickname());
  }
  Me()->Object().SetPosition({-10, 0, -5});
  Me()->Object().SetRotation(Quat(1, 0, 0, 0));
  LobbyCameraController::Current()->SetOrbitState();
  scene.Run(1);
  EXPECT_TRUE(names[1]->IsUnder(*names[0]));
  EXPECT_FALSE(names[0]->IsUnder(*names[1])) << "whoever is nearer keeps his";
  const auto seen = [&] {
    return std::ranges::count_if(names[0]->Object().FindAllInChildren<Graphic>(),
                                 [](const auto& part) { return part->Tint().a > 0.5f; });
  };
  EXPECT_EQ(seen(), 2) << "the name and the picture";
  EXPECT_EQ(TapOn("_rightBlockGroup/_battleButton"), "");
  scene.Run(2);
  EXPECT_EQ(seen(), 0) << "they would float over one's gear";
  Gui().OnAndroidBackButtonPressed();
  scene.Run(2);
  EXPECT_EQ(seen(), 2);
}

TEST_F(Lobby, WhoeverComesHasANameHoweverManyHaveLeft) {
  for (int guest = 2; guest < 14; ++guest) {
    const int id = guest * 100000 + 1;
    TestPeer bob;
    bob.Enter(Enter::Join, Room::Current().Name(), "Bob");
    bob.Spawn({id}, false, "LobbyPlayer");
    scene.Frames(10);
    const Ref<NetObject> seen = NetObject::Find(id);
    ASSERT_TRUE(seen && seen->Object().Find<LobbyPlayerController>()->Nickname()) << guest;
    bob.Leave();
    scene.Frames(5);
  }
}

TEST_F(Lobby, EmotesArePlayedByEverybodyAndEnd) {
  AddOther();
  TestPeer bob;
  bob.Enter(Enter::Join, Room::Current().Name(), "Bob");
  bob.Spawn({300001}, false, "LobbyPlayer");
  bob.Call(300001, To::Others, "AnimateEmotion", {std::int16_t{2}});
  scene.Frames(3);
  EXPECT_EQ(scene.Errors(), "") << "who waves as he comes";
  bob.Leave();
  scene.Frames(3);
  peer->Heard();
  FindController<LobbyEmojiController>()->Emote(EmotionType::Wave);
  peer->Call(OtherId, To::Others, "AnimateEmotion", {std::int16_t{2}});
  peer->Call(Me()->View()->netId, To::Others, "AnimateEmotion", {std::int16_t{2}});  // ignored: only I may do that
  scene.Frames(5);
  EXPECT_EQ(Me()->MainAnimator()->GetFloat("Emoji"), 1);
  EXPECT_EQ(Other()->MainAnimator()->GetFloat("Emoji"), 2);
  EXPECT_NE(peer->Heard().find("AnimateEmotion"), std::string::npos);
  scene.Run(4);
  EXPECT_EQ(Me()->MainAnimator()->GetFloat("Emoji"), 0);
  EXPECT_EQ(Other()->MainAnimator()->GetFloat("Emoji"), 0);
}

TEST_F(Lobby, WhoStandsNearSomebodyCanWaveFromTheMenu) {
  AddOther();
  EXPECT_NE(TapOn("_interactionButton/m_ActualButtonCanvasGroup"), "") << "nobody is near";
  Me()->Object().SetPosition(Other()->Object().Position() + Vec3(-0.8f, 0, -1.2f));
  Me()->Object().SetRotation(Quat(1, 0, 0, 0));
  LobbyCameraController::Current()->SetOrbitState();
  peer->Call(OtherId, To::Others, "SetAvatar", {std::int16_t{3}});
  scene.Run(1);
  EXPECT_EQ(Scenes::FindNamed("m_Icon")->Find<Image>()->sprite,
            Resources::Load<AvatarContainer>("Data/AvatarContainer")->At(3))
      << "one sees to whom";
  EXPECT_EQ(TapOn("m_ActualButtonCanvasGroup/_scrollView"), "");
  scene.Run(1);
  const auto texts = Scenes::FindAll<InteractionView>();
  EXPECT_EQ(texts.size(), 5u + 2) << "Eve, as often as the wheel has places, and two emotes";
  EXPECT_EQ(
      std::ranges::count_if(
          texts, [](const auto& entry) { return entry->Object().template FindInChildren<Text>()->text == "Eve"; }),
      5);
  const float middle = Scenes::Find<SnapableScrollView>()->Object().Position().y;
  const auto chosen =
      std::ranges::min(Scenes::FindAll<SnapableScrollViewElement>(), std::less(),
                       [&](const auto& cell) { return std::abs(cell->Object().Position().y - middle); });
  EXPECT_EQ(chosen->Object().Find<CanvasGroup>()->Alpha(), 1) << "one reads whom one has chosen";
  Gui().OnAndroidBackButtonPressed();
  scene.Run(1);
  EXPECT_TRUE(Scenes::FindAll<InteractionView>().empty()) << "one step back closes the menu";
  EXPECT_EQ(TapOn("m_ActualButtonCanvasGroup/_scrollView"), "");
  scene.Run(1);
  EXPECT_EQ(TapOn("entries/_nestedInteractions1"), "");
  scene.Frames(5);
  EXPECT_EQ(Me()->MainAnimator()->GetFloat("Emoji"), 1);
  scene.Run(1);
  EXPECT_TRUE(Scenes::FindAll<InteractionView>().empty()) << "the menu has closed";

  TestPeer bob;
  bob.Enter(Enter::Join, Room::Current().Name(), "Bob");
  bob.Spawn({300001}, false, "LobbyPlayer");
  scene.Frames(30);
  SceneObject& near = NetObject::Find(300001)->Object();
  near.Find<PhotonTransformViewCustom>()->Enable(false);
  near.SetPosition(Me()->Object().Position() + Vec3(0, 0, 1));
  scene.Run(1);
  EXPECT_EQ(TapOn("m_ActualButtonCanvasGroup/_scrollView"), "");
  scene.Run(1);
  EXPECT_EQ(Scenes::FindNamed("m_CurrentInteractionText")->Find<Text>()->text, "Bob") << "he is nearer";
  const auto picture = [](const char* entry) {
    return Scenes::FindNamed(entry)->FindChild("mover/face/icon")->Find<Image>()->sprite;
  };
  EXPECT_NE(picture("_nestedInteractions1"), picture("_nestedInteractions2"));
  Gui().OnAndroidBackButtonPressed();
  scene.Run(1);
  EXPECT_EQ(Scenes::FindNamed("groupsToHide1")->Find<CanvasGroup>()->Alpha(), 1) << "the lobby's buttons are back";
  Me()->Object().SetPosition(Me()->Object().Position() - Vec3(0, 0, 4));
  scene.Run(1);
  EXPECT_NE(TapOn("m_ActualButtonCanvasGroup/_scrollView"), "") << "nobody waves to whom he has left behind";
  EXPECT_EQ(TapOn("buttonSettings"), "") << "and has left nothing in the way";
}

TEST_F(Lobby, ListsWithinListsKeepTheirOrder) {
  AddOther();
  const Interaction tree{
      .NestedInteractions = {{.Name = "More", .NestedInteractions = {{.Name = "Bow"}, {.Name = "Nod"}}},
                             {.Name = "Wave"},
                             {.Name = "Jump"}}};
  Other()->Object().FindInChildren<InteractableObject>()->SetInteractions(Flattened(tree));
  Me()->Object().SetPosition(Other()->Object().Position() + Vec3(-0.8f, 0, -1.2f));
  Me()->Object().SetRotation(Quat(1, 0, 0, 0));
  LobbyCameraController::Current()->SetOrbitState();
  scene.Run(1);
  std::string read;  // the entries from left to right, after each press
  for (const char* press : {"m_ActualButtonCanvasGroup/_scrollView", "_nestedInteractions1", "_nestedInteractions3"}) {
    EXPECT_EQ(TapOn(press), "");
    scene.Run(1);
    for (const SceneObject* entry : Scenes::FindNamed("entries")->Children())
      if (entry->IsActive()) read += entry->FindInChildren<Text>()->text + ", ";
  }
  EXPECT_EQ(read, "More, Wave, Jump, , Bow, Nod, More, Wave, Jump, ") << "the way back has no name, and stands first";
}

TEST_F(Lobby, ThingsInTheHallOpenTheirScreens) {
  const auto opened = [&](std::string_view thing) {
    const Ref<SceneObject> place = Scenes::FindNamed(thing);
    Me()->Object().SetPosition(place->Position() + place->Forward() * 1.6f);
    Me()->Object().SetRotation(LookRotation(-place->Forward()));
    LobbyCameraController::Current()->SetOrbitState();
    scene.Run(1);
    EXPECT_EQ(TapOn("m_ActualButtonCanvasGroup/_scrollView"), "");
    scene.Run(1);
    EXPECT_EQ(TapOn("entries/_nestedInteractions1"), "");
    scene.Run(1);
    const std::string screen = Gui().LastOpenedGui();
    Gui().OnAndroidBackButtonPressed();
    EXPECT_TRUE(scene.RunUntil([] { return Scenes::Find<LobbyScreen>() != nullptr; })) << "one step back";
    scene.Run(1);
    return screen;
  };
  EXPECT_EQ(opened("Wardrobe"), "CharacterEditorScreen");
  EXPECT_EQ(opened("Armory"), "WeaponArsenalScreen");
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(Lobby, TellsWhatOneIsAndHas) {
  const auto told = [](std::initializer_list<const char*> names) {
    std::string texts;
    for (const char* name : names) texts += Scenes::FindNamed(name)->Find<Text>()->text + " ";
    return texts;
  };
  EXPECT_EQ(told({"_hpText", "_armorText", "labelExp", "labelSoft", "labelHard"}), "1000 200 0 500 100 ");
  EXPECT_TRUE(Scenes::FindNamed("_canBuyWeapon")) << "an upgrade";
  Json profile = (*ParseJson(*ReadFile("backend/testing/content/meta/accounts.json")))["player"];
  profile["m"]["s"] = 0;
  profile["di"].update({{"health", 1000}, {"armor", 200}});
  profile["pbi"]["pte"] = static_cast<std::int64_t>(Clock::Utc()) + 3690;
  EXPECT_FALSE(Scenes::FindNamed("_premium"));
  ASSERT_TRUE(Profile().Restore(profile.dump()));
  scene.Frames(2);
  EXPECT_FALSE(Scenes::FindNamed("_canBuyWeapon")) << "the money is spent";
  EXPECT_EQ(told({"_premiumTimeText"}), "1h2m ");
  EXPECT_EQ(TapOn("_rightBlockGroup/_battleButton"), "");
  scene.Run(1);
  EXPECT_EQ(told({"healthText", "armorText"}), "1000 200 ");

  profile["di"].update({{"health", 1090}, {"level", 4}});
  ASSERT_TRUE(Profile().Restore(profile.dump()));
  EXPECT_EQ(told({"healthText"}), "1090 ") << "on another level";
  EXPECT_EQ(Scenes::FindNamed("leagueImage")->Find<Image>()->overrideSprite,
            Resources::Load<LevelIconsContainer>("Data/LevelIconsContainer")->GetDivisionSprite(2));
  EXPECT_TRUE(Scenes::FindNamed("_premium"));
  Matches().TryStart();
  ASSERT_TRUE(scene.RunUntil([] { return Matches().Matching(); }));
  scene.Frames(2);
  EXPECT_FALSE(Scenes::FindNamed("_premium")) << "the search needs its room";
}

TEST_F(Lobby, WhoWaitsForABattleIsToldWhereItLeads) {
  const auto told = [&](std::string_view state) {
    ServerHandlers::OnEvent("match_wait", Format(R"({"r":"m","w":3,"s":"{0}","gmt":"TeamCAC","sn":"{1}"})", state,
                                                 FindScene(GameModeType::TeamCAC)));
    scene.Run(0.5);
    std::string texts;
    for (const Ref<Text>& text : Scenes::Find<MatchPendingScreen>()->Object().FindAllInChildren<Text>())
      texts += text->text + " | ";
    return texts;
  };
  EXPECT_EQ(told("Wait"), "Carry the most · Viaduct | Waiting for players | ");
  EXPECT_EQ(told("Starting"), "Carry the most · Viaduct | Battle starts | 3 | ");
  const MatchPendingScreen& search = *Scenes::Find<MatchPendingScreen>();
  for (const bool isAtHisProfile : {true, false}) {
    isAtHisProfile ? ShowProfile() : Gui().OnAndroidBackButtonPressed();
    scene.Run(1);
    EXPECT_EQ(search.IsHidden(), isAtHisProfile) << "something else stands there";
  }
}

TEST_F(Lobby, ItsButtonsLeadThereAndBack) {
  const std::set<std::string> buttons = ButtonsToPress();
  const auto lights = [] {
    return std::ranges::count_if(Scenes::FindAll<Light>(),
                                 [](const auto& light) { return light->IsActiveAndEnabled(); });
  };
  const auto lit = lights();
  Ears ears;
  const auto windowsHeard = [&] {
    return std::ranges::count_if(ears.Hear(),
                                 [](const Voice* voice) { return voice->clip->name == "GUISounds_sound_open_window"; });
  };
  for (const std::string_view button :
       {"weapons", "wardrobe", "abilities", "buttonAvatar", "buttonSettings", "pass", "booster/more"}) {
    ears.Hear();
    EXPECT_EQ(TapOn(button), "");
    scene.Run(0.2);
    EXPECT_EQ(windowsHeard(), 1) << button << ": two at once would be twice as loud";
    scene.Run(2);
    EXPECT_TRUE(Gui().ModalWindowOpened()) << button;
    Gui().OnAndroidBackButtonPressed();
    scene.Run(2);
    EXPECT_FALSE(Gui().ModalWindowOpened()) << button;
    EXPECT_FALSE(Scenes::Find<LobbyScreen>()->IsHidden()) << button;
    EXPECT_EQ(ButtonsToPress(), buttons) << "after " << button;
    EXPECT_EQ(lights(), lit) << "after " << button;
  }
  EXPECT_GT(WalkFor(1, 'w'), 1.5f) << "and one walks on";
  std::string mail;
  Device::Current().openUrl = [&](std::string_view url) { mail = url; };
  EXPECT_EQ(TapOn("mail"), "");
  scene.Frames(2);
  EXPECT_TRUE(mail.starts_with("mailto:support@cinderholt.example?subject=%5B")) << mail;
  const auto message = Scenes::Find<MessageElement>();
  ASSERT_TRUE(message) << "who has no mail program reads it";
  EXPECT_EQ(message->Object().FindInChildren<Text>()->text, "support@cinderholt.example");
  for (const bool isVisible : {false, true}) {
    Scenes::Find<LobbyFooter>()->SetResourcesViewVisible(isVisible);
    scene.Frames(2);
    EXPECT_EQ(CanTap(*Scenes::FindNamed("soft")), isVisible);
  }
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(Lobby, KeysAloneUseItsScreens) {
  const auto press = [&](KeyCode key) {
    Input::Current().Press(key, true);
    scene.Frames(2);
    Input::Current().Press(key, false);
    scene.Run(1);
  };
  const auto open = [&] { return Gui().ModalWindowOpened() ? Gui().LastOpenedGui() : ""; };
  press(KeyCode::Tab);
  press(KeyCode::Enter);
  EXPECT_EQ(open(), "ProfileScreen");
  press(KeyCode::Escape);
  EXPECT_EQ(open(), "");
  press(KeyCode::Tab);
  press(KeyCode::Enter);
  EXPECT_EQ(open(), "ChangeNameDialog");
  press(KeyCode::Escape);
  Input::Current().Press(KeyCode::LeftShift, true);
  press(KeyCode::Tab);
  press(KeyCode::Enter);
  EXPECT_EQ(open(), "ProfileScreen") << "backwards";
  press(KeyCode::Escape);
  press(KeyCode::Tab);
  const auto isMarked = [] { return bool(Scenes::FindNamed("KeyMark")); };
  EXPECT_TRUE(isMarked());
  Input::Current().cursorLocked = true;
  scene.Frames(2);
  EXPECT_FALSE(isMarked()) << "who plays presses nothing";
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(Lobby, ABattleIsLookedForUntilOneStops) {
  const auto isSearching = [] { return Scenes::Find<MatchPendingScreen>() != nullptr; };
  scene.Run(1);
  EXPECT_EQ(TapOn("_rightBlockGroup/_battleButton"), "");
  scene.Run(1);
  EXPECT_TRUE(Scenes::Find<InventoryStartScreen>()) << "first one looks at one's gear";
  EXPECT_EQ(Scenes::FindNamed("_battleText")->Find<Text>()->text, "Battle");
  EXPECT_EQ(TapOn("_rightBlockGroup/_battleButton"), "");
  EXPECT_TRUE(scene.RunUntil(isSearching));
  scene.Run(0.5);
  EXPECT_EQ(TapOn("_battleButton"), "_battleButton is not interactable") << "one search is enough";
  EXPECT_EQ(TapOn("pendingStopButton"), "");
  EXPECT_TRUE(scene.RunUntil([&] { return !isSearching(); }));
  EXPECT_FALSE(Matches().Matching());
  scene.Run(0.5);
  EXPECT_TRUE(Scenes::FindNamed("_currentScreenName")) << "the title is back in its place";
  EXPECT_EQ(TapOn("_rightBlockGroup/_battleButton"), "");
  EXPECT_TRUE(scene.RunUntil(isSearching)) << "once more";
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(Lobby, WhoCantEnterABattleIsSentIntoAnother) {
  Matches().TryStart();
  ASSERT_TRUE(scene.RunUntil([] { return Matches().Matching(); }));
  ServerHandlers::OnEvent("match_create", R"({"rn":"odd","gmt":"Deathmatch","sn":"BattleScene_Nowhere"})");
  ASSERT_TRUE(scene.RunUntil([] { return !Matches().Matching(); }, 20));
  EXPECT_TRUE(scene.RunUntil([] { return Matches().Matching(); }, 20)) << "without another press";
}

TEST(Interactions, AreStoredFlat) {
  const Interaction tree{.Name = "root",
                         .NestedInteractions = {{.Name = "A", .NestedInteractions = {{.Name = "A1"}}},
                                                {.Name = "B", .InteractionType = Interaction::Type::Emote}}};
  const std::vector<InteractionData> stored = Flattened(tree);
  std::string text;
  for (const InteractionData& data : stored) {
    text += Format("{0} {1}+{2}, ", data.Name, data.FirstChildIndex, data.ChildCount);
  }
  EXPECT_EQ(text, "root 1+2, A 2+1, A1 3+0, B 4+0, ");
  EXPECT_EQ(Rebuilt(stored).ToString(), "root\n A\n  A1\n B\n");
  EXPECT_EQ(Rebuilt({}).ToString(), "interaction\n");
  const InteractionData endless[] = {{.ChildCount = 1'000'000, .Name = "more than there is"}};
  EXPECT_TRUE(Rebuilt(endless).NestedInteractions.empty());
}

TEST(Interactions, DifferInWhatOneSees) {
  const Interaction wave{.Name = "Wave", .InteractionType = Interaction::Type::Emote, .Emotion = EmotionType::Wave};
  Interaction more{.Name = "More", .NestedInteractions = {wave}};
  const Interaction other{.Name = "More", .NestedInteractions = {Interaction::Back()}};
  EXPECT_FALSE(more.IsDifferentFrom(other)) << "nested entries are only counted";
  EXPECT_TRUE(more.Modify(wave));
  EXPECT_FALSE(more.Modify(wave)) << "it is the same already";
}

}  // namespace
}  // namespace game
