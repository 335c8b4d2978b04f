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

// A path like "Body/Head:Animator", and for a listener "Body/Head:Animator.Play".
struct LinkPath {
  explicit LinkPath(std::string_view text);

  std::string_view object, component;
};

// The path leads downwards from an object; "." is that object itself. Null: there is no such object.
SceneObject* FindObject(SceneObject& from, std::string_view path);

// Sets a reference once the object is known that it leads to. False: neither it nor its component fits.
bool SetReference(const DocumentLink& link, SceneObject& object, std::string_view component);
// For an object that stands in no document: the path is followed from it, then from each object above it.
bool SetReferenceFrom(const DocumentLink& link, SceneObject& object);
// Sets a reference to an asset or, with "template:", to a template.
bool SetReferenceToAsset(const DocumentLink& link);

}  // namespace engine
