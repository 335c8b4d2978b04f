#include "game/startup/tasks/LoadBundlesTask.h"

#include <algorithm>

#include "game/data/Locale.h"
#include "game/foundation/CinderLog.h"
#include "game/startup/content/AssetsCatalogue.h"

namespace game {
namespace {

constexpr std::int64_t Mebibyte = 1 << 20;
constexpr std::string_view StartLevel = "default";

// The same package came with the game, or stands in the list already.
bool IsSpare(const BundleInfo& bundle, const std::vector<BundleInfo>& all) {
  const auto first = std::ranges::find_if(all, [&bundle](const BundleInfo& other) {
    return other.Url == bundle.Url && other.Type == BundleInfo::BundleType::Local;
  });
  return first != all.end() && &*first != &bundle;
}

}  // namespace

LoadBundlesTask::LoadBundlesTask(const LoadManifestTaskBase& remote, const LoadManifestTaskBase& local)
    : m_remoteManifest(remote), m_localManifest(local) {
  m_queue.TaskDone += {this, &LoadBundlesTask::OnBundle};
  m_queue.Complete += {this, [this](ILoadingTask*) { Complete.Raise(*this); }};
  m_queue.Error += {this, [this](ILoadingTask& task) {
                      CinderLog::LogWarning(task.ErrorMsg());
                      Error.Raise(*this);
                    }};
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
  const bool isLocal = bundle.Type == BundleInfo::BundleType::Local;
  const std::string url = m_bundlesManager->GetBundleURL(bundle.Url, isLocal);
  const bool isDownload = !isLocal && !PackageCache::Find(url, bundle.Md5);
  if (isDownload) m_totalSize += bundle.Size;
  m_parts.push_back({std::make_unique<DownloadBundleTask>(bundle, url), isDownload});
  m_queue.Add(*m_parts.back().task);
}

void LoadBundlesTask::OnBundle(ILoadingTask& done) {
  const auto& task = static_cast<const DownloadBundleTask&>(done);
  m_bundlesManager->LoadBundle(task.Info().Name, task.Info().Url, task.Bundle());
}

float LoadBundlesTask::Progress() const {
  if (m_totalSize <= 0) return 0;
  double done = 0;
  for (const Part& part : m_parts) {
    if (part.isDownload) done += double(part.task->Progress()) * static_cast<double>(part.task->Info().Size);
  }
  return static_cast<float>(done / static_cast<double>(m_totalSize));
}

std::string LoadBundlesTask::LoadingText() const {
  const std::vector<ILoadingTask*>& running = m_queue.GetRunningTasks();
  const auto isRunningDownload = [&](const Part& part) {
    return part.isDownload && std::ranges::count(running, part.task.get()) > 0;
  };
  const float progress = Progress();
  if (progress <= 0 || std::ranges::none_of(m_parts, isRunningDownload)) return {};
  const std::int64_t total = m_totalSize / Mebibyte;
  return Locale::TryGet("downloading_text", static_cast<int>(progress * static_cast<float>(total)), total);
}

}  // namespace game
