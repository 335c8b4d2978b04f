#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/JsonReader.h"
#include "engine/core/Scene.h"

namespace engine {

// Builds the objects of a template or scene outside every scene.
class DocumentBuilder {
 public:
  // The document's path is for error lines, and tells when a template contains itself.
  explicit DocumentBuilder(std::string_view path) : m_path(path), m_templatesAbove{std::string(path)} {}

  SceneObject& Build(const Json& document, std::string_view defaultName);
  // Sets references and listeners, once all is built.
  void ResolveLinks();

 private:
  // An object from which the paths of references count: the top of the document, or of a template inside it.
  struct Scope {
    SceneObject* top;
    int outer;  // index of the scope around this one; -1: none
  };
  struct HeldLink {
    DocumentLink link;
    int scope;
  };

  SceneObject& BuildObject(const Json& document, SceneObject* parent, int scope, std::string_view defaultName);
  void FillObject(SceneObject& object, const Json& document, const std::string& place);
  void AddComponent(SceneObject& object, std::string_view typeName, const Json& fields, int scope,
                    const std::string& place);
  std::string PlaceOf(const SceneObject& object, const Json& document) const;
  bool Resolve(const HeldLink& held) const;

  std::string m_path;
  std::vector<std::string> m_templatesAbove;
  std::vector<SceneObject*> m_tops;
  std::vector<Scope> m_scopes;
  std::vector<HeldLink> m_links;
  int m_objectCount = 0;
};

}  // namespace engine
