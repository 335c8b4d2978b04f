#pragma once
#include "game/startup/ILoadingTask.h"
#include "game/startup/web/HttpRequest.h"

namespace game {

// The current texts from the server, over those that came with the game.
class LoadLocaleTask final : public ILoadingTask {
 public:
  LoadLocaleTask();
  void Start() override { m_request.Start(); }
  void Stop() override { m_request.Stop(); }

 private:
  void OnLoaded(HttpRequest& request);

  HttpRequest m_request{UrlType::Locale};
};

}  // namespace game
