#include <utility>

#include "engine/assets/Record.h"
#include "engine/core/Guard.h"
#include "engine/core/Log.h"
#include "engine/core/frame/Frame.h"
#include "engine/core/frame/Schedule.h"

namespace engine {

void Component::RunCreate() {
  if (m_isCreated || !m_object->m_isActive || m_isDestroyed) return;
  m_isCreated = true;
  Guarded(*this, "OnCreate", [&] { OnCreate(); });
}

void Component::UpdateLiveness() {
  const bool isLive = m_isEnabled && m_isCreated && m_object->m_isActive && !m_isDestroyed;
  if (isLive == m_isLive) return;
  m_isLive = isLive;
  if (isLive) {
    Frame::Current().Enter(*this);
    Guarded(*this, "OnEnable", [&] { OnEnable(); });
  } else {
    m_liveSince = 0;
    Guarded(*this, "OnDisable", [&] { OnDisable(); });
  }
}

void Component::Enable(bool on) {
  m_isEnabled = on;
  UpdateLiveness();
}

RoutineHandle Component::StartRoutine(Routine routine) {
  if (!m_object->m_isActive) return {};
  if (m_routines.size() == m_routines.capacity()) {
    std::erase_if(m_routines, [](const RoutineHandle& handle) { return !handle.IsRunning(); });
  }
  auto running = std::make_shared<RunningRoutine>(std::move(routine), *this);
  m_routines.emplace_back(running);
  running->Begin();
  return RoutineHandle(std::move(running));
}

void Component::StopRoutines() {
  for (RoutineHandle& routine : std::exchange(m_routines, {})) routine.Stop();
}

void Component::Destroy() {
  if (m_object->m_isInScene) Frame::Current().EndLater(*this);
}

void Component::RunDestroy() {
  if (std::exchange(m_isDestroyed, true) || !m_isCreated) return;
  Guarded(*this, "OnDestroy", [&] { OnDestroy(); });
}

void Component::RunQuit() {
  if (m_isCreated) Guarded(*this, "OnQuit", [&] { OnQuit(); });
}

void Component::EndNow() {
  const Ref self = this;
  Enable(false);
  StopRoutines();
  RunDestroy();
  if (!self) return;  // a hook has ended the object
  std::erase(m_object->m_components, this);
  Forget();
  Frame::Current().Bury(*this);
}

void LogThrown(const std::exception_ptr& thrown, std::string_view where) {
  std::string text = "unknown exception";
  try {
    std::rethrow_exception(thrown);
  } catch (const std::exception& exception) {
    text = exception.what();
  } catch (...) {}
  Log::Write(LogType::Exception, std::move(text), std::string(where));
}

void LogThrown(const std::exception_ptr& thrown, const Component& where, std::string_view hook) {
  LogThrown(thrown, NameOf(where) + "." + std::string(hook) + " on " + where.Object().name);
}

}  // namespace engine
