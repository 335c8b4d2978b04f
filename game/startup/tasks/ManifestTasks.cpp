#include "game/startup/tasks/ManifestTasks.h"

#include "game/data/Config.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/FileUtility.h"
#include "game/startup/content/ContentPackages.h"

namespace game {

void LoadBundleManifiestRemote::Start() { m_run = CoroutineExtention::Run(Run()); }

void LoadBundleManifiestRemote::Stop() {
  m_run.Stop();
  m_request.reset();
}

Routine LoadBundleManifiestRemote::Run() {
  const std::string url =
      FileUtility::appendToPath(BundlesHelper::GetRemoteBundlePath(), Config::Instance().ManifestUrl);
  m_request.emplace(url);
  co_await until([this] { return m_request->IsDone(); });
  if (m_request->Failed() == engine::HttpRequest::Fault::None) {
    CinderLog::Log("remote manifest recieved");
    m_manifest = m_request->Body();
  } else {
    CinderLog::LogWarning("Remote manifest at path {0} not available", url);
  }
  Complete.Raise(*this);
}

void LoadBundleManifiestStreamingAssets::Start() {
  const std::string name =
      FileUtility::appendToPath(BundlesHelper::GetLocalBundlePath(), Config::Instance().ManifestUrl);
  m_manifest = TheGame::ioc().getClass<IStreamingAssetsStorage>()->readFile(name).value_or("");
  Complete.Raise(*this);
}

}  // namespace game
