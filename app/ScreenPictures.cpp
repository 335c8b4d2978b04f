#include "app/ScreenPictures.h"

#include <algorithm>
#include <cstdio>

#include "app/DataFolder.h"
#include "app/Options.h"
#include "engine/core/Engine.h"
#include "engine/render/Window.h"
#include "engine/ui/UiPicture.h"
#include "game/data/texts/Locale.h"
#include "game/gui/GuiMap.h"

namespace {

// A screen may be named by its type, "SimpleDialog", or by its file.
std::string_view FileOf(std::string_view screen) {
  const auto known = std::ranges::find(game::GuiMap, screen, &game::GuiTemplate::type);
  return known == std::end(game::GuiMap) ? screen : known->path;
}

}  // namespace

bool DrawScreenPictures(const Options& options) {
  const DataFolder data(options.account, true);
  const engine::Engine engine({.content = "build/content", .data = data.Path(), .fixedFrame = 1 / 60.0});
  engine::Window::Open(engine::Output::Memory);
  game::Locale::Load("en", "en");

  engine::UiPictureSettings settings{.boxes = options.boxes};
  if (options.width > 0) settings.screens = {{options.width, options.height}};
  const int faults = engine::DrawUiPictures(FileOf(options.picture), settings);
  std::printf("%d faults; the pictures are in %s\n", faults, settings.folder.c_str());
  return faults == 0;
}
