#include "app/ScreenPictures.h"

#include <cstdio>

#include "app/DataFolder.h"
#include "app/Options.h"
#include "engine/core/Engine.h"
#include "engine/render/Window.h"
#include "engine/ui/UiPicture.h"
#include "game/data/texts/Locale.h"

bool DrawScreenPictures(const Options& options) {
  const DataFolder data(options.account, true);
  const engine::Engine engine({.content = "build/content", .data = data.Path(), .fixedFrame = 1 / 60.0});
  engine::Window::Open(engine::Output::Memory);
  game::Locale::Load("en", "en");

  engine::UiPictureSettings settings{.boxes = options.boxes};
  if (options.width > 0) settings.screens = {{options.width, options.height}};
  const int faults = engine::DrawUiPictures(options.picture, settings);
  std::printf("%d faults; the pictures are in %s\n", faults, settings.folder.c_str());
  return faults == 0;
}
