#include "app/Journal.h"

#include <algorithm>
#include <cstdio>
#include <ctime>

#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/render/Window.h"
#include "engine/ui/Overlaps.h"
#include "game/foundation/TheGame.h"
#include "game/gui/IGuiManager.h"
#include "game/meta/server/ServerError.h"
#include "game/session/ConnectionSceneCanvas.h"

namespace {

constexpr double OpeningSeconds = 1;  // how long a screen takes to fade in

void Tell(const char* what, const std::string& text) {
  const double worked = double(std::clock()) / CLOCKS_PER_SEC;
  std::printf("%8.2f %6.2f  %-7s %s\n", engine::Clock::Now(), worked, what, text.c_str());
  std::fflush(stdout);
}

// Errors that belong to pressing everything: the explorer also buys what it can't pay, and pastes what nobody has
// copied.
bool IsRefusal(const engine::LogRecord& record) {
  const auto isIn = [&](std::string_view words) { return record.text.find(words) != std::string::npos; };
  return isIn("Could not load settings from system buffer") ||
         std::ranges::any_of(game::ServerErrorCodes::NotFatalErrorCodes, isIn);
}

}  // namespace

std::vector<std::string> OpenedScreens() {
  game::IIoC& services = game::TheGame::ioc();
  if (!services.containClass<game::IGuiManager>()) return {};
  return services.getClass<game::IGuiManager>()->OpenedGui();
}

Journal::Journal(bool savesPictures) : m_savesPictures(savesPictures) {
  engine::Log::Received() += {this, &Journal::OnRecord};
  engine::Scenes::Loaded() += {this, &Journal::OnScene};
  engine::Engine::Current().At(engine::Phase::Send) += {this, &Journal::OnFrameEnd};
}

void Journal::OnScene(const engine::Scene& scene, engine::LoadMode mode) {
  Tell("scene", scene.name);
  if (mode == engine::LoadMode::Single) Picture(scene.name);
}

void Journal::OnRecord(const engine::LogRecord& record) {
  const bool isFault = record.type != engine::LogType::Warning && record.type != engine::LogType::Log;
  if (!isFault && !record.isDropped) return;
  const bool isRefusal = IsRefusal(record);
  if (!isRefusal) ++m_faults;
  // Other players can cause faults, too, and mustn't fill the disk of whoever keeps what the game prints.
  constexpr std::size_t MostBytes = 1 << 20;
  if (m_told > MostBytes) return;
  m_told += record.text.size() + record.stack.size();
  if (m_told > MostBytes) return Tell("error", "There are too many: from here on none is told");
  Tell(isRefusal ? "refused" : "error", record.text + (record.stack.empty() ? "" : "\n" + record.stack));
}

void Journal::OnFrameEnd() {
  // Drawing takes longest, so only the frames just before a picture are drawn: some effects need several.
  constexpr double LeadIn = 0.2;
  // The loading picture makes way for a dialog.
  const bool isBehindLoading = m_picture != "SimpleDialog" && game::ConnectionSceneCanvas::Current();
  if (m_savesAt && isBehindLoading) m_savesAt = engine::Clock::RealNow() + OpeningSeconds;
  if (m_savesPictures) engine::Window::SetDrawing(m_savesAt && engine::Clock::RealNow() >= *m_savesAt - LeadIn);
  if (m_savesAt && engine::Clock::RealNow() >= *m_savesAt) SavePicture();
  const std::vector<std::string> opened = OpenedScreens();
  if (opened.empty() || opened.front() == m_screen) return;
  m_screen = opened.front();
  Tell("screen", m_screen);
  Picture(m_screen);
}

void Journal::Picture(const std::string& name) {
  m_picture = name;
  if (m_savesPictures) m_savesAt = engine::Clock::RealNow() + OpeningSeconds;
}

void Journal::SavePicture() {
  m_savesAt = {};
  engine::WriteFile("pictures/" + m_picture + ".png", engine::Window::Picture());
  for (const engine::UiOverlap& overlap : engine::FindOverlaps()) {
    engine::Log::Error(overlap.above->Object().Path() + " lies over " + overlap.below->Object().Path());
  }
}
