#pragma once
#include <string>
#include <string_view>

#include "engine/assets/TypeInfo.h"

namespace engine {

// A reference or listener that was read from a document, and can be set once everything that it may mean is there.
struct DocumentLink {
  void* target;  // the Ref or Event
  const TypeInfo* type;
  std::string path;
  Value argument;     // of a listener
  std::string place;  // for error lines: "Barrel.Weapon._muzzle"
};

inline constexpr std::string_view TemplatePrefix = "template:";

// "Body/Head:Animator", and for a listener "Body/Head:Animator.Play".
struct LinkPath {
  explicit LinkPath(std::string_view text);

  std::string_view object, component;
};

// From an object downwards; "." is that object. Null: none.
SceneObject* FindObject(SceneObject& from, std::string_view path);

// When its object is known. False: it doesn't fit.
bool SetReference(const DocumentLink& link, SceneObject& object, std::string_view component);
// For an object that stands in no document: sought from it, then from those above it.
bool SetReferenceFrom(const DocumentLink& link, SceneObject& object);
// An asset or, with "template:", a template.
bool SetReferenceToAsset(const DocumentLink& link);

}  // namespace engine
