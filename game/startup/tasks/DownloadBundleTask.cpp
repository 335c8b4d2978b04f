#include "game/startup/tasks/DownloadBundleTask.h"

#include "engine/core/Files.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

DownloadBundleTask::DownloadBundleTask(BundleInfo bundle)
    : m_info(std::move(bundle)), m_url(TheGame::ioc().getClass<IBundlesManager>()->GetBundleURL(m_info.Url, IsLocal())),
      m_file(IsLocal() ? m_url : PackageCache::Find(m_url, m_info.Md5)) {}

void DownloadBundleTask::Start() { m_run = CoroutineExtention::Run(Run()); }

void DownloadBundleTask::Stop() {
  m_run.Stop();
  m_request.reset();
}

Routine DownloadBundleTask::Run() {
  constexpr std::size_t Spare = 1 << 20;  // its digest is checked anyway
  co_await nextFrame();
  if (m_file) m_bundle = Package::Open(*m_file);
  if (!m_bundle && IsLocal()) m_errorMsg = "Bundle at path " + m_url + " not found";
  if (!m_bundle && !IsLocal()) {
    CinderLog::Log("Download bundle {0}", m_url);
    m_request.emplace(m_url, HttpSettings{.most = static_cast<std::size_t>(m_info.Size) + Spare});
    co_await until([this] { return m_request->IsDone(); });
    TakeAnswer();
  }
  if (m_bundle) {
    Complete.Raise(*this);
  } else {
    Error.Raise(*this);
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
