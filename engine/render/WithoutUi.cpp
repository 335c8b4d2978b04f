#include "engine/ui/UiDrawing.h"

// A program without the user interface has nothing of it to draw; otherwise the linker takes engine/ui's own.
namespace engine {

[[gnu::weak]] const UiDrawing& OverlayDrawing() {
  static const UiDrawing nothing;
  return nothing;
}

[[gnu::weak]] std::span<const WorldCanvas> WorldCanvases() { return {}; }

}  // namespace engine
