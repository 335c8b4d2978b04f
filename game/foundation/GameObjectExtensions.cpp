/*
 * Helpers for scene objects: copying a template under a parent, walking and clearing children,
 * destroying copied materials, and timers. InstantiateInParent is built from InitializeParent,
 * ResetPose and CopyOffsets, which also serve alone. The timers are routines of a host component,
 * so they live no longer than it does. DestroyOnStart is a component of its own that removes its
 * object shortly after the start.
 */
#include "game/foundation/GameObjectExtensions.h"

#include <algorithm>

#include "engine/assets/Record.h"
#include "engine/core/Branch.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UiRect.h"

namespace game {
namespace {

// Both parameters are taken by value: the routine goes on after its caller has returned, and
// references could dangle. It waits before it acts, so a delay of 2 gives calls at about 2, 4 and
// 6 seconds.
Routine RunTimer(BehaviourTimer timer, std::function<void()> action) {
  do {
    co_await (timer.ignoreTimeScale ? realSeconds(timer.delaySeconds) : seconds(timer.delaySeconds));
    if (action) action();
  } while (timer.repeatable);
}

// Destroys its own object at the end of the frame after its start: for objects that others need only while they start.
class DestroyOnStart final : public Component {
 public:
  void OnStart() override { StartRoutine(EndLater()); }

 private:
  Routine EndLater() {
    // The first wait ends with the frame of the start, the second with the frame after it.
    co_await endOfFrame();
    co_await endOfFrame();
    Object().Destroy();
  }
};

}  // namespace

SceneObject& GameObjectExtensions::InstantiateInParent(const SceneObject& prefab, SceneObject& parent,
                                                       bool saveOffests) {
  SceneObject& copy = SceneObject::Copy(prefab);
  copy.SetActive(true);
  InitializeParent(copy, parent);
  // Comes last, so that the template's offsets replace whatever ResetPose left in the rectangle.
  if (saveOffests) CopyOffsets(prefab, copy);
  return copy;
}

void GameObjectExtensions::InitializeParent(SceneObject& object, SceneObject& parent) {
  object.SetParent(parent);
  // After the change of parent, because local values count from the new one.
  ResetPose(object);
}

void GameObjectExtensions::ResetPose(SceneObject& object) {
  object.SetLocalRotation(Quat(1, 0, 0, 0));
  object.SetLocalPosition(Vec3(0));
  object.SetLocalScale(Vec3(1));
}

// `to` is const, yet its rectangle changes: the constness covers the object, not its components.
void GameObjectExtensions::CopyOffsets(const SceneObject& from, const SceneObject& to) {
  const UiRect* original = RectOf(from);
  UiRect* rect = RectOf(to);
  if (!original || !rect) return;
  rect->SetOffsetMin(original->OffsetMin());
  rect->SetOffsetMax(original->OffsetMax());
}

Ref<SceneObject> GameObjectExtensions::FindRecursive(SceneObject& from, std::string_view name) {
  return Branch::Find(from, name);
}

std::string GameObjectExtensions::GetFullHierarchyName(const SceneObject& object, std::string_view separator) {
  const Ref<SceneObject> parent = object.Parent();
  // Climbs to the root first and appends names on the way back. A root gives its bare name,
  // without a separator.
  return parent ? GetFullHierarchyName(*parent, separator) + std::string(separator) + object.name : object.name;
}

void GameObjectExtensions::GetChildren(const SceneObject& parent, const std::function<bool(SceneObject&)>& isMeant,
                                       const std::function<void(SceneObject&)>& action) {
  // A copy, because the action may change the parent's own list. It holds plain pointers: the
  // action must not destroy at once a sibling that is still to come.
  const std::vector<SceneObject*> children = parent.Children();
  std::for_each(children.rbegin(), children.rend(), [&](SceneObject* child) {
    if (isMeant(*child)) action(*child);
  });
}

void GameObjectExtensions::ClearChilds(const SceneObject& parent, bool destroyImmediate) {
  // Walks a copy, since DestroyNow takes children out of the list during the loop.
  for (SceneObject* child : std::vector(parent.Children())) destroyImmediate ? child->DestroyNow() : child->Destroy();
}

void GameObjectExtensions::SetLayer(SceneObject& object, int layer) {
  object.layer = layer;
  for (SceneObject* child : object.Children()) SetLayer(*child, layer);
}

void GameObjectExtensions::DestroyWithMaterials(SceneObject& object) {
  for (const Ref<Renderer>& renderer : object.FindAllInChildren<Renderer>(Which::All)) {
    for (Ref<Material> material : std::vector(renderer->SharedMaterials())) {
      // The name alone decides: "(Clone)" marks a material as copied for this object. Others may
      // be in use elsewhere and stay. Empty slots are skipped.
      if (material && material->name.find("(Clone)") != std::string::npos) material->Destroy();
    }
  }
  object.Destroy();
}

RoutineHandle GameObjectExtensions::StartBehaviourTimer(Component& host, BehaviourTimer timer,
                                                        std::function<void()> action) {
  return host.StartRoutine(RunTimer(timer, std::move(action)));
}

// The handle is emptied before the routine is stopped, so it never refers to a stopped timer.
void GameObjectExtensions::StopBehaviourTimer(RoutineHandle& timer) { std::exchange(timer, {}).Stop(); }

bool SceneManagerHelper::IsSceneLoaded(std::string_view part) {
  return std::ranges::any_of(Scenes::All(), [part](const Scene& scene) { return scene.name.find(part) != part.npos; });
}

// Lets the component be added by its name, "DestroyOnStart"; the class itself cannot be named
// outside this file.
static const Registered<DestroyOnStart> registered;

}  // namespace game
