#pragma once
#include "game/bots/AbstractBehaviourTree.h"

namespace game {

// The first of these that makes sense now. What its mode is about changes how a bot moves; the weak leave that alone.
class DefaultBehaviour : public AbstractBehaviourTree {
 public:
  using AbstractBehaviourTree::AbstractBehaviourTree;
  void Act() override;

 protected:
  virtual void Move();

 private:
  bool TakeCover();      // while it reloads, or is nearly dead
  bool DodgeAttack();    // fights back while it is hurt
  bool RetreatAttack();  // and runs from there, shooting, once too weak
  bool Attack();
};

}  // namespace game
