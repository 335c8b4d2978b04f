#pragma once
#include <string>
#include <string_view>

#include "engine/assets/TypeInfo.h"

namespace engine {

// A reference or listener that a document asks for: `target` shall lead to what is found at `path`. It is set only
// after all objects of the document exist.
struct DocumentLink {
  void* target;  // the Ref or Event
  const TypeInfo* type;
  std::string path;
  Value argument;     // of a listener
  std::string place;  // for error lines: "Barrel.Weapon._muzzle"
};

inline constexpr std::string_view TemplatePrefix = "template:";

// A path like "Body/Head:Animator", and for a listener "Body/Head:Animator.Play".
struct LinkPath {
  explicit LinkPath(std::string_view text);

  std::string_view object, component;
};

// Follows the path from an object down to one below it; "." is the object itself. Null: there is no such object.
SceneObject* FindObject(SceneObject& from, std::string_view path);

// Lets the reference or listener lead to `object`, or to its component of that name. False: neither fits.
bool SetReference(const DocumentLink& link, SceneObject& object, std::string_view component);
// For SetField: looks for the link's path below `object`, then below each object above it, and at last among the
// assets.
bool SetReferenceFrom(const DocumentLink& link, SceneObject& object);
// Sets a reference to an asset or, with "template:", to a template.
bool SetReferenceToAsset(const DocumentLink& link);

}  // namespace engine
