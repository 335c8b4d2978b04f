#pragma once
#include <functional>

#include "engine/net/NetObject.h"
#include "game/bots/BotPath.h"
#include "game/player/PlayerComponent.h"

namespace engine {
class NavAgent;
}  // namespace engine

namespace game {

class BotController;
class BotNavMeshController;
class AnimationSyncController;
struct IGamePlayerController;

// Walks and turns a bot. Only the master's copy is told what to do, and all copies show it.
class BotMoveController final : public PlayerComponent, public NetState {
 public:
  using Needs = Beside<NavAgent, BotNavMeshController, BotController>;
  static constexpr int Order = 1;  // runs after BotController, which decides what the bot does

  void TakePath();  // takes the path that begins nearest to the bot

  // The master calls one of these in each frame.
  void FollowPath();
  void GoTo(const std::function<Vec3()>& choosePlace);  // asks for another place whenever the bot has arrived
  void Fight(Vec3 enemy);                               // goes near the enemy, then steps aside again and again
  void Hide(Vec3 from);                                 // stays behind cover for a while, or fights if there is none
  void Stand();

  bool IsHiding() const;
  void Chase(Vec3 place);  // goes to where an enemy has disappeared, unless the bot is hiding

  void Watch(Ref<IGamePlayerController> whom) { m_watched = whom; }  // null: looks where it goes
  float AngleTo(Vec3 place) const;                                   // degrees sideways from where it looks

  Routine InitializationImpl() override;
  void OnPlayerInitialized() override;
  void OnFrame() override;
  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;

 private:
  struct Dodging {
    bool isOn = false;
    double pauseUntil = 0;
  };

  struct Hiding {
    bool isOn = false, hasCover = false;
    double until = 0;
    Vec3 from{0};
  };

  bool IsBeforeFriend() const;
  void Dodge();
  void Step(Vec3 enemy);
  void Calm();  // stops dodging and hiding

  void Look();
  void Turn(Vec2 wanted);
  void Pose() const;
  void Animate() const;

  Ref<NavAgent> m_agent;
  Ref<BotNavMeshController> m_way;
  Ref<BotController> m_bot;
  Ref<AnimationSyncController> m_animation;
  Ref<IGamePlayerController> m_watched;
  PathWalk m_walk;
  Dodging m_dodging;
  Hiding m_hiding;
  Vec3 m_velocity{0};
  Vec2 m_view{0};  // degrees: sideways, up
};

}  // namespace game
