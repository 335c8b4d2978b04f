#pragma once
#include <memory>

#include "game/foundation/Game.h"

namespace game {

class BotController;

// What a living bot does in each frame: the first of these that makes sense now. What its mode is about changes how it
// moves; the weak leave that alone.
class DefaultBehaviour {
 public:
  explicit DefaultBehaviour(BotController& bot) : m_bot(bot) {}
  virtual ~DefaultBehaviour() = default;
  void Act();

 protected:
  virtual void Move();
  BotController& Bot() const { return m_bot; }

 private:
  bool TakeCover();      // while it reloads, or is nearly dead
  bool DodgeAttack();    // fights back while it is hurt
  bool RetreatAttack();  // and runs from there, shooting, once too weak
  bool Attack();

  BotController& m_bot;
};

std::unique_ptr<DefaultBehaviour> ProduceTree(BotController& bot);  // for the mode that is played

}  // namespace game
