#include "engine/core/frame/Frame.h"

#include <algorithm>
#include <utility>

#include "engine/core/Engine.h"
#include "engine/core/Guard.h"

namespace engine {

namespace {
Global<Frame> frame;
}

Frame& Frame::Current() { return *frame; }

void Frame::Enter(Component& component) {
  component.m_liveSince = ++m_enablings;
  if (!component.m_isStarted) m_starting.push_back(component);
  const ComponentKind& kind = *component.m_kind;
  for (std::size_t hook = 0; hook < m_ticks.size(); ++hook) {
    if (kind.ticks[hook]) m_ticks[hook].Add({&component, component.m_liveSince, kind.order});
  }
}

void Frame::RunStarts() {
  while (!m_starting.empty()) {
    for (const Ref<Component>& component : std::exchange(m_starting, {})) {
      if (!component || !component->m_isLive || component->m_isStarted) continue;
      component->m_isStarted = true;
      Guarded(*component, "OnStart", [&] { component->OnStart(); });
    }
  }
}

// Ends all that was destroyed in this frame, and what hooks destroy meanwhile.
void Frame::RunEnds() {
  while (!m_endingObjects.empty() || !m_endingComponents.empty()) {
    for (const Ref<Component>& component : std::exchange(m_endingComponents, {})) {
      if (component) component->EndNow();
    }
    for (const Ref<SceneObject>& object : std::exchange(m_endingObjects, {})) {
      if (object) object->DestroyNow();
    }
  }
  if (m_dead.empty()) return;
  for (TickList& ticks : m_ticks) ticks.DropOutdated();
  for (Tracked* dead : std::exchange(m_dead, {})) delete dead;
}

void Frame::TickList::Add(Tick tick) {
  if (m_isRunning) {
    m_joining.push_back(tick);
  } else {
    Insert(tick);
  }
}

void Frame::TickList::Insert(Tick tick) {
  const auto behind = std::upper_bound(m_ticks.begin(), m_ticks.end(), tick.order,
                                       [](int order, const Tick& other) { return order < other.order; });
  m_ticks.insert(behind, tick);
}

void Frame::TickList::Run(Hook hook) {
  using Call = std::pair<void (Component::*)(), const char*>;
  constexpr Call Calls[] = {{&Component::OnStep, "OnStep"},
                            {&Component::OnFrame, "OnFrame"},
                            {&Component::OnAnimate, "OnAnimate"},
                            {&Component::OnLateFrame, "OnLateFrame"}};
  const Call& call = Calls[static_cast<std::size_t>(hook)];
  m_isRunning = true;
  bool hasOutdated = false;
  for (const Tick& tick : m_ticks) {
    if (!tick.IsCurrent()) {
      hasOutdated = true;
    } else if (tick.component->m_isStarted || hook == Hook::Animate) {
      Guarded(*tick.component, call.second, [&] { (tick.component->*call.first)(); });
    }
  }
  m_isRunning = false;
  if (hasOutdated) DropOutdated();
  for (const Tick& tick : std::exchange(m_joining, {})) Insert(tick);
}

void Frame::TickList::DropOutdated() {
  std::erase_if(m_ticks, [](const Tick& tick) { return !tick.IsCurrent(); });
  std::erase_if(m_joining, [](const Tick& tick) { return !tick.IsCurrent(); });
}

}  // namespace engine
