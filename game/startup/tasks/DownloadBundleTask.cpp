#include "game/startup/tasks/DownloadBundleTask.h"

#include "engine/core/Files.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

DownloadBundleTask::DownloadBundleTask(BundleInfo bundle)
    : ILoadingTask(100, "LBST"), m_info(std::move(bundle)),
      m_url(TheGame::ioc().getClass<IBundlesManager>()->GetBundleURL(m_info.Url, IsLocal())),
      m_file(IsLocal() ? m_url : PackageCache::Find(m_url, m_info.Md5)) {}

void DownloadBundleTask::Start() { m_run = CoroutineExtention::Run(Run()); }

void DownloadBundleTask::Stop() {
  m_run.Stop();
  m_request.reset();
}

Routine DownloadBundleTask::Run() {
  constexpr std::size_t Spare = 1 << 20;
  co_await nextFrame();
  if (m_file) m_bundle = Package::Open(*m_file);
  std::string fault = "Bundle at path " + m_url + " not found";
  if (!m_bundle && !IsLocal()) {
    CinderLog::Log("Download bundle {0}", m_url);
    // Allows more bytes than the manifest says: the digest tells whether it is the right package.
    HttpSettings settings;
    settings.most = std::max(settings.most, static_cast<std::size_t>(m_info.Size) + Spare);
    m_request.emplace(m_url, settings);
    co_await until([this] { return m_request->IsDone(); });
    fault = TakeAnswer();
  }
  m_bundle ? Complete.Raise(*this) : Fail(fault);
}

std::string DownloadBundleTask::TakeAnswer() {
  if (!m_request->Error().empty()) return m_request->Error();
  const std::string& bytes = m_request->Body();
  if (!HasMd5(bytes, m_info.Md5)) return "Bundle at path " + m_url + " is damaged";
  // Without room on the disk the game is still played, and downloads the package again at the next start.
  if (!PackageCache::Store(m_url, m_info.Md5, bytes)) CinderLog::LogWarning("Bundle {0} can't be kept", m_info.Name);
  m_bundle = Package::FromMemory(bytes);
  return m_bundle ? "" : "Bundle at path " + m_url + " can't be opened";
}

}  // namespace game
