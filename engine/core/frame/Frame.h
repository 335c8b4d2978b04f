#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

// What components override to be called again and again.
enum class Hook { Step, Frame, Animate, LateFrame };

// The components that are called in each frame, and all that is to be destroyed at the frame's end.
class Frame {
 public:
  static Frame& Current();

  // A component enters when it becomes live, and is called until it no longer is.
  void Enter(Component& component);

  void RunStarts();
  void Run(Hook hook) { m_ticks[static_cast<std::size_t>(hook)].Run(hook); }

  void EndLater(SceneObject& object) { m_endingObjects.push_back(object); }
  void EndLater(Component& component) { m_endingComponents.push_back(component); }
  // Frees what has ended, at the end of the frame.
  void Bury(Tracked& dead) { m_dead.push_back(&dead); }
  void RunEnds();

 private:
  struct Tick {
    Component* component;
    std::uint32_t liveSince;
    int order;
    bool IsCurrent() const { return component->m_liveSince == liveSince; }
  };
  // Components by their Order, then by time of enabling. One that joins during a round is called from the next round
  // on.
  class TickList {
   public:
    void Add(Tick tick);
    void Run(Hook hook);
    void DropOutdated();

   private:
    void Insert(Tick tick);
    std::vector<Tick> m_ticks, m_joining;
    bool m_isRunning = false;
  };

  std::array<TickList, 4> m_ticks;  // by Hook
  std::vector<Ref<Component>> m_starting;
  std::vector<Ref<SceneObject>> m_endingObjects;
  std::vector<Ref<Component>> m_endingComponents;
  std::vector<Tracked*> m_dead;
  std::uint32_t m_enablings = 0;
};

}  // namespace engine
