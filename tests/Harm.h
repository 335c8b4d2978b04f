#pragma once
#include <ctime>
#include <string>

#include "engine/net/NetObject.h"
#include "engine/testing/TestScene.h"
#include "game/abilities/IRadarInstance.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/pickups/StuffController.h"
#include "game/battle/score/IPointsController.h"
#include "game/player/Claims.h"

namespace game {

// For tests: finds the harm that a stranger's packets do to the local player, who only stands there.
class Harm {
 public:
  Harm(TestScene& scene, const std::string& said) : m_scene(scene), m_said(&said) {}

  bool isHosts = false;    // the stranger leads the room: may end the battle, and set all scores
  std::string found;       // each kind of harm once; empty: none
  std::string toldBefore;  // what the stranger said before the first harm

  void Frames(int count) {
    constexpr double LongestFrame = 1;  // seconds
    for (; count > 0; --count) {
      const double start = ProcessorTime();
      m_scene.Frames();
      if (ProcessorTime() - start > LongestFrame) Tell("everybody's game stood still");
      Compare(Look());
      LookAround();
    }
  }
  void Tell(const std::string& what) {
    if (found.empty()) toldBefore = *m_said;
    if (found.find(what) == found.npos) found += what + "; ";
  }

 private:
  struct View {
    bool isThere = false, isDead = false, isStunned = false, isMarked = false, isOver = false;
    int health = 0, deaths = 0, kills = 0, othersScore = 0;
    std::ptrdiff_t hisThings = 0, roomsThings = 0;
    float timeToEnd = 0;
    Vec3 place{0};
  };

  static double ProcessorTime() {  // seconds that this thread has worked
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
  }

  static View Look() {
    const auto hub = FindController<IBattleSceneController>();
    const auto mode = FindController<IBattleModeController>();
    const Ref<PlayerModel> me = hub ? hub->MyPlayer() : nullptr;
    if (!me || !mode || !me->Controller) return {};
    const IGamePlayerController& player = *me->Controller;
    const StatPlayer& row = player.PointsController()->StatInfo();
    const auto thingsOf = [](Actor owner) {
      return std::ranges::count_if(Scenes::FindAll<NetObject>(Which::All), [&](const auto& object) {
        return object->Owner() == owner && !object->IsForWhoNeedsIt();
      });
    };
    const auto radar = player.Object().Find<IRadarInstance>();
    return {.isThere = player.View()->IsMine() && player.Object().IsActive(),
            .isDead = player.IsDead(),
            .isStunned = player.IsStunned(),
            .isMarked = radar && radar->IsMarked(),
            .isOver = mode->IsEndBattle(),
            .health = player.Health().hp + player.Health().armor,
            .deaths = row.deaths,
            .kills = row.kills,
            .othersScore = hub->EnemyScore(),
            .hisThings = thingsOf(Room::Current().Me().actor),
            .roomsThings = thingsOf({}),
            .timeToEnd = mode->TimeToEnd(),
            .place = player.Object().Position()};
  }

  void Compare(const View& now) {
    constexpr float Pushed = 3;   // metres that the player may be pushed by whoever comes to stand in the same place
    constexpr int MostKills = 3;  // strangers may say that the player killed them, as often as one can die in a visit
    if (!m_before.isThere || (isHosts && now.isOver)) return;
    if (!now.isThere) return Tell("he has no body");
    if (now.isDead) Tell("he died");
    if (now.health < m_before.health) Tell("he was hurt");
    if (now.isStunned) Tell("he was stunned");
    if (now.isMarked) Tell("he was marked");
    if (glm::distance(now.place, m_before.place) > Pushed) Tell("he was moved");
    if (now.hisThings != m_before.hisThings) Tell("his things came or went");
    if (now.timeToEnd > m_before.timeToEnd + 1) Tell("the battle got longer");
    if (isHosts) return;
    if (now.isOver) Tell("the battle ended");
    if (now.deaths != m_before.deaths) Tell("a death was made up");
    if (now.roomsThings != m_before.roomsThings) Tell("the room's things came or went");
    if (now.kills > m_before.kills + MostKills) Tell("he has killed too many");
    if (now.othersScore != m_before.othersScore) Tell("the others scored");
  }

  // A push, or a pickup that vanishes, is harm unless somebody near can have done it.
  void LookAround() {
    constexpr float Touch = 2, Arm = 3, Step = 0.01f;  // metres
    const auto hub = FindController<IBattleSceneController>();
    const Ref<PlayerModel> me = hub ? hub->MyPlayer() : nullptr;
    if (!m_before.isThere || !me || !me->Controller ||
        (isHosts && FindController<IBattleModeController>()->IsEndBattle()))
      return;
    const auto isNear = [&](const Ref<PlayerModel>& player, Vec3 place, float metres) {
      return player->Controller && glm::distance(player->PlayerTransform->Position(), place) < metres;
    };
    const Vec3 place = me->PlayerTransform->Position();
    const std::vector<Ref<PlayerModel>> others = hub->OtherPlayerModels(), all = hub->AllPlayerModels();
    const bool isTouched = std::ranges::any_of(others, [&](const auto& o) { return isNear(o, place, Touch); });
    if (m_place && !isTouched && !m_wasTouched && glm::distance(place, *m_place) > Step) Tell("nobody pushed him");
    m_place = place;
    m_wasTouched = isTouched;

    for (const auto& [pickup, lay] : m_pickups) {
      const auto reaches = [&](const auto& player) { return isNear(player, lay, Displacement + Arm); };
      const bool isGone = !pickup || !pickup->Object().IsActive();
      if (isGone && !isHosts && std::ranges::none_of(all, reaches)) Tell("a pickup vanished");
    }
    m_pickups.clear();
    for (const auto& pickup : Scenes::FindAll<StuffController>())
      m_pickups.emplace_back(pickup, pickup->Object().Position());
  }

  TestScene& m_scene;
  const std::string* m_said;
  std::optional<Vec3> m_place;
  bool m_wasTouched = false;
  std::vector<std::pair<Ref<StuffController>, Vec3>> m_pickups;
  const View m_before = Look();
};

}  // namespace game
