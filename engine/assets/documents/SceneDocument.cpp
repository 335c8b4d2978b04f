#include "engine/assets/documents/SceneDocument.h"

#include "engine/assets/documents/DocumentBuilder.h"
#include "engine/assets/files/AssetStore.h"
#include "engine/core/Branch.h"

namespace engine {

namespace {

class LoadedScene final : public SceneDocument {
 public:
  LoadedScene(Json document, const std::string& path) : m_document(std::move(document)), m_builder(path) {}
  ~LoadedScene() override {
    for (SceneObject* root : m_roots) Branch::Discard(*root);
  }

  bool BuildNext() override {
    if (m_next == m_document.size()) return false;
    const Json& root = m_document[m_next++];
    if (root.is_object()) m_roots.push_back(&m_builder.Build(root, "Object"));
    return true;
  }

  float Progress() const override {
    return m_document.empty() ? 1 : static_cast<float>(m_next) / static_cast<float>(m_document.size());
  }

  std::vector<SceneObject*> Take() override {
    m_builder.ResolveLinks();
    return std::exchange(m_roots, {});
  }

 private:
  Json m_document;
  DocumentBuilder m_builder;
  std::vector<SceneObject*> m_roots;
  std::size_t m_next = 0;
};

}  // namespace

std::unique_ptr<SceneDocument> SceneDocument::Open(std::string_view sceneName) {
  const std::string path = "Scenes/" + std::string(sceneName);
  std::optional<Json> document = AssetStore::FindDocument(path);
  if (!document || !document->is_array()) return nullptr;
  return std::make_unique<LoadedScene>(std::move(*document), path);
}

}  // namespace engine
