#include "game/startup/tasks/LoadLocaleTask.h"

#include "game/data/Config.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

void LoadLocaleTask::Start() { m_run = CoroutineExtention::Run(Run()); }

void LoadLocaleTask::Stop() {
  m_run.Stop();
  m_request.reset();
}

Routine LoadLocaleTask::Run() {
  const Config& config = Config::Instance();
  const std::string url = config.LocaleUrl + "/" + config.Lang + ".json";
  for (std::size_t attempt = 0;; ++attempt) {
    m_request.emplace(url, HttpSettings{.patience = config.RequestTimeout});
    co_await until([this] { return m_request->IsDone(); });
    if (m_request->Error().empty()) break;
    CinderLog::LogWarning("{0}: attempt {1} failed: {2}", url, attempt + 1, m_request->Error());
    if (attempt == config.RequestAttemptsTime.size()) co_return Error.Raise(*this);
    co_await seconds(config.RequestAttemptsTime[attempt]);
  }
  Locale::AddStrings(m_request->Body()) ? Complete.Raise(*this) : Error.Raise(*this);
}

}  // namespace game
