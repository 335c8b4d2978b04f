#pragma once
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

class Canvas;

// What the UI does in the Layout phase: it places everything, calls each UiUpkeep, and builds the drawing.
class UiFrame {
 public:
  static UiFrame& Current();
  UiFrame();

  void Add(Canvas& canvas);
  void Layout();
  void Run();  // all that the UI does in a frame; called in the Layout phase

 private:
  template <class Do> void ForEachRoot(Do&& action);

  std::vector<Ref<Canvas>> m_canvases;  // in order of creation; inactive and disabled ones too
};

}  // namespace engine
