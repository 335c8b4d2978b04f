#include "app/Play.h"

#include <csignal>
#include <cstdio>
#include <optional>
#include <stdexcept>

#include "app/Autopilot.h"
#include "app/DataFolder.h"
#include "app/Film.h"
#include "app/Journal.h"
#include "app/Options.h"
#include "app/Points.h"
#include "backend/meta/MetaServer.h"
#include "backend/rooms/RoomServer.h"
#include "engine/assets/Record.h"
#include "engine/audio/Audio.h"
#include "engine/audio/Recording.h"
#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/net/Link.h"
#include "engine/net/Room.h"
#include "engine/render/Window.h"
#include "game/foundation/ServiceTables.h"
#include "game/meta/GameModeType.h"
#include "game/startup/StartupHooks.h"

namespace {

using engine::Engine;
using engine::Room;

constexpr std::string_view Accounts[] = {"new", "player", "regular", "veteran"};
constexpr double FrameLength = 1 / 60.0;
// Seconds of game time after which a run without a person ends.
constexpr double LongestRun = 900;
constexpr double LongestWait = 30;  // seconds, for each server
const std::filesystem::path Content = "build/content";

volatile std::sig_atomic_t isInterrupted = 0;

void Check(const Options& options) {
  if (std::ranges::count(Accounts, options.account) == 0) {
    throw std::invalid_argument("--account takes new, player, regular or veteran");
  }
  // Else the player would meet nobody, and make the others wait.
  if (options.server.empty() != options.rooms.empty())
    throw std::invalid_argument("--server and --rooms need each other");
  if (!options.until.empty() && !FindPoint(options.until)) {
    throw std::invalid_argument("--until takes " + PointNames());
  }
  if (options.film.frames > 0 && options.until.empty()) throw std::invalid_argument("--film needs --until");
  if (!options.mode.empty() && !engine::EnumValue<game::GameModeType>(options.mode)) {
    std::string modes;
    for (const game::GameModeType mode : game::BattleModes()) modes += " " + std::string(engine::EnumName(mode));
    throw std::invalid_argument("--mode takes one of" + modes);
  }
}

// Servers elsewhere run in real time, and so must the game.
bool IsRealTime(const Options& options) {
  return !options.headless || !options.server.empty() || !options.rooms.empty();
}

engine::EngineSettings Settings(const Options& options, const DataFolder& data) {
  return {.content = Content,
          .data = data.Path(),
          .fixedFrame = IsRealTime(options) ? 0 : FrameLength,
          .beforeFirstScene = {std::begin(game::BeforeFirstScene), std::end(game::BeforeFirstScene)},
          .afterFirstScene = {std::begin(game::AfterFirstScene), std::end(game::AfterFirstScene)}};
}

void SetServers(const Options& options, const DataFolder& data) {
  if (options.server.empty()) {
    engine::Servers::Set("meta", std::make_shared<backend::MetaServer>(backend::MetaSettings{
                                     .content = Content,
                                     .data = data.Path() / "server",
                                     .account = options.account,
                                     .countdown = 1,  // short: there are no others to wait for
                                     // Each evening begins with other opponents, but --headless repeats itself.
                                     .seed = options.headless ? 1 : static_cast<std::uint64_t>(engine::Clock::Utc()),
                                 }));
  } else {
    engine::Servers::Set("meta", options.server);
  }
  if (options.rooms.empty()) {
    engine::Servers::Set("rooms", std::make_shared<backend::RoomServer>());
  } else {
    engine::Servers::Set("rooms", options.rooms);
  }
}

void OpenDevices(const Options& options) {
  if (!options.headless && !engine::Audio::OpenCard())
    std::fprintf(stderr, "play: no sound card answers, so nothing will be heard\n");
  if (options.headless && !options.pictures && options.film.frames == 0) return;
  const engine::Output output =
      engine::Window::Open(options.headless ? engine::Output::Memory : engine::Output::Window,
                           options.width > 0 ? options.width : 1280, options.height > 0 ? options.height : 720);
  const bool isPlayed = !options.headless && options.until.empty();
  if (isPlayed && output != engine::Output::Window)
    throw std::runtime_error("play: there is no window to play in; --headless needs none");
  engine::Rect& safe = engine::Device::Current().safeArea;
  safe.min.x += float(options.notch);
  safe.size.x -= 2 * float(options.notch);
  if (options.notch == 0) return;
  engine::Device::Current().hasTouchScreen = true;  // a screen with a notch belongs to a phone
  engine::Device::Current().hasKeyboard = false;
}

// Prints which server doesn't answer. A person at the window sees a dialog instead.
class ServerWatch {
 public:
  explicit ServerWatch(const Options& options)
      : m_servers{{"--server " + options.server, FindPoint("signed-in")},
                  {"--rooms " + options.rooms, [] { return Room::Current().Now() == Room::State::Inside; }}} {}

  // Called once a frame. Waits for one server after the other, as the game does. False: one hasn't answered in time,
  // which is printed.
  bool Check() {
    if (m_awaited == m_servers.size()) return true;
    const Server& server = m_servers[m_awaited];
    if (server.hasAnswered()) {
      ++m_awaited;
      m_since = engine::Clock::Now();
    }
    if (engine::Clock::Now() - m_since < LongestWait) return true;
    std::fprintf(stderr, "play: there is no answer from %s\n", server.name.c_str());
    return false;
  }

 private:
  struct Server {
    std::string name;
    std::function<bool()> hasAnswered;
  };
  const std::vector<Server> m_servers;
  std::size_t m_awaited = 0;
  double m_since = 0;
};

// Ends a run that nobody watches: once it has reached `until`, or when it has taken too long.
class Referee : public engine::Tracked {
 public:
  Referee(const Options& options, const Journal& journal, const Film& film)
      : m_journal(journal), m_film(film), m_isAtPoint(FindPoint(options.until)),
        m_isWatched(!options.headless && !m_isAtPoint), m_servers(options) {
    Engine::Current().At(engine::Phase::Send) += {this, &Referee::OnFrameEnd};
    Engine::Current().At(engine::Phase::Input) += {this, &Referee::HeedSignals};
  }
  bool IsWatched() const { return m_isWatched; }
  bool IsReached() const { return m_isReached; }

 private:
  void OnFrameEnd() {
    m_isReached = m_isReached || !m_isAtPoint || m_isAtPoint();
    const bool isOver =
        (m_isAtPoint && m_isReached && m_journal.IsDone() && m_film.IsDone()) || engine::Clock::Now() >= LongestRun;
    const bool isUnread = std::ferror(stdout);  // nobody reads the output any more, as behind "| head"
    if (!m_isWatched && (isOver || isUnread || !m_servers.Check())) Engine::Current().Quit();
  }

  // Called in the phase Input, the only one that a minimised game has.
  void HeedSignals() {
    if (isInterrupted) Engine::Current().Quit();
  }

  const Journal& m_journal;
  const Film& m_film;
  const std::function<bool()> m_isAtPoint;  // none: `until` is empty
  const bool m_isWatched;
  ServerWatch m_servers;
  bool m_isReached = false;
};

}  // namespace

bool Play(const Options& options, const std::function<void()>& begun) {
  Check(options);
  const DataFolder data(options.account, options.headless || !options.until.empty());
  Engine engine(Settings(options, data));
  const auto interrupt = [](int) { isInterrupted = 1; };
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, interrupt);
  // A game that was started with nohup goes on when its terminal is closed.
  if (std::signal(SIGHUP, interrupt) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
  std::signal(SIGPIPE, SIG_IGN);  // else a server that hangs up would end the game

  if (begun) begun();
  const Journal journal(options.pictures);
  const Film film(options.film, FindPoint(options.until), journal);
  const Referee referee(options, journal, film);
  const Autopilot autopilot(options.mode, options.until, journal);
  SetServers(options, data);
  OpenDevices(options);
  game::TheGame::SetServices(game::ServiceInitializers);
  engine.Open("bootstrap");
  std::optional<engine::Recording> recording;
  if (!options.record.empty()) recording.emplace();
  engine.Run();
  if (recording) engine::WriteFile(options.record, recording->ToWav());
  return referee.IsWatched() || (referee.IsReached() && journal.IsClean());
}
