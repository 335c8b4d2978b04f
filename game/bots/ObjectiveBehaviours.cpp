#include <algorithm>

#include "engine/core/Random.h"
#include "game/battle/Objectives.h"
#include "game/bots/BotController.h"
#include "game/bots/DefaultBehaviour.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

// Takes one point after the other. Once its side has all of them, the bot walks around the last one.
class ControlPointBehaviour final : public DefaultBehaviour {
 public:
  ControlPointBehaviour(BotController& bot, std::vector<Ref<IControlPoint>> points)
      : DefaultBehaviour(bot), m_points(std::move(points)) {
    m_point = m_points[static_cast<std::size_t>(Random::Shared().Below(static_cast<int>(m_points.size())))];
  }

 private:
  void Move() override {
    constexpr float Around = 3.5f;
    const bool isInside = m_point->IsInside(Bot().Object().Position());
    const bool isOurs = m_point->IsOwnedBy(*Bot().Player().CurrentPlayerModel());
    if (isOurs && !m_point->IsInfluenceChanging() && !m_point->HasConflictsInZone()) {
      GoOn();
      GoInto(Around);
    } else if (!isInside || isOurs) {
      GoInto(1);
    } else {
      DefaultBehaviour::Move();
    }
  }
  void GoOn() {
    const Team mine = Bot().Player().CurrentPlayerModel()->Team;
    const auto next = std::ranges::find_if(m_points, [&](const auto& point) { return point->CurrentOwner() != mine; });
    if (next != m_points.end()) m_point = *next;
  }
  void GoInto(float scale) {
    Bot().Feet().GoTo([this, scale] { return m_point->RandomPositionInside(scale); });
  }

  std::vector<Ref<IControlPoint>> m_points;
  Ref<IControlPoint> m_point;
};

// Blue bots bring the wagon forward and walk behind it, red ones stop it.
class WagonCaptureBehaviour final : public DefaultBehaviour {
 public:
  WagonCaptureBehaviour(BotController& bot, Ref<IWagonController> wagon) : DefaultBehaviour(bot), m_wagon(wagon) {}

 private:
  void Move() override {
    const bool isAttacker = Bot().Player().CurrentPlayerModel()->Team == Team::blue;
    const WagonDirection wanted = isAttacker ? WagonDirection::Forward : WagonDirection::Back;
    const bool isMovingAsWanted = m_wagon->Captured() && m_wagon->CurrentWagonDiraction() == wanted;
    if (isMovingAsWanted && !isAttacker) return DefaultBehaviour::Move();
    Bot().Feet().GoTo([&] {
      if (isMovingAsWanted) return m_wagon->RandomBehindLinePosition();
      return isAttacker ? m_wagon->RandomPosition() : m_wagon->RandomCirclePosition();
    });
  }

  Ref<IWagonController> m_wagon;
};

}  // namespace

std::unique_ptr<AbstractBehaviourTree> BotBehaviourFactory::ProduceTree(BotController& bot) {
  const ControllersManager& controllers = ControllersManager::Instance();
  const auto points = controllers.GetController<IControlPointCollection>();
  const auto wagon = controllers.GetController<IWagonController>();
  if (points && !points->ControlPoints().empty()) {
    return std::make_unique<ControlPointBehaviour>(bot, points->ControlPoints());
  }
  if (wagon) return std::make_unique<WagonCaptureBehaviour>(bot, wagon);
  return std::make_unique<DefaultBehaviour>(bot);
}

}  // namespace game
