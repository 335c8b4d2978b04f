#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

// The components that the frame calls, and what ends with it.
class Frame {
 public:
  static Frame& Current();

  // Components enter when they get live, and are called until they no longer are.
  void Enter(Component& component);

  void RunStarts();
  void RunSteps() { m_steps.Run(&Component::OnStep, "OnStep"); }
  void RunFrames() { m_frames.Run(&Component::OnFrame, "OnFrame"); }
  void RunLateFrames() { m_lateFrames.Run(&Component::OnLateFrame, "OnLateFrame"); }

  void EndLater(SceneObject& object) { m_endingObjects.push_back(object); }
  void EndLater(Component& component) { m_endingComponents.push_back(component); }
  // Its hooks have run; the memory goes with the frame.
  void Bury(Tracked& dead) { m_dead.push_back(&dead); }
  void RunEnds();

 private:
  struct Tick {
    Component* component;
    std::uint32_t liveSince;
    int order;
    bool IsCurrent() const { return component->m_liveSince == liveSince; }
  };
  // By order, then by time of enabling. Who joins while it runs is called from the next round on.
  class TickList {
   public:
    void Add(Tick tick);
    void Run(void (Component::*hook)(), const char* name);
    void DropOutdated();

   private:
    void Insert(Tick tick);
    std::vector<Tick> m_ticks, m_joining;
    bool m_isRunning = false;
  };

  TickList m_steps, m_frames, m_lateFrames;
  std::vector<Ref<Component>> m_starting;
  std::vector<Ref<SceneObject>> m_endingObjects;
  std::vector<Ref<Component>> m_endingComponents;
  std::vector<Tracked*> m_dead;
  std::uint32_t m_enablings = 0;
};

}  // namespace engine
