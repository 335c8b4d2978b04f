#pragma once
#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "tests/watch/BeginningWatch.h"
#include "tests/watch/BoardWatch.h"
#include "tests/watch/Deeds.h"
#include "tests/watch/FingersWatch.h"
#include "tests/watch/HandsWatch.h"
#include "tests/watch/PeopleWatch.h"
#include "tests/watch/ProfileWatch.h"
#include "tests/watch/RulesWatch.h"
#include "tests/watch/ScreenWatch.h"
#include "tests/watch/ThingsWatch.h"
#include "tests/watch/ViewWatch.h"

namespace game {

// For tests: looks at each frame of a whole client, as its player before the screen does, and writes an error into the log
// for what can't be, with what was done last. What it knows stands in parts beside this file: each tells in Faults() what
// is wrong now, a sentence each, the same as long as it is so.
class Watcher : public Tracked {
 public:
  Watcher() { Engine::Current().At(Phase::Send) += {this, &Watcher::Look}; }

  Event<const std::string&> Noticed;    // each fault once
  void LookAway() { m_parts.clear(); }  // for good: no player would come to see what follows

 private:
  struct Part {
    double patience;  // seconds for which it may be so before a player would wonder
    std::function<std::vector<std::string>()> faults;
    std::map<std::string, double> since = {};  // by sentence
  };
  template <class Kind> static Part Ask(double patience = 0) {
    return {patience, [part = std::make_shared<Kind>()] { return part->Faults(); }};
  }

  void Look() {
    constexpr float LongestFrame = 0.1f;  // nobody sees more of a game that hangs
    m_watched += std::min(Clock::RealFrameTime(), LongestFrame);
    m_deeds.Watch();
    for (Part& part : m_parts) {
      std::map<std::string, double> since;
      for (const std::string& fault : part.faults()) {
        const auto known = part.since.find(fault);
        since[fault] = known == part.since.end() ? m_watched : known->second;
        if (m_watched >= since[fault] + part.patience) Tell(fault);
      }
      part.since = std::move(since);
    }
  }
  void Tell(const std::string& fault) {
    if (!m_known.insert(fault).second) return;
    const std::string line = fault + ", after " + m_deeds.Last();
    Log::Error(line);
    Noticed.Raise(line);
  }

  Deeds m_deeds;
  double m_watched = 0;  // seconds
  std::set<std::string> m_known;
  std::vector<Part> m_parts{Ask<ViewWatch>(),      Ask<HandsWatch>(0.4),     Ask<FingersWatch>(1), Ask<ThingsWatch>(),
                            Ask<PeopleWatch>(0.2), Ask<BeginningWatch>(0.2), Ask<BoardWatch>(1.5), Ask<RulesWatch>(3),
                            Ask<ScreenWatch>(0.8), Ask<ProfileWatch>(1)};
};

}  // namespace game
