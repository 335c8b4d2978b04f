#include "app/Film.h"

#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/render/Window.h"

Film::Film(FilmSettings settings, std::function<bool()> isOpen, const Journal& journal)
    : m_settings(settings), m_isOpen(std::move(isOpen)), m_journal(journal), m_sheet(settings.frames) {
  if (settings.frames == 0) return;
  engine::Engine::Current().At(engine::Phase::Send) += {this, &Film::OnFrameEnd};
}

void Film::OnFrameEnd() {
  const bool isRunning = !IsDone() && m_isOpen();
  // While the journal waits for a picture of its own, the journal decides which frames are drawn.
  if (isRunning || m_journal.IsDone()) engine::Window::SetDrawing(isRunning);
  if (!isRunning) return;
  if (m_next == 0) m_next = engine::Clock::Now() + m_settings.seconds;
  if (engine::Clock::Now() < m_next) return;
  m_next += m_settings.seconds;
  m_sheet.Add();
  if (++m_taken == m_settings.frames) engine::WriteFile("pictures/film.png", m_sheet.ToPng());
}
