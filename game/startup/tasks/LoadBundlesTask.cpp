#include "game/startup/tasks/LoadBundlesTask.h"

#include <algorithm>

#include "game/data/texts/Locale.h"
#include "game/foundation/log/CinderLog.h"
#include "game/startup/content/AssetsCatalogue.h"

namespace game {
namespace {

constexpr std::int64_t Mebibyte = 1 << 20;
constexpr std::string_view StartLevel = "default";

// The manifests may list a package several times. One entry is used: the one that came with the game, else the first.
// Tells whether `bundle` is one of the others.
bool IsSpare(const BundleInfo& bundle, const std::vector<BundleInfo>& all) {
  auto chosen = std::ranges::find_if(all, [&bundle](const BundleInfo& other) {
    return other.Url == bundle.Url && other.Type == BundleInfo::BundleType::Local;
  });
  if (chosen == all.end()) chosen = std::ranges::find(all, bundle.Url, &BundleInfo::Url);
  return &*chosen != &bundle;
}

}  // namespace

LoadBundlesTask::LoadBundlesTask(const LoadManifestTaskBase& remote, const LoadManifestTaskBase& local)
    : ILoadingTask(100, "LBT", "Can't connect"), m_remoteManifest(remote), m_localManifest(local) {
  m_queue.TaskDone += {this, &LoadBundlesTask::OnBundle};
  m_queue.Complete += {this, [this](ILoadingTask*) { Complete.Raise(*this); }};
  m_queue.Error += By(this, [this](ILoadingTask& task) {
    CinderLog::LogWarning("{0}", task.ErrorMsg());
    Error.Raise(*this);
  });
}

void LoadBundlesTask::Start() {
  for (const BundleInfo& bundle : MissingBundles()) Add(bundle);
  m_queue.Start();
}

void LoadBundlesTask::Stop() {
  m_queue.StopImmediately();
  m_queue.Clear();
}

std::vector<BundleInfo> LoadBundlesTask::MissingBundles() const {
  AssetsCatalogue catalogue;
  const std::string &local = m_localManifest.Manifest(), &remote = m_remoteManifest.Manifest();
  if (!local.empty()) catalogue.read(local, BundleInfo::BundleType::Local);
  if (!remote.empty()) catalogue.add(remote, BundleInfo::BundleType::Remote);

  const std::vector<BundleInfo> all = catalogue.bundlesForLevel(StartLevel);
  std::vector<BundleInfo> missing;
  std::ranges::copy_if(all, std::back_inserter(missing), [&](const BundleInfo& bundle) {
    return !m_bundlesManager->IsBundleLoaded(bundle.Url) && !IsSpare(bundle, all);
  });
  return missing;
}

void LoadBundlesTask::Add(const BundleInfo& bundle) {
  m_tasks.push_back(std::make_unique<DownloadBundleTask>(bundle));
  if (m_tasks.back()->IsDownload()) m_totalSize += bundle.Size;
  m_queue.Add(*m_tasks.back());
}

void LoadBundlesTask::OnBundle(ILoadingTask& done) {
  const auto& task = static_cast<const DownloadBundleTask&>(done);
  m_bundlesManager->LoadBundle(task.Info().Name, task.Info().Url, task.Bundle());
}

float LoadBundlesTask::Progress() const {
  if (m_totalSize <= 0) return 0;
  double done = 0;
  for (const auto& task : m_tasks) {
    if (task->IsDownload()) done += double(task->Progress()) * static_cast<double>(task->Info().Size);
  }
  return static_cast<float>(done / static_cast<double>(m_totalSize));
}

std::string LoadBundlesTask::LoadingText() const {
  const bool isDownloading = std::ranges::any_of(m_queue.GetRunningTasks(), [](const ILoadingTask* task) {
    return static_cast<const DownloadBundleTask*>(task)->IsDownload();
  });
  const float progress = Progress();
  const std::int64_t total = m_totalSize / Mebibyte;
  if (progress <= 0 || total == 0 || !isDownloading) return {};  // "0 of 0" would tell nothing
  return Locale::TryGet("downloading_text", static_cast<int>(progress * static_cast<float>(total)), total);
}

}  // namespace game
