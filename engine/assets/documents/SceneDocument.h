#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/assets/documents/DocumentBuilder.h"

namespace engine {

// The objects of "Scenes/NAME.scene", built outside every scene, one root at a time, so that a load can be spread over
// several frames.
class SceneDocument {
 public:
  static std::unique_ptr<SceneDocument> Open(std::string_view sceneName);  // null: no such document, or a damaged one
  SceneDocument(Json document, const std::string& path) : m_document(std::move(document)), m_builder(path) {}
  ~SceneDocument();  // discards what nobody took

  bool BuildNext();  // builds the next root; false: there are no more
  float Progress() const;
  // All roots, their references resolved, ready for Branch::Enter.
  std::vector<SceneObject*> Take();

 private:
  Json m_document;
  DocumentBuilder m_builder;
  std::vector<SceneObject*> m_roots;
  std::size_t m_next = 0;
};

}  // namespace engine
