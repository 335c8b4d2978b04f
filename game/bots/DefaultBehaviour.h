#pragma once
#include "game/bots/AbstractBehaviourTree.h"

namespace game {

// Does the first of TakeCover, DodgeAttack, RetreatAttack and Attack that makes sense now. If none does, a bot with
// little health follows its path, and any other does what Move says, which modes override.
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
