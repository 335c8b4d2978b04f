/*
 * Finds what a link's path names and lets the reference or event lead to it. The path is split
 * into an object and a component, the object is looked up, and SetReference tries it and its
 * components. For an event the component part also names a method, which is bound as a listener.
 * Paths to assets and templates go through AssetStore instead.
 */
#include "engine/assets/documents/DocumentLink.h"

#include <charconv>

#include "engine/assets/Asset.h"
#include "engine/assets/files/AssetStore.h"

namespace engine {

namespace {

// "AudioSource", or "AudioSource#2" for the second one.
bool IsNamed(const Component& component, std::string_view name) {
  const TypeInfo* type = FindType(component);
  if (!type || type->name != name.substr(0, name.find('#'))) return false;
  if (name.find('#') == std::string_view::npos) return true;
  int number = 1;
  // For "AudioSource#2" the number starts at 2 and each component of the type takes one off, so
  // the second reaches 0. Without readable digits it stays 1, the first.
  std::from_chars(name.data() + name.find('#') + 1, name.data() + name.size(), number);
  for (const Component* other : component.Object().Components()) {
    if (FindType(*other) == type) --number;
    if (other == &component) return number == 0;
  }
  return false;
}

bool Listen(const DocumentLink& link, Component& receiver, std::string_view methodName) {
  // IsNamed has already matched the receiver, so its type is known here.
  const TypeInfo::Member* method = FindType(receiver)->FindAnySpelling(methodName);
  if (!method || method->type->kind != TypeInfo::Kind::Method) return false;
  // The listener keeps a pointer into the TypeInfo, which must therefore outlive it.
  link.type->listen(link.target, {receiver, &method->method, link.argument});
  return true;
}

}  // namespace

SceneObject* FindObject(SceneObject& from, std::string_view path) {
  return path == "." ? &from : from.FindChild(path).Get();
}

// Splits at the last colon; without one, the component is empty. Both parts are views, so `text`
// must outlive them.
LinkPath::LinkPath(std::string_view text)
    : object(text.substr(0, text.rfind(':'))),
      component(object.size() < text.size() ? text.substr(object.size() + 1) : std::string_view()) {}

bool SetReferenceFrom(const DocumentLink& link, SceneObject& object) {
  const LinkPath path(link.path);
  for (SceneObject* from = &object; from; from = from->Parent().Get()) {
    SceneObject* found = FindObject(*from, path.object);
    if (found && SetReference(link, *found, path.component)) return true;
  }
  return SetReferenceToAsset(link);
}

bool SetReference(const DocumentLink& link, SceneObject& object, std::string_view type) {
  if (link.type->kind == TypeInfo::Kind::Event) {
    // "Animator.Play" splits into "Animator" and "Play". Without a dot the method name is empty.
    // The first component with the name decides, even if it lacks the method.
    const std::size_t dot = std::min(type.rfind('.'), type.size());
    for (Component* component : object.Components()) {
      if (IsNamed(*component, type.substr(0, dot)))
        return Listen(link, *component, type.substr(std::min(dot + 1, type.size())));
    }
    return false;
  }
  // Without a component name the object itself is tried first, then its components in order; `set`
  // refuses what has the wrong type.
  if (type.empty() && link.type->set(link.target, &object)) return true;
  for (Component* component : object.Components()) {
    if ((type.empty() || IsNamed(*component, type)) && link.type->set(link.target, component)) return true;
  }
  return false;
}

bool SetReferenceToAsset(const DocumentLink& link) {
  if (link.type->kind != TypeInfo::Kind::Reference) return false;
  if (!link.path.starts_with(TemplatePrefix)) {
    // A sound and a picture may have the same name: the wanted type decides.
    const auto fits = [&link](Tracked& loaded) {
      // The test also sets the reference, so the first asset accepted is already in place when
      // Find returns.
      return IsLoadedAs<Asset>(loaded) && link.type->set(link.target, &loaded);
    };
    return AssetStore::Find(link.path, fits) != nullptr;
  }
  // The prefix goes first, because its colon would otherwise count as the split in
  // "template:Props/Barrel".
  const LinkPath path(std::string_view(link.path).substr(TemplatePrefix.size()));
  Tracked* top = AssetStore::Find(path.object, &IsLoadedAs<SceneObject>);
  return top && SetReference(link, static_cast<SceneObject&>(*top), path.component);
}

}  // namespace engine
