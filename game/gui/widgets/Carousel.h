#pragma once
#include <memory>
#include <optional>
#include <vector>
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class UiRect;
}

namespace game {

class CarouselScroller;

// A row of a long list. There are only as many as fit the view; they are bound again and again.
template <class T> struct ICarouselItem {
  virtual ~ICarouselItem() = default;
  virtual const T& Data() const = 0;
  virtual Ref<UiRect> Rect() const = 0;  // below the scroller's content
  virtual void Init(const T&) = 0;
  virtual void Clear() = 0;
};
template <class T> struct ICarouselFactory {
  virtual ~ICarouselFactory() = default;
  virtual Ref<ICarouselItem<T>> Create(SceneObject& parent) = 0;
};

struct CarouselSettings {
  Vec2 overrideSwapSize{0};  // of a row; 0: as it is
  int extraItemsCount = 0;   // rows beyond those that fill the view
};

template <class T> class Carousel {
 public:
  Carousel(CarouselScroller&, std::unique_ptr<ICarouselFactory<T>>, CarouselSettings = {});
  void Init(std::vector<T>, bool isReversed = false, int firstShown = 0);
  void ScrollTo(const T&, Delegate<> done = {});
  void ReplaceData(const T& old, T by);
  void UpdateItem(const T&);
  void UpdateCurrentItems();
  std::optional<int> GetFirstIndex() const;
  void ResetScroller();
  void Clear();
};

}  // namespace game
