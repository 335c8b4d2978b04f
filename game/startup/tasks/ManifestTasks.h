#pragma once
#include <optional>

#include "engine/core/Routine.h"
#include "engine/net/Http.h"
#include "game/startup/ILoadingTask.h"

namespace game {

// Gets a list of content packages. Without one the start goes on.
class LoadManifestTaskBase : public ILoadingTask {
 public:
  LoadManifestTaskBase() : ILoadingTask(10, "LMT") {}
  const std::string& Manifest() const { return m_manifest; }  // empty: there is none

 protected:
  std::string m_manifest;
};

// Gets the list from the content server.
class LoadBundleManifiestRemote final : public LoadManifestTaskBase {
 public:
  ~LoadBundleManifiestRemote() override { Stop(); }
  void Start() override;
  void Stop() override;

 private:
  Routine Run();

  std::optional<engine::HttpRequest> m_request;
  RoutineHandle m_run;
};

// Reads the list that came with the game.
class LoadBundleManifiestStreamingAssets final : public LoadManifestTaskBase {
 public:
  void Start() override;
};

}  // namespace game
