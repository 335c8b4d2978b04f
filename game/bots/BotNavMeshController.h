#pragma once
#include "engine/core/Scene.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/CharacterController.h"
#include "game/foundation/Game.h"

namespace game {

// Walks a bot over the ground's mesh. The mesh knows only walls, so the bot has to get around people and moving things
// by itself, or through them if need be.
class BotNavMeshController final : public Component {
 public:
  using Needs = Beside<NavAgent, CharacterController>;

  void SetDestination(Vec3 place);
  void ResetPath();
  Vec3 Destination() const { return m_destination; }  // the place last given to SetDestination
  bool ReachedDestination(float distance) const;      // also true after a second without progress

  // For other code that walks the bot.
  void SetDestinationSafe(Vec3 place);  // does nothing if no way leads there
  bool HasPath() const { return !m_agent->Path().corners.empty(); }
  bool PathPartial() const { return m_agent->Path().partial; }
  float GetRemainingDistance() const { return m_agent->IsActiveAndEnabled() ? m_agent->RemainingDistance() : 0; }
  Vec3 GetDesiredVelocity() const { return m_returnVel; }  // despite its name the actual one, metres per second
  static std::vector<Vec3> GetNavmeshVertices() { return NavMesh::Current().Vertices(); }
  float GetSpeed() const { return m_agent->speed; }
  void SetSpeed(float speed) { m_agent->speed = speed; }
  float GetAcceleration() const { return m_agent->acceleration; }
  void SetAcceleration(float acceleration) { m_agent->acceleration = acceleration; }
  float GetStoppingDistance() const { return m_agent->stoppingDistance; }
  void SetStoppingDistance(float distance) { m_agent->stoppingDistance = distance; }
  void EnableAgent() { m_agent->Enable(true); }
  void DisableAgent() { m_agent->Enable(false); }

  void OnCreate() override;
  void OnLateFrame() override;

 private:
  bool NoticeOthers();
  Vec3 Apart(Vec3 way) const;
  void Squeeze(Vec3 way);
  void Hesitate();
  void StayOnMesh();

  Ref<NavAgent> m_agent;
  Ref<CharacterController> m_body;
  bool m_goesThrough = false, m_isAside = false;
  float m_side = 1;  // the side on which it passes others: 1 is the right, -1 the left
  Vec3 m_destination{0}, m_lastPlace{0}, m_returnVel{0};
  Vec3 m_mark{0};         // the last place where it made progress, or stood on purpose
  double m_markTime = 0;  // when it was at m_mark
  double m_standsUntil = 0;
  double m_setOut = 0;  // when it last got a destination
};

}  // namespace game
