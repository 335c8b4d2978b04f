#pragma once
#include <algorithm>
#include <limits>
#include <unordered_map>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/PlaceChoice.h"
#include "game/battle/RespawnController.h"
#include "game/foundation/events/Broadcaster.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: nobody begins a battle in sight of an opponent, or comes back to life in front of one if there is a
// better place. No life begins inside another player, or ends at once.
class BeginningWatch final : public Watch {
 public:
  BeginningWatch() { Broadcaster::On<CurrentPlayerBecomesDead>() += {this, &BeginningWatch::OnDeath}; }

 private:
  void Look() override {
    const Ref<IGamePlayerController> me = LivingMe();
    if (!me) return WatchWhileDead();
    const bool isAwaited = FindController<IBattleModeController>()->SecondsToStart() > 0;
    const bool comesBack = std::exchange(m_isDead, false);
    // Leaves out whoever joins a running battle: that life began before this look, behind the loading picture.
    if (comesBack || isAwaited) {
      m_begun = Clock::Now();
      m_isFirstLife = isAwaited;
    }
    if (comesBack) WatchPlace(*me);
    if (Clock::Now() < m_begun + 0.5) WatchOthers(*me, isAwaited);
  }

  void WatchOthers(const IGamePlayerController& me, bool isAwaited) {
    constexpr double Glance = 0.2;              // seconds
    constexpr double ToGiveWay = 1;             // seconds until one of two players in one place has moved away
    constexpr float Inside = 0.5f, Sight = 30;  // metres
    constexpr float Walking = 1;                // metres a second
    for (const Ref<PlayerModel>& other : FindController<IBattleSceneController>()->OtherPlayerModels()) {
      const Ref<IGamePlayerController> player = other->Controller;
      if (!player || !player->IsInitialized() || player->IsDead()) continue;
      const Vec3 way = player->Object().Position() - me.Object().Position();
      const bool passes = glm::distance(std::exchange(m_ways[player], way), way) > Walking * Clock::FrameTime();
      const float distance = glm::length(way);
      if (distance < Inside && !passes)
        Tell(m_isFirstLife ? ToGiveWay : Glance, "one begins in {0}", player->NickName());
      if (isAwaited && distance < Sight && player->IsEnemy() && player->IsVisible())
        Tell(ToGiveWay, "one begins in sight of {0}, an opponent", player->NickName());
    }
  }

  static RespawnsCollection::Places PlacesOf(const IGamePlayerController& me) {
    return FindController<RespawnsCollection>()->For(*me.CurrentPlayerModel(),
                                                     FindController<IBattleModeController>()->CurrentMode());
  }

  void WatchWhileDead() {
    const auto me = FindController<IGamePlayerController>();
    m_isDead = me && me->IsDead();
    if (m_isDead) m_people = Everybody();
  }

  struct People {
    std::vector<Vec3> all, opponents;  // opponents: those who live
  };
  static People Everybody() {
    People people;
    const auto room = FindController<IBattleSceneController>();
    for (const Ref<PlayerModel>& player : room ? room->AllPlayerModels() : std::vector<Ref<PlayerModel>>()) {
      if (!IsPlaced(*player)) continue;  // nobody knows yet where this player is
      people.all.push_back(player->Controller->Object().Position());
      if (player->Controller->IsEnemy() && !player->Controller->IsDead()) people.opponents.push_back(people.all.back());
    }
    return people;
  }

  // Tells if the player comes back to life in an opponent's sight, though another place was better. Doesn't judge
  // after a long frame, or if opponents came back or fell in the same frame: what they saw then isn't known.
  void WatchPlace(const IGamePlayerController& me) {
    constexpr float Clearly = 3;       // metres
    constexpr float LongFrame = 0.1f;  // seconds
    const Vec3 here = me.Object().Position();
    const std::vector<Vec3>& before = m_people.opponents;
    const std::vector<Vec3> now = Everybody().opponents;
    const auto sees = [here](Vec3 opponent) { return Sees(opponent, here); };
    const bool isSeen = std::ranges::any_of(before, sees) && std::ranges::any_of(now, sees);
    if (!isSeen || before.size() != now.size() || Clock::FrameTime() > LongFrame) return;
    float nearest = std::numeric_limits<float>::max();
    for (const Vec3 opponent : before) nearest = std::min(nearest, glm::distance(opponent, here));
    const auto isBetter = [&](const Ref<RespawnController>& place) {
      return place->GetMinDistanceToPawn(m_people.all) > Clearly &&
             place->GetMinDistanceToPawn(before) > nearest + Clearly;
    };
    if (std::ranges::any_of(PlacesOf(me), isBetter))
      Tell(0, "one comes back to life before an opponent, and could elsewhere");
  }

  void OnDeath() {
    constexpr double Safe = 2.5;  // seconds for which nobody can be hurt
    if (Clock::Now() < m_begun + Safe) Tell(0, "one falls as one begins");
  }

  // Whether two who stand there see each other.
  static bool Sees(Vec3 one, Vec3 other) {
    constexpr Vec3 ToEyes{0, 0.7f, 0};
    return !Physics::CastLine(one + ToEyes, other + ToEyes, Layers::GetLayerMasks({"Level"}));
  }

  double m_begun = 0;  // when this life began or, for the first one, the battle
  bool m_isFirstLife = false;
  People m_people;  // where everybody was before the player came back to life
  bool m_isDead = false;
  std::unordered_map<Ref<IGamePlayerController>, Vec3> m_ways;  // from this player to the others, at the last look
};

}  // namespace game
