#pragma once
#include <set>
#include <string_view>

#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "engine/navigation/Navigation.h"
#include "engine/render/Camera.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Widgets.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/Objectives.h"
#include "game/battle/pickups/StuffController.h"
#include "game/bots/BotHelper.h"
#include "game/foundation/ControllersManager.h"
#include "game/hud/death/RespawnButton.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerComponent.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

// How well somebody plays.
struct Skill {
  double reaction = 0;          // seconds until one fires at who has come into sight
  float error = 0;              // degrees that one aims beside people, every third of a second in another direction
  bool sidesteps = false;       // while one fires
  float degreesAFrame = 37.5f;  // at most, when turning
  bool triesAll = false;        // does all that the keys can do, one thing right after the other
};

// For tests: plays battles as a person does, by keys, mouse and buttons alone.
class Hands {
 public:
  explicit Hands(TestScene& scene, Skill skill = {}) : m_scene(scene), m_skill(skill) {}

  void Hold(KeyCode key, bool isDown = true) {
    if (isDown != m_held.contains(int(key))) Input::Current().Press(key, isDown);
    isDown ? void(m_held.insert(int(key))) : void(m_held.erase(int(key)));
  }
  void Press(KeyCode key) {
    Hold(key);
    m_scene.Run(0.1);
    Hold(key, false);
    m_scene.Run(0.1);
  }
  void Fire(bool isDown) {
    if (std::exchange(m_isFiring, isDown) != isDown) Input::Current().Press(MouseButton::Left, isDown);
  }
  void Aim(bool isDown) {
    if (std::exchange(m_isAiming, isDown) != isDown) Input::Current().Press(MouseButton::Right, isDown);
  }
  void LetGo() {
    Fire(false);
    Aim(false);
    while (!m_held.empty()) Hold(KeyCode{*m_held.begin()}, false);
  }

  // Moves the mouse towards the place, as far as it gets in one frame.
  void LookAt(Vec3 place) {
    constexpr float PixelsPerDegree = 16 / 3.0f;  // so few that each frame turns a third of the way
    const float most = m_skill.degreesAFrame * PixelsPerDegree;
    const SceneObject& eye = Eye();
    const Vec3 way = place - eye.Position(), ahead = eye.Forward();
    const auto aside = [](Vec3 to) { return glm::degrees(std::atan2(to.x, to.z)); };
    const auto up = [](Vec3 to) { return glm::degrees(std::atan2(to.y, glm::length(Vec2(to.x, to.z)))); };
    const Vec2 error(DeltaAngle(aside(ahead), aside(way)), up(way) - up(ahead));
    m_mouse += glm::clamp(error * PixelsPerDegree, Vec2(-most), Vec2(most));
    Input::Current().MoveMouse(m_mouse);
  }

  // Looks around while the battle is counted down, but not in the last second. Call it before each frame.
  void LookAround() {
    constexpr Vec2 Aside{6, 1};  // pixels
    const auto mode = FindController<IBattleModeController>();
    if (mode && mode->SecondsToStart() > 1) Input::Current().MoveMouse(m_mouse += Aside);
  }
  bool AwaitBattle() {  // false: none begins
    return m_scene.RunUntil([this] { return LookAround(), IsInBattle(); }, 60);
  }

  // One frame of a fight: goes to what is to be taken or held, or to the nearest opponent, and fires at who is seen.
  // Without `fires` looks up as soon as an opponent is seen, and waits to be hit.
  void Hunt(bool fires = true) {
    const Ref<IGamePlayerController> prey = Prey();
    const bool isSeen = prey && IsSeen(*prey);
    const std::optional<Vec3> goal = Goal(prey);
    m_seen = isSeen ? m_seen + Clock::FrameTime() : 0;
    Fire(isSeen && fires && m_seen >= m_skill.reaction);
    if (isSeen && !fires) {
      LookAt(Eye().Position() + Vec3(0, 2, 0) + Eye().Forward());
    } else if (isSeen) {
      LookAt(prey->Object().Position() + Vec3(0, 0.3f, 0) + Miss(*prey));
    } else if (goal) {
      const Vec3 me = Me()->Object().Position();
      const NavPath way = NavMesh::Current().Plan(me, *goal);
      for (const Vec3& corner : way.corners) {
        if (glm::distance(Vec2(corner.x, corner.z), Vec2(me.x, me.z)) < 0.7f) continue;
        LookAt({corner.x, Eye().Position().y, corner.z});
        break;
      }
    }
    const bool isFar =
        isSeen ? m_skill.sidesteps && IsFartherThan(10, prey->Object().Position()) : goal && IsFartherThan(1, *goal);
    Hold(KeyCode{'w'}, isFar);
    const bool isLeft = std::fmod(Clock::Now(), 1.4) < 0.7;
    Hold(KeyCode{'a'}, m_skill.sidesteps && isSeen && isLeft);
    Hold(KeyCode{'d'}, m_skill.sidesteps && isSeen && !isLeft);
    m_scene.Frames();
  }

  // One frame of a battle: fights, or is dead and comes back.
  void Play() {
    if (!Me()->IsDead()) {
      if (m_skill.triesAll) TryAll();
      return Hunt();
    }
    LetGo();
    Tap<RespawnButton>("respawnButton");
    m_scene.Frames();
  }
  void Battle() {
    while (IsInBattle()) Play();
    LetGo();
  }
  // Gives this client's player the ability in place of the one that was brought along.
  static void Equip(const std::string& ability) {
    auto& slot = dynamic_cast<PlayerComponent&>(*Me()->PlayerAbilityController());
    slot.OnPlayerUnInitialized();
    Me()->CurrentPlayerModel()->Weapons.ActiveAbility = AbilityModel(ability);
    slot.OnPlayerInitialized();
    auto& weapons = dynamic_cast<PlayerComponent&>(*Me()->PlayerWeaponController());
    weapons.OnPlayerUnInitialized();
    weapons.OnPlayerInitialized();  // takes the ability into the hands
  }
  static bool IsInBattle() {
    const auto mode = FindController<IBattleModeController>();
    return mode && mode->IsBattleInProgress() && Me();
  }

  // Taps on the middle of the thing with that name; does nothing while it isn't there.
  template <class Kind = Button> void Tap(std::string_view name) {
    for (const Ref<Kind>& button : Scenes::FindAll<Kind>()) {
      if (button->Object().name != name) continue;
      engine::Tap(button->Object());
      return m_scene.Run(0.2);
    }
  }

  static Ref<IGamePlayerController> Me() { return FindController<IGamePlayerController>(); }

 private:
  static constexpr float Sight = 25;

  static Ref<IBattleSceneController> Hub() { return FindController<IBattleSceneController>(); }
  static SceneObject& Eye() { return Hub()->MainCamera()->Object(); }
  static bool IsSeen(const IGamePlayerController& other) {
    return !IsFartherThan(Sight, other.Object().Position()) && BotHelper::FindAim(*Me(), other);
  }
  // The nearest opponent who is seen, or else the nearest.
  static Ref<IGamePlayerController> Prey() {
    Ref<IGamePlayerController> nearest;
    const auto distance = [](const auto& to) {
      constexpr float Hidden = 1000;
      return glm::distance(Me()->Object().Position(), to->Object().Position()) + (IsSeen(*to) ? 0 : Hidden);
    };
    for (const Ref<PlayerModel>& other : Hub()->EnemyModels()) {
      const Ref<IGamePlayerController> player = other->Controller;
      if (!player || player->IsDead()) continue;
      if (!nearest || distance(player) < distance(nearest)) nearest = player;
    }
    return nearest;
  }

  static bool IsFartherThan(float distance, Vec3 place) {
    return glm::distance(place, Me()->Object().Position()) > distance;
  }
  static std::optional<Vec3> Goal(const Ref<IGamePlayerController>& prey) {
    const auto& controllers = ControllersManager::Instance();
    std::vector<Vec3> goals;
    for (const Ref<StuffController>& stuff : Scenes::FindAll<StuffController>()) {
      if (stuff->IsActiveAndEnabled()) goals.push_back(stuff->Object().Position());
    }
    if (const auto points = controllers.GetController<IControlPointCollection>()) {
      for (const Ref<IControlPoint>& point : points->ControlPoints()) {
        if (point->CurrentOwner() != Me()->CurrentPlayerModel()->Team) goals.push_back(point->Position());
      }
    }
    const auto distance = [](Vec3 to) { return glm::distance(Me()->Object().Position(), to); };
    const auto nearest = std::ranges::min_element(goals, {}, distance);
    if (nearest != goals.end()) return *nearest;
    return prey ? std::optional(prey->Object().Position()) : std::nullopt;
  }

  // Tries all keys, round after round. Each key is held from one second of the round to another.
  void TryAll() {
    constexpr double Round = 13;
    constexpr struct {
      KeyCode key;
      double from, to;
    } Keys[] = {{KeyCode{'e'}, 1.87, 4},  {KeyCode{'r'}, 7, 7.1},   {KeyCode{' '}, 8, 8.1},  {KeyCode{'f'}, 9, 9.1},
                {KeyCode{'c'}, 10, 10.1}, {KeyCode{'q'}, 11, 11.1}, {KeyCode::Tab, 12, 12.9}};
    const double now = std::fmod(Clock::Now(), Round);
    const auto isNow = [now](double from, double to) { return now >= from && now < to; };
    Aim(isNow(1, 1.8) || isNow(5.5, 6.5) || isNow(11.05, 11.5));
    for (const auto& [key, from, to] : Keys) Hold(key, isNow(from, to));
  }

  Vec3 Miss(const IGamePlayerController& prey) {
    constexpr double Steady = 0.33;  // seconds
    if (Clock::Now() > m_steadyUntil) {
      m_steadyUntil = Clock::Now() + Steady;
      m_miss = {m_chance.Between(-1, 1), m_chance.Between(-0.5f, 0.5f), m_chance.Between(-1, 1)};
    }
    const float distance = glm::distance(Eye().Position(), prey.Object().Position());
    return m_miss * distance * std::tan(glm::radians(m_skill.error));
  }

  TestScene& m_scene;
  const Skill m_skill;
  double m_seen = 0, m_steadyUntil = 0;
  Vec3 m_miss{0};
  Random m_chance{1};
  std::set<int> m_held;
  bool m_isFiring = false, m_isAiming = false;
  Vec2 m_mouse{0};
};

}  // namespace game
