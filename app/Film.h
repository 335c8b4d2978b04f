#pragma once
#include <functional>

#include "app/Journal.h"
#include "app/Options.h"
#include "engine/core/Event.h"
#include "engine/testing/PictureSheet.h"

// Takes pictures of how something opens, at equal intervals, and saves them as one sheet: pictures/film.png.
class Film : public engine::Tracked {
 public:
  Film(FilmSettings settings, std::function<bool()> isOpen, const Journal& journal);
  bool IsDone() const { return m_taken == m_settings.frames; }

 private:
  void OnFrameEnd();

  const FilmSettings m_settings;
  const std::function<bool()> m_isOpen;
  const Journal& m_journal;
  engine::PictureSheet m_sheet;
  int m_taken = 0;
  double m_next = 0;  // when the next picture is due
};
