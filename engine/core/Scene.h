#pragma once
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Fields.h"
#include "engine/core/Event.h"
#include "engine/core/Math.h"
#include "engine/core/Routine.h"

namespace engine {

class Component;
class SceneObject;
struct ComponentKind;

enum class Which { Active, All };          // All: inactive objects, too
enum class Keep { WorldPose, LocalPose };  // what stays when the parent changes

// Where a copy goes: Copy(*smoke, {.parent = barrel, .position = muzzle})
struct Placement {
  Ref<SceneObject> parent = {};
  // In the world; none: the copy keeps the original's local one.
  std::optional<Vec3> position = {};
  std::optional<Quat> rotation = {};
  // Gets the finished copy before its first hook, to set its name, data or activity.
  std::function<void(SceneObject&)> prepare = {};
};

// One thing in a scene: a name, a pose, an activity, children and components. A template is an object outside every
// scene: readable, never active, and no hook ever runs on it.
class SceneObject final : public Tracked {
 public:
  // Without a parent it becomes a root of the active scene.
  static SceneObject& Create(std::string name, Ref<SceneObject> parent = {});
  // Copies a template or any object, with all below it. References into the copied branch point into the copy.
  static SceneObject& Copy(const SceneObject& original, const Placement& at = {});

  std::string name, tag = "Untagged";
  int layer = 0;

  void SetActive(bool active);
  bool IsSetActive() const { return m_isSetActive; }
  // Whether it and all above it are set active.
  bool IsActive() const { return m_isActive; }

  // Ends it at the end of the frame. Until then it is found, ticked and counted as a child.
  void Destroy();
  // Ends it within the call. The memory stays until the end of the frame, so a method may destroy its own object and
  // return.
  void DestroyNow();
  // Whether Destroy was called for it or an object above.
  bool IsEnding() const;

  Ref<SceneObject> Parent() const { return m_parent; }
  SceneObject& Root();
  const std::vector<SceneObject*>& Children() const { return m_children; }
  const std::vector<Component*>& Components() const { return m_components; }
  // Becomes the last child of `parent`. None: a root of its scene.
  void SetParent(Ref<SceneObject> parent, Keep pose = Keep::WorldPose);
  // The `pose` that the last SetParent was given; UiRect needs it.
  Keep KeptPose() const { return m_keptPose; }
  bool IsAtOrBelow(const SceneObject& top) const;
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  // By a path like "Body/Head"; inactive children count, too.
  Ref<SceneObject> FindChild(std::string_view path) const;
  // All names from the root down to this object, for people to read.
  std::string Path() const;

  // If the object is active, the component's first hooks run inside the call.
  template <class T> T& Add();
  // None: there is no such type.
  Ref<Component> Add(std::string_view registeredType);

  // The first component that is a T, in the order of adding. T may be a class or an interface.
  template <class T> Ref<T> Find() const;
  template <class T> Ref<T> FindInParents() const;                              // from this object upwards
  template <class T> Ref<T> FindInChildren(Which which = Which::Active) const;  // from this object, depth first
  template <class T> std::vector<Ref<T>> FindAll() const;
  template <class T> std::vector<Ref<T>> FindAllInChildren(Which which = Which::Active) const;
  // A component of exactly this class, found fast; null: none.
  template <class T> T* FindExactly() const;
  // Calls the method on every component that registers it, and returns the number of calls.
  int Call(std::string_view method, const Value& argument = {});

  Vec3 LocalPosition() const { return m_position; }
  Quat LocalRotation() const { return m_rotation; }
  Vec3 LocalScale() const { return m_scale; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalScale(Vec3 scale);

  Vec3 Position() const { return Vec3(ToWorld()[3]); }
  Quat Rotation() const;
  Vec3 Scale() const;
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  Vec3 Forward() const { return Rotation() * Vec3(0, 0, 1); }
  Vec3 Up() const { return Rotation() * Vec3(0, 1, 0); }
  Vec3 Right() const { return Rotation() * Vec3(1, 0, 0); }

  const Mat4& ToWorld() const {
    if (m_isPoseStale) RefreshPose();
    return m_toWorld;
  }
  // For points; directions need Rotation().
  Vec3 ToWorld(Vec3 localPoint) const { return Vec3(ToWorld() * Vec4(localPoint, 1)); }
  Vec3 ToLocal(Vec3 worldPoint) const;
  // Changes with the pose, if ToWorld() was read since the last change. Costs next to nothing.
  std::uint32_t PoseVersion() const { return m_poseVersion; }
  // One number for all objects together: while it stays, every ToWorld() that was read still holds.
  static std::uint64_t PoseVersions() { return s_poseVersions; }
  // Changes when anywhere below its root a component is added, or an object comes, goes, gets another parent or place
  // among its siblings, or is switched on or off.
  std::uint64_t BranchVersion() { return Root().m_branchVersion; }

 private:
  friend class Component;
  friend struct Branch;

  explicit SceneObject(std::string ownName) : name(std::move(ownName)) {}
  ~SceneObject() override = default;

  void Attach(Component& component, const ComponentKind& kind);
  void UpdateActivity();
  static void UpdateActivity(std::span<SceneObject* const> tops);
  void PoseChanged();
  void BranchChanged() { Root().m_branchVersion = ++s_branchVersions; }
  void RefreshPose() const;
  std::vector<SceneObject*>& Siblings() const;
  template <class T> static Ref<T> CastTo(Component& component);
  template <class T, class Take> void ForEachInChildren(Which which, Take&& take) const;

  SceneObject* m_parent = nullptr;
  std::vector<SceneObject*> m_children;
  std::vector<Component*> m_components;
  int m_scene = -1;  // of a root: the id of its open scene

  Vec3 m_position{0}, m_scale{1};
  Quat m_rotation{1, 0, 0, 0};
  mutable Mat4 m_toWorld{1};
  mutable bool m_isPoseStale = true;
  std::uint32_t m_poseVersion = 0;
  static inline std::uint64_t s_poseVersions = 0;
  std::uint64_t m_branchVersion = 0;  // kept by roots only
  static inline std::uint64_t s_branchVersions = 0;

  Keep m_keptPose = Keep::LocalPose;
  bool m_isInScene = false, m_isSetActive = true, m_isActive = false;
  bool m_isEnding = false, m_isDestroyed = false;
};

// What the game hangs on objects. The engine calls the hooks, those from OnCreate to OnDestroy in the order in which
// they stand here; never call them yourself. What a hook throws is logged, and ends only that call.
class Component : public Tracked {
 public:
  SceneObject& Object() const { return *m_object; }

  void Enable(bool on);
  bool IsEnabled() const { return m_isEnabled; }
  bool IsActiveAndEnabled() const { return m_isLive; }

  // The routine runs to its first wait inside the call, and ends with the component or when its object is deactivated.
  // If the object is inactive, nothing runs, and the handle is empty.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutines();

  // Ends only this component, at the end of the frame.
  void Destroy();

  // Classes with an Order of their own tick earlier (below 0) or later (above 0) than others.
  static constexpr int Order = 0;
  // Declared anew by classes with fields and methods that documents may name (see engine/assets/Record.h).
  static void Fields(auto&&) {}
  // The fields that components of all classes have.
  static void CommonFields(auto&& field) { field("enabled", &Component::m_isEnabled, &Component::UpdateLiveness); }

  virtual void OnCreate() {}     // once, when its object is active for the first time
  virtual void OnEnable() {}     // after every OnCreate of a new branch
  virtual void OnStart() {}      // once, before the first tick, never inside the call that activates the object
  virtual void OnStep() {}       // before each physics step
  virtual void OnFrame() {}      // each frame
  virtual void OnAnimate() {}    // each frame after routines, even before OnStart, so that new objects are drawn posed
  virtual void OnLateFrame() {}  // each frame
  virtual void OnDisable() {}
  virtual void OnDestroy() {}    // only if OnCreate ran
  virtual void OnPause(bool) {}  // true: the engine pauses; false: it goes on
  virtual void OnQuit() {}       // as the engine ends, before OnDisable

 private:
  friend class SceneObject;
  friend struct Branch;
  friend class Frame;
  friend class Engine;

  void UpdateLiveness();
  void RunCreate();
  void RunDestroy();
  void RunQuit();
  void EndNow();

  SceneObject* m_object = nullptr;
  const ComponentKind* m_kind = nullptr;
  std::vector<RoutineHandle> m_routines;
  std::uint32_t m_liveSince = 0;  // a new number each time it becomes live; 0: not live
  bool m_isEnabled = true, m_isCreated = false, m_isLive = false, m_isStarted = false, m_isDestroyed = false;
};

// An open scene. `index`: its place in the project's list of scenes.
struct Scene {
  std::string name;
  int index;
};

enum class LoadMode { Single, Additive };

// A load under way. While `allowActivation` is false, somebody must hold this object: else the load is given up.
struct SceneLoad {
  float progress = 0;  // stops at 0.9 until activation is allowed
  bool allowActivation = true;
  bool done = false;
  bool isGivenUp = false;  // set by whoever doesn't want the scene any more, before it is done
  Event<> Completed;
};

struct Scenes {
  // Changes of scenes are made at the start of the next frame, in the order asked; LoadAsync may take several frames.
  static void Load(std::string_view name, LoadMode mode = LoadMode::Single);
  static std::shared_ptr<SceneLoad> LoadAsync(std::string_view name,
                                              LoadMode mode = LoadMode::Single);  // unknown: null
  static void Unload(std::string_view name);  // the only scene stays, with an error line

  static std::vector<Scene> All();  // in load order
  static const Scene& Active();
  // The object belongs to no scene from now on, and stays when scenes change.
  static void KeepForever(SceneObject& root);

  static Event<const Scene&, LoadMode>& Loaded();
  static Event<const Scene&>& Unloaded();
  static Event<const Scene&>& ActiveChanged();

  // Gives kept objects first, then those of all scenes in load order.
  static std::vector<SceneObject*> Roots();
  template <class T> static Ref<T> Find();  // among active objects
  template <class T> static std::vector<Ref<T>> FindAll(Which which = Which::Active);
  static Ref<SceneObject> FindNamed(std::string_view name);
  static Ref<SceneObject> FindTagged(std::string_view tag);
};

struct LayerMask {
  std::uint32_t bits = 0;
  bool Has(int layer) const { return bits >> (layer & 31) & 1; }
  friend bool operator==(LayerMask, LayerMask) = default;
};

// The project's layers by name.
struct Layers {
  static int Index(std::string_view name);                                        // unknown: -1
  static std::string_view Name(int index);                                        // unknown: ""
  static LayerMask GetLayerMasks(std::initializer_list<std::string_view> names);  // an unknown name: layer 31
};

}  // namespace engine

#include "engine/core/Scene.inl"
