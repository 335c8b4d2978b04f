// The templates of Scene.h.
#pragma once
#include <array>
#include <type_traits>

namespace engine {

// What the frame must know of a component's class.
struct ComponentKind {
  std::size_t number;
  int order;
  std::array<bool, 4> ticks;  // which of OnStep, OnFrame, OnAnimate, OnLateFrame the class has
};

// True if T doesn't override the hook. An override has another type, which names its own class. A private one can't be
// named here: that gives false, too.
using ComponentHook = void (Component::*)();
template <class T>
concept WithoutStep = std::is_same_v<decltype(&T::OnStep), ComponentHook>;
template <class T>
concept WithoutFrame = std::is_same_v<decltype(&T::OnFrame), ComponentHook>;
template <class T>
concept WithoutAnimate = std::is_same_v<decltype(&T::OnAnimate), ComponentHook>;
template <class T>
concept WithoutLateFrame = std::is_same_v<decltype(&T::OnLateFrame), ComponentHook>;

inline std::size_t ComponentKinds = 0;
template <class T> inline const ComponentKind ComponentKindOf{
    .number = ComponentKinds++,
    .order = T::Order,
    .ticks = {!WithoutStep<T>, !WithoutFrame<T>, !WithoutAnimate<T>, !WithoutLateFrame<T>}};

template <class T> T& SceneObject::Add() {
  T* component = new T;
  Attach(*component, ComponentKindOf<T>);
  return *component;
}

// The component as a T, as dynamic_cast finds it. The result is remembered for each class, since a frame asks thousands
// of times.
template <class T> Ref<T> SceneObject::CastTo(Component& component) {
  constexpr std::ptrdiff_t Unknown = PTRDIFF_MAX, None = PTRDIFF_MIN;
  // Never destroyed, since Find may be called until the very end.
  static auto& offsets = *new std::vector<std::ptrdiff_t>(ComponentKinds, Unknown);
  char* const start = reinterpret_cast<char*>(&component);
  std::ptrdiff_t& offset = offsets[component.m_kind->number];
  if (offset == Unknown) {
    const T* found = dynamic_cast<const T*>(&component);
    offset = found ? reinterpret_cast<const char*>(found) - start : None;
  }
  return offset == None ? nullptr : Ref<T>(reinterpret_cast<T*>(start + offset), component);
}

template <class T> Ref<T> SceneObject::Find() const {
  for (Component* component : m_components) {
    if (Ref<T> found = CastTo<T>(*component)) return found;
  }
  return nullptr;
}

template <class T> T* SceneObject::FindExactly() const {
  for (Component* component : m_components) {
    if (component->m_kind == &ComponentKindOf<T>) return static_cast<T*>(component);
  }
  return nullptr;
}

template <class T> Ref<T> SceneObject::FindInParents() const {
  for (const SceneObject* object = this; object; object = object->m_parent) {
    if (Ref<T> found = object->Find<T>()) return found;
  }
  return nullptr;
}

template <class T> Ref<T> SceneObject::FindInChildren(Which which) const {
  if (which == Which::Active && !m_isActive) return nullptr;
  if (Ref<T> found = Find<T>()) return found;
  for (const SceneObject* child : m_children) {
    if (Ref<T> found = child->FindInChildren<T>(which)) return found;
  }
  return nullptr;
}

template <class T> std::vector<Ref<T>> SceneObject::FindAll() const {
  std::vector<Ref<T>> all;
  for (Component* component : m_components) {
    if (Ref<T> found = CastTo<T>(*component)) all.push_back(found);
  }
  return all;
}

template <class T, class Take> void SceneObject::ForEachInChildren(Which which, Take&& take) const {
  if (which == Which::Active && !m_isActive) return;
  for (Component* component : m_components) {
    if (Ref<T> found = CastTo<T>(*component)) take(found);
  }
  for (const SceneObject* child : m_children) child->ForEachInChildren<T>(which, take);
}

template <class T> std::vector<Ref<T>> SceneObject::FindAllInChildren(Which which) const {
  std::vector<Ref<T>> all;
  ForEachInChildren<T>(which, [&](const Ref<T>& found) { all.push_back(found); });
  return all;
}

template <class T> Ref<T> Scenes::Find() {
  for (const SceneObject* root : Roots()) {
    if (Ref<T> found = root->FindInChildren<T>()) return found;
  }
  return nullptr;
}

template <class T> std::vector<Ref<T>> Scenes::FindAll(Which which) {
  std::vector<Ref<T>> all;
  for (const SceneObject* root : Roots()) {
    for (Ref<T>& found : root->FindAllInChildren<T>(which)) all.push_back(std::move(found));
  }
  return all;
}

}  // namespace engine
