#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "game/foundation/TheGame.h"
#include "game/startup/tasks/DownloadBundleTask.h"
#include "game/startup/tasks/ManifestTasks.h"

namespace game {

// Opens every package that the game needs from its first scene on, one after the other.
class LoadBundlesTask final : public ILoadingTask {
 public:
  // Both of these tasks have ended when this one starts.
  LoadBundlesTask(const LoadManifestTaskBase& remote, const LoadManifestTaskBase& local);
  void Start() override;
  void Stop() override;
  float Progress() const override;           // 0..1 of the bytes to download
  std::string LoadingText() const override;  // empty unless a package is being downloaded

 private:
  std::vector<BundleInfo> MissingBundles() const;
  void Add(const BundleInfo& bundle);
  void OnBundle(ILoadingTask& task);

  const LoadManifestTaskBase &m_remoteManifest, &m_localManifest;
  LazyInjection<IBundlesManager> m_bundlesManager;
  LoadingQueue m_queue{1, TaskQueueMode::StopOnError};
  std::vector<std::unique_ptr<DownloadBundleTask>> m_tasks;
  std::int64_t m_totalSize = 0;  // bytes to download
};

}  // namespace game
