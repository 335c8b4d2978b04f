#pragma once
#include <algorithm>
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
#include "tests/watch/NamesWatch.h"
#include "tests/watch/PeopleWatch.h"
#include "tests/watch/ProfileWatch.h"
#include "tests/watch/RulesWatch.h"
#include "tests/watch/ScreenWatch.h"
#include "tests/watch/ThingsWatch.h"
#include "tests/watch/ViewWatch.h"

namespace game {

// For tests: looks at each frame of a whole client with its player's eyes. Anything impossible becomes an error in the
// log, with the player's last deeds. The other files of this folder say what is impossible.
class Watcher : public Tracked {
 public:
  Watcher() {
    Add<ViewWatch>(), Add<HandsWatch>(), Add<FingersWatch>(), Add<BeginningWatch>(), Add<NamesWatch>();
    Add<PeopleWatch>(6), Add<BoardWatch>(10), Add<RulesWatch>(10), Add<ScreenWatch>(10), Add<ProfileWatch>(10);
    Add<ThingsWatch>(30);
    Engine::Current().At(Phase::Send) += {this, &Watcher::Look};
  }

  Event<const std::string&> Noticed;    // each fault once
  void LookAway() { m_parts.clear(); }  // stops for good: what the test does next can't happen to a player

 private:
  struct Part {
    std::unique_ptr<Watch> watch;
    std::uint64_t every;                       // `watch` looks once in so many frames
    std::map<std::string, double> since = {};  // when each fault began, by its sentence
  };
  template <class Kind> void Add(std::uint64_t every = 1) { m_parts.push_back({std::make_unique<Kind>(), every}); }

  void Look() {
    constexpr float LongestFrame = 0.1f;  // seconds; longer ones count as this: nobody sees more while the game hangs
    m_watched += std::min(Clock::RealFrameTime(), LongestFrame);
    m_deeds.Watch();
    for (Part& part : m_parts) {
      if (Clock::Frame() % part.every == 0) Ask(part);
    }
  }
  void Ask(Part& part) {
    const std::map<std::string, double> before = std::exchange(part.since, {});
    for (const auto& [patience, sentence] : part.watch->FindFaults()) {
      const auto known = before.find(sentence);
      const double since = part.since[sentence] = known == before.end() ? m_watched : known->second;
      if (m_watched >= since + patience) Tell(sentence);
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
  std::vector<Part> m_parts;
};

}  // namespace game
