#include "game/startup/tasks/DownloadBundleTask.h"

#include "engine/core/Files.h"
#include "game/foundation/CinderLog.h"
#include "game/foundation/OnMainThread.h"

namespace game {

DownloadBundleTask::DownloadBundleTask(BundleInfo bundle, std::string url)
    : m_info(std::move(bundle)), m_url(std::move(url)) {}

void DownloadBundleTask::Start() { m_run = CoroutineExtention::Run(Run()); }

void DownloadBundleTask::Stop() {
  m_run.Stop();
  m_request.reset();
}

Routine DownloadBundleTask::Run() {
  co_await nextFrame();
  OpenFromDisk();
  if (!m_bundle && m_info.Type == BundleInfo::BundleType::Remote) {
    CinderLog::Log("Download bundle {0}", m_url);
    m_request.emplace(m_url);
    co_await until([this] { return m_request->IsDone(); });
    TakeAnswer();
  }
  if (m_bundle) {
    Complete.Raise(*this);
  } else {
    Error.Raise(*this);
  }
}

void DownloadBundleTask::OpenFromDisk() {
  if (m_info.Type == BundleInfo::BundleType::Local) {
    CinderLog::Log("Load bundle {0}", m_url);
    m_bundle = Package::Open(m_url);
    if (!m_bundle) m_errorMsg = "Bundle at path " + m_url + " not found";
  } else if (const auto kept = PackageCache::Find(m_url, m_info.Md5)) {
    m_bundle = Package::Open(*kept);
  }
}

void DownloadBundleTask::TakeAnswer() {
  m_errorMsg = m_request->Error();
  if (!m_errorMsg.empty()) return;
  const std::string& bytes = m_request->Body();
  if (!HasMd5(bytes, m_info.Md5)) {
    m_errorMsg = "Bundle at path " + m_url + " is damaged";
    return;
  }
  // Without room on the disk the game is still played, and downloads the package again at the next start.
  if (!PackageCache::Store(m_url, m_info.Md5, bytes)) CinderLog::LogWarning("Bundle {0} can't be kept", m_info.Name);
  m_bundle = Package::FromMemory(bytes);
  if (!m_bundle) m_errorMsg = "Bundle at path " + m_url + " can't be opened";
}

}  // namespace game
