#pragma once
#include <memory>

#include "game/foundation/Game.h"

namespace game {

class BotController;

// Decides what a living bot does.
class AbstractBehaviourTree {
 public:
  explicit AbstractBehaviourTree(BotController& controller) : m_controller(controller) {}
  virtual ~AbstractBehaviourTree() = default;
  virtual void Act() = 0;  // called in each frame

 protected:
  BotController& Bot() const { return m_controller; }

 private:
  BotController& m_controller;
};

struct BotBehaviourFactory {
  static std::unique_ptr<AbstractBehaviourTree> ProduceTree(BotController& bot);  // for the mode that is played
};

}  // namespace game
