#pragma once
#include <optional>

#include "engine/core/Routine.h"
#include "engine/net/Http.h"
#include "game/startup/ILoadingTask.h"

namespace game {

// The current texts from the server, over those that came with the game. Asks again after each of the configured delays.
class LoadLocaleTask final : public ILoadingTask {
 public:
  ~LoadLocaleTask() override { Stop(); }
  void Start() override;
  void Stop() override;
  std::string ErrorCode() const override { return "LLT"; }

 private:
  Routine Run();

  std::optional<HttpRequest> m_request;
  RoutineHandle m_run;
};

}  // namespace game
