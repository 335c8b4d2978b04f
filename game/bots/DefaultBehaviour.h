#pragma once
#include "game/bots/AbstractBehaviourTree.h"

namespace game {

// Does the first of the things below that makes sense now, or else moves. Each mode has its own Move; a bot with little
// health leaves that alone and follows its path.
class DefaultBehaviour : public AbstractBehaviourTree {
 public:
  using AbstractBehaviourTree::AbstractBehaviourTree;
  void Act() override;

 protected:
  virtual void Move();

 private:
  bool TakeCover();      // while it reloads, or is nearly dead
  bool DodgeAttack();    // fights back while it is being hurt
  bool RetreatAttack();  // runs away, shooting, once it is too weak to fight
  bool Attack();
};

}  // namespace game
