#pragma once
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Math.h"
#include "engine/core/Routine.h"

namespace engine {

enum class Which { Active, All };          // All: objects that are inactive too
enum class Keep { WorldPose, LocalPose };  // what stays when the parent changes
class SceneObject;
class Component;
struct Placement {  // Copy(*smoke, {.parent = barrel, .position = muzzle})
  Ref<SceneObject> parent = {};
  std::optional<Vec3> position = {};
  std::optional<Quat> rotation = {};  // world; none: as the original
  std::function<void(SceneObject&)> prepare =
      {};  // the finished copy before its first hook: set its name, data, activity
};
class SceneObject final : public Tracked {
 public:
  static SceneObject& Create(std::string name, Ref<SceneObject> parent = {});  // no parent: a root of the active scene
  static SceneObject& Copy(const SceneObject& original,
                           const Placement& at = {});  // of a template or any object; same name
  std::string name, tag = "Untagged";
  int layer = 0;
  void SetActive(bool);
  bool IsSetActive() const;
  bool IsActive() const;  // its own flag; it and all above it
  void Destroy();
  void DestroyNow();      // at the end of the frame (rule 8); within the call
  bool IsEnding() const;  // Destroy was called for it or an object above: layout leaves it out

  Ref<SceneObject> Parent() const;
  SceneObject& Root();
  const std::vector<SceneObject*>& Children() const;
  void SetParent(Ref<SceneObject> parent, Keep pose = Keep::WorldPose);  // becomes the last child
  int SiblingIndex() const;
  void SetSiblingIndex(int index);                          // clamped
  Ref<SceneObject> FindChild(std::string_view path) const;  // "Body/Head", inactive ones too

  template <class T> T& Add();                          // on an active object its hooks run inside (rule 5)
  Ref<Component> Add(std::string_view registeredType);  // none: no such type
  template <class T> Ref<T> Find() const;               // T: class or interface; first in the order of adding
  template <class T> Ref<T> FindInParents() const;      // from this object upwards
  template <class T> Ref<T> FindInChildren(Which = Which::Active) const;  // from this object, depth first
  template <class T> std::vector<Ref<T>> FindAll() const;
  template <class T> std::vector<Ref<T>> FindAllInChildren(Which = Which::Active) const;
  int Call(std::string_view method, const Value& argument = {});  // on every component that registers it

  Vec3 LocalPosition() const;
  Quat LocalRotation() const;
  Vec3 LocalScale() const;
  void SetLocalPosition(Vec3);
  void SetLocalRotation(Quat);
  void SetLocalScale(Vec3);
  Vec3 Position() const;
  Quat Rotation() const;
  Vec3 Scale() const;
  void SetPosition(Vec3);
  void SetRotation(Quat);
  Vec3 Forward() const;
  Vec3 Up() const;
  Vec3 Right() const;
  const Mat4& ToWorld() const;
  Vec3 ToWorld(Vec3 localPoint) const;
  Vec3 ToLocal(Vec3 worldPoint) const;  // directions: use Rotation()
  std::uint32_t PoseVersion() const;  // a mere load; another number once the pose changed after ToWorld() was last read
};
class Component : public Tracked {  // its hooks in the order of rules 1 to 8; never call them yourself
 public:
  SceneObject& Object() const;
  void Enable(bool on);
  bool IsEnabled() const;
  bool IsActiveAndEnabled() const;
  RoutineHandle StartRoutine(Routine);  // on an inactive object: does nothing and gives an empty handle
  void StopRoutines();
  void Destroy();                  // this component only, at the end of the frame
  static constexpr int Order = 0;  // a class that redeclares it ticks earlier (below 0) or later
  virtual void OnCreate() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}
  virtual void OnStep() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  virtual void OnPause(bool) {}
  virtual void OnQuit() {}
};
struct Scene {
  std::string name;
  int index;
};  // index: place in project.json
enum class LoadMode { Single, Additive };
struct SceneLoad {  // whoever holds activation must keep it: a held load without a keeper ends
  float progress = 0;
  bool allowActivation = true, done = false;  // stops at 0.9 until allowed
  Event<> Completed;
};
struct Scenes {
  static void Load(std::string_view name, LoadMode = LoadMode::Single);
  static std::shared_ptr<SceneLoad> LoadAsync(std::string_view name,
                                              LoadMode = LoadMode::Single);  // unknown name: null
  static void Unload(std::string_view name);                                 // the only scene stays, with an error line
  static const std::vector<Scene>& All();                                    // in load order
  static const Scene& Active();
  static void KeepForever(SceneObject& root);  // survives every scene change
  static Event<const Scene&, LoadMode>& Loaded();
  static Event<const Scene&>& Unloaded();
  static Event<const Scene&>& ActiveChanged();
  template <class T> static Ref<T> Find();  // among active objects of all scenes and kept ones, in load order
  template <class T> static std::vector<Ref<T>> FindAll(Which = Which::Active);
  static Ref<SceneObject> FindNamed(std::string_view name);
  static Ref<SceneObject> FindTagged(std::string_view tag);
};
struct LayerMask {
  std::uint32_t bits = 0;
};
struct Layers {
  static int Index(std::string_view name);
  static std::string_view Name(int);                                     // unknown: -1 and ""
  static LayerMask Mask(std::initializer_list<std::string_view> names);  // unknown ones add nothing
};

}  // namespace engine
