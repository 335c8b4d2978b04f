#include "game/startup/tasks/LoadLocaleTask.h"

#include "game/data/texts/Locale.h"

namespace game {

LoadLocaleTask::LoadLocaleTask() : ILoadingTask(10, "LLT") {
  m_request.Complete += {this, &LoadLocaleTask::OnLoaded};
  m_request.Error += {this, [this](HttpRequest&) { Error.Raise(*this); }};
}

void LoadLocaleTask::OnLoaded(HttpRequest& request) {
  if (Locale::AddStrings(request.ResponseBody())) return Complete.Raise(*this);
  WebRequestFactory::ClearCachedItem(Config::Instance().GetUrl(UrlType::Locale));
  Error.Raise(*this);
}

}  // namespace game
