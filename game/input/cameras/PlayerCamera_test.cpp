#include <filesystem>

#include "engine/audio/Audio.h"
#include "engine/core/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/battle/BattleFinishedData.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/input/cameras/AbstractCameraController.h"
#include "game/input/cameras/CameraDamper.h"
#include "game/input/cameras/CameraShake.h"
#include "game/input/cameras/ICameraFOVController.h"
#include "game/input/cameras/IPlayerCameraController.h"
#include "game/input/cameras/InventoryCameraController.h"
#include "game/player/movement/TestMover.h"
#include "game/session/room/PhotonTransformViewCustom.h"
#include "game/weapons/firstperson/UFPSCustomCharacterBehaviour.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct PlayerCamera : testing::TestWithParam<CameraStyle> {
  // Turns the view for half a second, at `rate` frames a second. Gives by how many degrees it has turned: pitch, yaw.
  Vec3 Turned(Vec3 perSecond, int rate) {
    SettingsModel::Instance().CurrentConfig().CameraStyle.Type = GetParam();
    holder->SetRotation(FromEuler({0, 0, 0}));
    battle.input.look = perSecond / float(rate);
    for (int i = 0; i < rate / 2; ++i) Engine::Current().Step(1.0 / rate);
    battle.input.look = Vec3(0);
    for (int i = 0; i < rate / 2; ++i) Engine::Current().Step(1.0 / rate);
    const Vec3 angles = ToEuler(holder->Rotation());
    return {DeltaAngle(0, angles.x), DeltaAngle(0, angles.y), DeltaAngle(0, angles.z)};
  }
  TestBattle battle{R"("PlayerStateController": {}, "PlayerCameraController": {})"};
  Ref<SceneObject> holder = battle.me->CameraInfo()->cameraHolder;
  Ref<IPlayerCameraController> camera = battle.me->Object().Find<IPlayerCameraController>();
};

TEST_P(PlayerCamera, TurnsEquallyFarAtEveryFrameRate) {
  const Vec3 slow = Turned({-45, 60, 0}, 30), quick = Turned({-45, 60, 0}, 144);
  EXPECT_GT(slow.y, 20);
  EXPECT_LT(slow.x, -10);
  EXPECT_NEAR(slow.y, quick.y, slow.y * 0.05f);
  EXPECT_NEAR(slow.x, quick.x, -slow.x * 0.05f);
  EXPECT_NEAR(slow.z, 0, 0.01f);
  if (GetParam() == CameraStyle::Direct) EXPECT_NEAR(slow.y, 35, 3) << "for 30 degrees, at the default sensitivity";
}

TEST_P(PlayerCamera, StandsStillWhileOneIsStunnedAndAfterTheBattle) {
  const auto turned = [this] { return Turned({0, 90, 0}, 60).y; };
  battle.me->isStunned = true;
  EXPECT_NEAR(turned(), 0, 0.01f);
  battle.me->isStunned = false;
  EXPECT_GT(turned(), 20);
  camera->ChangeActiveRotateCamera(false);
  EXPECT_NEAR(turned(), 0, 0.01f);
  camera->ChangeActiveRotateCamera(true);
  EXPECT_GT(turned(), 20);
  Broadcaster::Raise(BattleFinished{nullptr});
  EXPECT_NEAR(turned(), 0, 0.01f);
}

TEST_P(PlayerCamera, NeverLooksPastStraightUp) {
  EXPECT_GT(Turned({-9000, 0, 0}, 60).x, -89.1f);
  EXPECT_NEAR(camera->LookAngle(), -89, 0.1f);
}

TEST_P(PlayerCamera, AimingWeaponsAndAimAssistSlowItDown) {
  const float free = Turned({0, 90, 0}, 60).y;
  camera->ChangeSensCam(0.5f);
  camera->ChangeSensWeaponCam(0.8f);
  EXPECT_NEAR(Turned({0, 90, 0}, 60).y, free * 0.4f, 0.5f);
  SettingValue<float>& wished = TheGame::ioc().getClass<IClientSettings>()->Controls().CameraSens;
  wished.SetValue(wished / 2);
  EXPECT_NEAR(Turned({0, 90, 0}, 60).y, free * 0.2f, 0.5f) << "and so does the player";
  wished.SetValue(0);
  EXPECT_GT(Turned({0, 90, 0}, 60).y, 0.2f) << "but he can't stop it";
}

INSTANTIATE_TEST_SUITE_P(Styles, PlayerCamera, testing::Values(CameraStyle::Direct, CameraStyle::Inertial));

TEST(PlayerCameraOfAGun, IsKickedUpAndComesBack) {
  TestBattle battle{R"("PlayerStateController": {}, "PlayerWeaponController": {}, "PlayerCameraController": {})"};
  const SceneObject& view = *battle.me->CameraInfo()->cameraTransform;
  battle.input.eFireChangeState.Raise(false, true);
  battle.scene.Run(1.5);
  EXPECT_GT(view.Forward().y, 0.005f);
  battle.input.eFireChangeState.Raise(false, false);
  battle.scene.Run(3);
  EXPECT_LE(view.Forward().y, 0.005f);
}

struct PlayerCameraAfterASlide : testing::Test {
  PlayerCameraAfterASlide() { battle.scene.Run(1); }
  void Slide() {
    battle.input.move = {0, 1};
    battle.scene.Run(1.1);  // only a runner can slide
    battle.input.Tackle.Raise();
    battle.input.move = {0, 0};
    battle.scene.Run(0.3);
    EXPECT_GT(camera->LookAngle(), before + 2);
  }

  TestBattle battle{MovingPlayer() + R"(, "PlayerCameraController": {}, "CameraAnimationController": {})"};
  const Ref<IPlayerCameraController> camera = battle.me->Object().Find<IPlayerCameraController>();
  const float before = camera->LookAngle();
};

TEST_F(PlayerCameraAfterASlide, LooksAsHighAsBeforeAlsoAfterAJump) {
  for (const bool jumps : {false, true}) {
    Slide();
    if (jumps) battle.me->StateController()->SetState(PlayerStateController::PlayerState::Jumping);
    battle.scene.Run(5);
    EXPECT_NEAR(camera->LookAngle(), before, 0.1f);
  }
}

TEST_F(PlayerCameraAfterASlide, LooksAsFarToBothSidesOfItsWayMeanwhile) {
  SceneObject& holder = *battle.me->CameraInfo()->cameraHolder;
  for (const float side : {-1.0f, 1.0f}) {
    Slide();
    battle.input.look = {0, 600 * side, 0};
    battle.scene.Run(0.4);
    EXPECT_NEAR(side * DeltaAngle(0, ToEuler(holder.Rotation()).y), 63, 6);
    battle.input.look = Vec3(0);
    battle.scene.Run(5);
    holder.SetRotation(FromEuler({0, 0, 0}));
  }
}

TEST_F(PlayerCameraAfterASlide, OthersSeeOneLookUp) {
  const auto& told = *battle.me->Object().Find<PhotonTransformViewCustom>();
  const float ahead = told.VerticalLookAngle;
  battle.input.look = {-20, 0, 0};
  battle.scene.Run(0.5);
  EXPECT_GT(told.VerticalLookAngle, ahead + 5);
}

TEST_F(PlayerCameraAfterASlide, LooksStraightAheadInTheNextLife) {
  Slide();
  battle.me->isDead = true;
  battle.me->LocalPlayerStartDying.Raise({});
  battle.me->StateController()->SetState(PlayerStateController::PlayerState::Dead);
  battle.scene.Run(1);
  battle.me->isDead = false;
  battle.me->StateController()->SetState(PlayerStateController::PlayerState::Idle);
  battle.me->LocalPlayerRespawned.Raise(*battle.me);
  battle.scene.Run(1);
  EXPECT_NEAR(camera->LookAngle(), before, 0.1f);
  const Ref<SceneObject> eye = Scenes::FindNamed("Shake");
  const float height = eye->LocalPosition().y;
  eye->Find<UFPSCustomCharacterBehaviour>()->OnGrounded(0.5f);
  battle.scene.Run(0.1);
  EXPECT_LT(eye->LocalPosition().y, height) << "and dips as one lands";
}

TEST(FieldOfView, GoesWhereItIsSentLastAndBackInTheNextLife) {
  TestBattle battle{R"("CameraFOVController": {})"};
  const auto view = battle.me->Object().Find<ICameraFOVController>();
  const Camera& eye = *battle.me->CameraInfo()->mainCamera;
  battle.scene.Frames(2);
  const float usual = eye.fieldOfView;
  view->ChangeBaseFOV(0.5f, 1);
  battle.scene.Run(0.3);
  EXPECT_LT(eye.fieldOfView, usual - 2);
  view->ChangeBaseFOV(1, 0.1f);
  battle.scene.Run(0.2);
  EXPECT_EQ(eye.fieldOfView, usual);
  view->ChangeBaseFOVMax(0.2f, 0.1f, /*isSmooth=*/false);
  battle.scene.Run(0.2);
  EXPECT_GT(eye.fieldOfView, usual + 2);
  battle.me->LocalPlayerRespawned.Raise(*battle.me);
  EXPECT_EQ(eye.fieldOfView, usual);
  for (const float wider : {0.2f, 0.0f}) {
    view->ChangeBaseFOVMax(wider, 0.1f, /*isSmooth=*/true);
    battle.scene.Run(1);
    EXPECT_FLOAT_EQ(eye.fieldOfView, usual * (1 + wider));
  }
  view->ChangeAdditiveFOV([](float share) { return 8 - 8 * share; }, 0.2f);
  battle.scene.Run(0.3);
  EXPECT_EQ(eye.fieldOfView, usual) << "a shot's kick is over";
}

TEST(InventoryCamera, GoesWithTheFinger) {
  TestScene scene;
  ControllersManager::Init();
  TestScene::Put("View.prefab", R"({"children": [{"name": "Eye", "components": {"Camera": {}}}], "components": {
      "InventoryCameraController": {"targetCamera": "Eye", "minZoomDistance": 0, "maxZoomDistance": 5}}})");
  const SceneObject& view = SceneObject::Copy(*Resources::Load<SceneObject>("View"));
  const auto camera = view.Find<InventoryCameraController>();
  camera->SetMinMaxY(-30, 30);
  const auto face = [&] { return camera->Camera()->ToViewport({0, 0, -0.2f}); };
  const Vec3 before = face();
  camera->Navigate({40, 0});
  scene.Run(1);
  const Vec3 turned = face();
  EXPECT_GT(turned.x, before.x);
  camera->Navigate({-40, 40});
  scene.Run(1);
  EXPECT_GT(face().y, before.y);
  camera->Navigate({40, -40});
  scene.Run(1);
  camera->Zoom(100);
  scene.Run(1);
  EXPECT_GT(face().z, turned.z + 1) << "as two fingers close";
  camera->Zoom(900);
  scene.Run(1);
  EXPECT_NEAR(face().z, before.z + 5, 0.1f) << "and no farther";
  camera->ResetTransform();
  scene.Run(1);
  EXPECT_EQ(face(), before) << "whoever comes back sees all of it";
  camera->Navigate({0, 900});
  scene.Run(1);
  EXPECT_NEAR(camera->Camera()->Object().Forward().y, 0.5f, 0.01f) << "from 30 degrees below at most";
}

TEST(CameraDamper, LagsBehindWhoWalksAndCatchesUp) {
  using enum CameraDamper::DampingMode;
  TestScene scene;
  SceneObject& walker = SceneObject::Create("Walker");
  auto& damper = scene.Add<CameraDamper>();
  damper.Initialize(walker);
  for (const auto mode : {Interpolation, Spring}) {
    damper.SwitchMode(mode);
    const auto offsetAfter = [&](int frames, Vec3 step) {
      Vec3 offset{0};
      for (; frames > 0; --frames) {
        walker.SetPosition(walker.Position() + step);
        scene.Frames();
        offset = damper.CalculateOffset();
      }
      return offset.x;
    };
    EXPECT_LT(offsetAfter(60, {0.05f, 0, 0}), -0.05f) << int(mode);
    EXPECT_NEAR(offsetAfter(180, Vec3(0)), 0, 0.01f) << int(mode);
  }
}

TEST(CameraDamper, LagsEquallyFarAtEveryFrameRate) {
  TestScene scene;
  SceneObject& walker = SceneObject::Create("Walker");
  auto& damper = scene.Add<CameraDamper>();
  std::vector<float> lags;
  for (const int rate : {36, 144}) {
    damper.Initialize(walker);
    lags.push_back(0);
    for (int frame = 0; frame < 3 * rate; ++frame) {
      walker.SetPosition(walker.Position() + Vec3(3 / float(rate), 0, 0));
      Engine::Current().Step(1.0 / rate);
      lags.back() = damper.CalculateOffset().x;
    }
  }
  EXPECT_LT(lags[0], -0.1f);
  EXPECT_NEAR(lags[0], lags[1], 0.03f);
}

TEST(CameraShake, ComesToRestWhereItWas) {
  TestScene scene;
  SceneObject& above = SceneObject::Create("Above");
  SceneObject& eye = SceneObject::Create("Eye", above);
  eye.Add<Camera>();
  eye.Add<CameraShake>();
  CameraShake::ShakeAt({0, 0, 20});
  scene.Frames(3);
  EXPECT_EQ(eye.Position(), Vec3(0)) << "too far away";
  CameraShake::ShakeAt({0, 0, 5});
  float farthest = 0;
  for (int frame = 0; frame < 25; ++frame) {
    above.SetPosition({float(frame), 0, 0});
    scene.Frames();
    farthest = std::max(farthest, glm::distance(eye.Position(), above.Position()));
  }
  EXPECT_GT(farthest, 5);
  CameraShake::ShakeAt({24, 0, 5});  // a second shake, before the first is over
  scene.Run(1);
  EXPECT_EQ(eye.Parent(), Ref(above));
  EXPECT_NEAR(glm::distance(eye.Position(), above.Position()), 0, 1e-4f);
}

struct Spectator : AbstractCameraController {
  using AbstractCameraController::CheckCollision;
};

struct SpectatorInBattle : testing::Test {
  SpectatorInBattle() {
    eye.Add<Camera>();
    eye.Add("AudioListener");
    Component& spectator = *eye.Add("SpectatorCameraController");
    EXPECT_TRUE(SetField(spectator, "m_Data", R"("Data/SpectatorCameraContainer")"));
    EXPECT_TRUE(SetField(spectator, "_offset", "0.2"));  // as in `Battle/Common`
    ControllersManager::Instance().AddController(battle.me);
    battle.me->StateController()->SetState(PlayerStateController::PlayerState::Dead);
    battle.scene.Frames(3);
    battle.me->CameraInfo()->cameraTransform->SetRotation(FromEuler({80, 0, 0}));
  }
  void Die() { battle.me->LocalPlayerStartDying.Raise({.Killer = battle.opponent}); }

  TestBattle battle{R"("PlayerStateController": {})"};
  SceneObject& eye = SceneObject::Create("Eye");
};

TEST_F(SpectatorInBattle, LooksUpFromTheGroundWhenNobodyIsLeftToWatch) {
  battle.opponent->isDead = true;
  Die();
  battle.scene.Run(1);
  EXPECT_LT(eye.Forward().y, -0.6f) << "at the own body";
  battle.scene.Run(3);
  EXPECT_GT(eye.Forward().y, -0.3f);
}

TEST_F(SpectatorInBattle, SeesAndHearsOnlyUntilTheNextLife) {
  for (const bool isDead : {true, false, true, false}) {
    isDead ? Die() : battle.me->LocalPlayerRespawned.Raise(*battle.me);
    battle.scene.Run(0.5);
    EXPECT_EQ(eye.Find<AudioListener>()->IsEnabled(), isDead);
    EXPECT_EQ(eye.Find<Camera>()->IsEnabled(), isDead);
    EXPECT_NE(battle.me->CameraInfo()->mainCamera->IsEnabled(), isDead) << "one's own eyes";
  }
}

TEST_F(SpectatorInBattle, StandsBehindAKillerAtOnceWhomAWallHides) {
  SceneObject& wall = SceneObject::Create("Wall");
  wall.layer = Layers::Index("Level");
  wall.SetPosition({0, 0, 5});
  wall.Add<BoxCollider>().size = {20, 20, 1};
  Die();
  battle.scene.Run(1.5);
  EXPECT_GT(eye.Forward().y, -0.1f);
}

// A hundred times on each map somebody kills the local player, and runs on through the map.
TEST_F(SpectatorInBattle, KeepsTheKillerInThePicture) {
  constexpr Vec3 Away{1000, 0, 0}, Middle{0, 0.9f, 0};
  const Camera& camera = *eye.Find<Camera>();
  const LayerMask walls = Layers::GetLayerMasks({"Level"});
  SceneObject& killer = battle.opponent->Object();
  const Ref<SceneObject> head = battle.opponent->HeadPoint();
  engine::Random chance(1);
  for (const std::string& name : BattleMaps()) {
    SceneObject& map = SceneObject::Copy(*Resources::Load<SceneObject>(name), {.position = Away});
    const TriangleMesh& ground = *map.FindChild("PlayerCollisionLayer")->Find<MeshCollider>()->mesh;
    const NavMesh ways(ground.points, ground.triangles);
    const std::vector<Vec3>& corners = ways.Vertices();
    int frames = 0, seen = 0, inside = 0, near = 0, leaps = 0, whirls = 0, steep = 0;
    for (int deaths = 0; deaths < 100;) {
      const auto place = [&] { return corners[std::size_t(chance.Below(int(corners.size())))]; };
      const Vec3 start = map.FindChild("Spawn" + std::to_string(deaths % 12))->LocalPosition();
      NavPath way = ways.Plan(start, place());
      if (way.partial || way.corners.size() < 3) continue;
      ++deaths;
      killer.SetPosition(start + Away + Middle);
      battle.me->Object().SetPosition(way.corners[1] + Away + Middle);
      battle.scene.Frames();
      Die();
      float before = 0;
      Vec3 looked = eye.Forward();
      for (int frame = 0; frame < 5 * 60; ++frame) {
        const Vec3 now = killer.Position() - Away - Middle;
        if (way.corners.size() > 1 && glm::distance(now, way.corners.front()) < 0.1f)
          way.corners.erase(way.corners.begin());
        const Vec3 next = MoveTowards(now, way.corners.front(), 5 / 60.0f), step = way.corners.front() - now;
        const float yaw = glm::degrees(std::atan2(step.x, step.z));
        killer.SetRotation(FromEuler({0, MoveTowardsAngle(ToEuler(killer.Rotation()).y, yaw, 6), 0}));
        killer.SetPosition(next + Away + Middle);
        battle.scene.Frames();
        inside += !Physics::Overlap(eye.Position(), 0.1f, walls).empty();
        if (frame < 40) continue;  // at first the player sees their own body
        const Vec3 at = camera.ToViewport(head->Position());
        const float distance = glm::distance(eye.Position(), head->Position());
        ++frames;
        seen += at.z > 0 && std::abs(at.x - 0.5f) < 0.5f && std::abs(at.y - 0.5f) < 0.5f &&
                !Physics::CastLine(eye.Position(), head->Position(), walls);
        near += distance < 1.1f;
        steep += eye.Forward().y < -0.6f && frame > 50;
        leaps += frame > 110 && distance - before > 0.1f;
        before = distance;
        whirls += Angle(std::exchange(looked, eye.Forward()), eye.Forward()) > 8 && frame > 50;
      }
      battle.me->LocalPlayerRespawned.Raise(*battle.me);
    }
    EXPECT_GT(seen, 0.99 * frames) << name;
    EXPECT_EQ(inside, 0) << name << ": in a wall";
    EXPECT_LT(near, 0.004 * frames) << name << ": in a head";
    EXPECT_EQ(leaps, 0) << name;
    EXPECT_LT(whirls, 0.001 * frames) << name << ": degrees a frame";
    EXPECT_LT(steep, 0.006 * frames) << name << ": down on a head";
    map.DestroyNow();
  }
}

// The camera stands in or behind a corner of a room, and looks at something in that room.
TEST(Spectator, StaysOffTheWalls) {
  TestScene scene;
  ControllersManager::Init();
  for (const Vec3 wall : {Vec3(-1, 0, 0), Vec3(0, 0, -1)}) {
    auto& box = scene.Add<BoxCollider>();
    box.Object().SetPosition(wall * 5.5f);
    box.size = Vec3(12) - glm::abs(wall) * 11.0f;
  }
  auto& spectator = scene.Add<Spectator>();
  for (const Vec3 at : {Vec3(-6, 0, -4), Vec3(-4, 0, -6), Vec3(-6, 0, -6), Vec3(-4.9f, 0, 0)}) {
    for (const float offset : {0.0f, 2.0f}) {
      spectator.Object().SetPosition(at);
      spectator.CheckCollision({-4.4f, 0, -4.4f}, offset, Physics::AllLayers);
      const Vec3 now = spectator.Object().Position();
      EXPECT_TRUE(now.x > -4.85f && now.z > -4.85f) << now.x << " " << now.z;
      EXPECT_TRUE(now.x < -4 || at.z == 0) << "nor past what it looks at";
    }
  }
}

// Looks over the shoulders of somebody who stands or lies at random places.
TEST(Spectator, NeverLooksThroughAWallOfAnyMap) {
  for (const auto& file : std::filesystem::directory_iterator("build/content/resources/Maps")) {
    if (file.path().extension() != ".prefab") continue;
    TestScene scene("[]", "build/content");
    ControllersManager::Init();
    const std::string map = "Maps/" + file.path().stem().string();
    SceneObject::Copy(*Resources::Load<SceneObject>(map));
    auto& camera = SceneObject::Create("Eye").Add<Camera>();
    camera.aspect = 2.2f;
    auto& spectator = camera.Object().Add<Spectator>();
    const LayerMask walls = Layers::GetLayerMasks({"Level"});
    const Vec4 corner = glm::inverse(camera.Projection()) * Vec4(1, 1, -1, 1);
    const float nearest = glm::length(Vec3(corner) / corner.w);

    Random random{5};
    int seen = 0, inside = 0;
    for (int i = 0; i < 20'000; ++i) {
      const Vec3 above{random.Between(-50, 50), random.Between(1, 8), random.Between(-50, 50)};
      const auto ground = Physics::Cast({above, {0, -1, 0}}, 10, walls);
      if (!ground || ground->normal.y < 0.7f) continue;
      const auto hasRoom = [&](float height) {
        return Physics::Overlap(ground->point + Vec3(0, height, 0), 0.35f, walls).empty();
      };
      if (!hasRoom(0.45f) || !hasRoom(1.4f)) continue;
      const bool lies = i % 4 == 0;
      const Vec3 target = ground->point + Vec3(0, lies ? 0.12f : 1.6f, 0);
      const Vec3 behind = FromEuler({0, random.Between(0, 360), 0}) * Vec3(0.6f, 0, -2.5f);
      camera.Object().SetPosition(ground->point + Vec3(0, 0.8f, 0) + behind);
      spectator.CheckCollision(target, i % 2 ? 0.0f : 2.0f, walls);
      ++seen;
      inside += !Physics::Overlap(camera.Object().Position(), nearest, walls).empty();
    }
    EXPECT_GT(seen, 1000) << map;
    EXPECT_EQ(inside, 0) << map << ", of " << seen;
  }
}

}  // namespace
}  // namespace game
