/*
 * Builds a scene's roots one per call and keeps them until Take hands them over; those not taken
 * are discarded at the end.
 */
#include "engine/assets/documents/SceneDocument.h"

#include "engine/assets/files/AssetStore.h"
#include "engine/core/Branch.h"

namespace engine {

std::unique_ptr<SceneDocument> SceneDocument::Open(std::string_view sceneName) {
  const std::string path = "Scenes/" + std::string(sceneName);
  std::optional<Json> document = AssetStore::FindDocument(path);
  if (!document || !document->is_array()) return nullptr;
  return std::make_unique<SceneDocument>(std::move(*document), path);
}

SceneDocument::~SceneDocument() {
  for (SceneObject* root : m_roots) Branch::Discard(*root);
}

bool SceneDocument::BuildNext() {
  if (m_next == m_document.size()) return false;
  const Json& root = m_document[m_next++];
  // An entry that is no object builds nothing but still counts as a step.
  if (root.is_object()) m_roots.push_back(&m_builder.Build(root, "Object"));
  return true;
}

float SceneDocument::Progress() const {
  // An empty document counts as done, which avoids dividing by zero.
  return m_document.empty() ? 1 : static_cast<float>(m_next) / static_cast<float>(m_document.size());
}

std::vector<SceneObject*> SceneDocument::Take() {
  // Links wait until here because a root may refer to a later one, so BuildNext should have
  // returned false before.
  m_builder.ResolveLinks();
  return std::exchange(m_roots, {});
}

}  // namespace engine
