#pragma once
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

struct IBroadcaster;

// Who is there: live objects, found by what they are. They enter themselves when they come up and leave when they end.
class ControllersManager {
 public:
  static void Init();  // start-up hook
  static ControllersManager& Instance();

  IBroadcaster& Broadcaster();  // the event bus

  void AddController(Ref<Tracked>);
  void RemoveController(Ref<Tracked>);
  template <class T> Ref<T> GetController() const;                      // T: class or interface; the first that entered
  template <class T> void GetControllerOrWait(Delegate<Ref<T>> found);  // at once, or when it enters this scene
  void ResetEvents();                                                   // forgets whoever waits

  Event<Ref<Tracked>> ControllerAdded;
};

}  // namespace game
