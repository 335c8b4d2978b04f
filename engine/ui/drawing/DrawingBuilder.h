#pragma once
#include <memory>
#include <vector>

#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/drawing/Clip.h"

namespace engine {

// Something that can be touched, as it stood on the screen when it was last drawn.
struct TouchArea {
  Ref<Graphic> graphic;
  Ref<Canvas> canvas;
  Rect area;
  Flat toScreen;
  std::shared_ptr<const Clip> clip;  // null: not masked

  bool Contains(Vec2 screenPoint) const;
};

// A graphic, and the first of its vertices in the overlay. They end where the next graphic's begin.
struct Drawn {
  Ref<const Graphic> graphic;
  std::size_t first;
};

// Walks through the canvases once a frame. Gives UiDrawings, and the places that can be touched.
class DrawingBuilder {
 public:
  static DrawingBuilder& Current();

  void Build(const std::vector<Ref<Canvas>>& canvases);  // of those with equal sortingOrder the last is in front

  const std::vector<TouchArea>& TouchAreas() const { return m_touchAreas; }  // back to front
  const std::vector<Drawn>& AllDrawn() const { return m_drawn; }             // back to front

 private:
  // What an object takes over from the objects above it.
  struct Above {
    Canvas* canvas = nullptr;
    float alpha = 1;
    bool isVisible = true, takesTouches = true;
    std::shared_ptr<const Clip> clip = nullptr;
  };
  struct Layer {
    Canvas* canvas;
    Above above;
  };

  Above Enter(const UiRect& rect, Above above) const;
  Above AboveOf(const SceneObject& object) const;
  void FindOverlayLayers(const std::vector<Ref<Canvas>>& canvases);
  void AddObject(const SceneObject& object, const Above& above, bool isLayerTop);
  void AddGraphic(const UiRect& rect, const Above& inside);
  void AddMesh(const Graphic& graphic, const Flat& toScreen, const Above& inside);
  bool HidesScreen(const Graphic& graphic) const;  // for the graphic that has just been built
  Flat FlatOf(const SceneObject& object) const;

  UiDrawing& m_overlay = UiDrawings::Current().overlay;
  std::vector<TouchArea> m_touchAreas;
  std::vector<Drawn> m_drawn;

  std::vector<Layer> m_layers;  // back to front
  UiDrawing* m_into = nullptr;
  Mat4 m_fromWorld{1};  // into the space of a world canvas
  bool m_isOverlay = true;
  UiMesh m_mesh;
};

}  // namespace engine
