#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

// The objects of "Scenes/NAME.scene", built outside every scene, one root at a time, so that a load can be spread over
// several frames.
class SceneDocument {
 public:
  static std::unique_ptr<SceneDocument> Open(std::string_view sceneName);  // null: no such document, or a damaged one
  virtual ~SceneDocument() = default;                                      // discards what nobody took

  virtual bool BuildNext() = 0;  // false: there are no more
  virtual float Progress() const = 0;
  // All roots, their references resolved, ready for Branch::Enter.
  virtual std::vector<SceneObject*> Take() = 0;
};

}  // namespace engine
