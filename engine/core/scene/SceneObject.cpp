#include <algorithm>
#include <glm/gtc/matrix_inverse.hpp>
#include <stdexcept>
#include <utility>

#include "engine/core/Branch.h"
#include "engine/core/Log.h"
#include "engine/core/frame/Frame.h"
#include "engine/core/scene/SceneList.h"

namespace engine {

SceneObject& SceneObject::Create(std::string name, Ref<SceneObject> parent) {
  SceneObject& object = Branch::Make(std::move(name));
  Branch::Enter(object, parent);
  return object;
}

SceneObject& SceneObject::Root() {
  SceneObject* top = this;
  while (top->m_parent) top = top->m_parent;
  return *top;
}

std::vector<SceneObject*>& SceneObject::Siblings() const {
  return m_parent ? m_parent->m_children : SceneList::Current().RootsOf(m_scene);
}

void SceneObject::SetParent(Ref<SceneObject> newParent, Keep pose) {
  SceneObject* parent = newParent.Get();
  if (parent && parent->m_isInScene != m_isInScene)
    throw std::logic_error(name + " and its new parent must both be in a scene");
  if (parent && parent->IsAtOrBelow(*this)) throw std::logic_error(name + " can't be put below itself");
  const Vec3 position = Position();
  const Quat rotation = Rotation();
  const Vec3 scale = Scale();

  BranchChanged();
  if (m_isInScene || m_parent) {
    const int scene = Root().m_scene;
    std::erase(Siblings(), this);
    m_scene = parent ? -1 : scene;
  }
  m_parent = parent;
  if (m_isInScene || parent) Siblings().push_back(this);

  m_keptPose = pose;
  BranchChanged();
  PoseChanged();
  if (pose == Keep::WorldPose) {
    const Vec3 above = parent ? parent->Scale() : Vec3(1);
    SetLocalScale({above.x == 0 ? scale.x : scale.x / above.x, above.y == 0 ? scale.y : scale.y / above.y,
                   above.z == 0 ? scale.z : scale.z / above.z});
    SetRotation(rotation);
    SetPosition(position);
  }
  UpdateActivity();
}

bool SceneObject::IsAtOrBelow(const SceneObject& top) const {
  const SceneObject* object = this;
  while (object && object != &top) object = object->m_parent;
  return object != nullptr;
}

int SceneObject::SiblingIndex() const {
  const std::vector<SceneObject*>& siblings = Siblings();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  std::vector<SceneObject*>& siblings = Siblings();
  std::erase(siblings, this);
  siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
  BranchChanged();
}

Ref<SceneObject> SceneObject::FindChild(std::string_view path) const {
  const SceneObject* object = this;
  while (!path.empty()) {
    const std::string_view wanted = path.substr(0, path.find('/'));
    path.remove_prefix(std::min(path.size(), wanted.size() + 1));
    const auto child = std::find_if(object->m_children.begin(), object->m_children.end(),
                                    [&](const SceneObject* candidate) { return candidate->name == wanted; });
    if (child == object->m_children.end()) return nullptr;
    object = *child;
  }
  return const_cast<SceneObject*>(object);
}

std::string SceneObject::Path() const { return m_parent ? m_parent->Path() + "/" + name : name; }

void SceneObject::Attach(Component& component, const ComponentKind& kind) {
  component.m_object = this;
  component.m_kind = &kind;
  m_components.push_back(&component);
  BranchChanged();
  if (!m_isActive) return;
  component.RunCreate();
  component.UpdateLiveness();
}

void SceneObject::SetActive(bool active) {
  if (m_isSetActive == active) return;
  m_isSetActive = active;
  UpdateActivity();
}

// Brings branches in line with their activity flags: first every OnCreate, then every OnEnable; or every OnDisable,
// then the ends of the routines. A hook may change activity again, so each component's state is checked anew before
// its hook.
void SceneObject::UpdateActivity(std::span<SceneObject* const> tops) {
  std::vector<Component*> components;
  const auto update = [&](auto& self, SceneObject& object) -> void {
    const bool isActive = object.m_isInScene && object.m_isSetActive && !object.m_isDestroyed &&
                          (!object.m_parent || object.m_parent->m_isActive);
    if (isActive == object.m_isActive) return;
    object.m_isActive = isActive;
    components.insert(components.end(), object.m_components.begin(), object.m_components.end());
    for (SceneObject* child : object.m_children) self(self, *child);
  };
  for (SceneObject* top : tops) {
    update(update, *top);
    top->BranchChanged();
  }

  for (Component* component : components) component->RunCreate();
  for (Component* component : components) component->UpdateLiveness();
  for (Component* component : components) {
    if (!component->m_object->m_isActive) component->StopRoutines();
  }
}

void SceneObject::UpdateActivity() {
  SceneObject* const top = this;
  UpdateActivity({&top, 1});
}

void SceneObject::Destroy() {
  if (m_isEnding || !m_isInScene) return;
  m_isEnding = true;
  Frame::Current().EndLater(*this);
}

bool SceneObject::IsEnding() const { return m_isEnding || (m_parent && m_parent->IsEnding()); }

void SceneObject::DestroyNow() {
  if (m_isDestroyed || !m_isInScene) return;
  const Ref self = this;
  m_isDestroyed = true;
  UpdateActivity();
  for (SceneObject* object : Branch::All(*this)) {
    object->m_isDestroyed = true;
    for (std::size_t i = 0; i < object->m_components.size(); ++i) object->m_components[i]->RunDestroy();
  }
  if (!self) return;  // a hook has already destroyed an object above this one
  std::erase(Siblings(), this);
  for (SceneObject* object : Branch::All(*this)) {
    for (Component* component : object->m_components) {
      component->Forget();
      Frame::Current().Bury(*component);
    }
    object->Forget();
    Frame::Current().Bury(*object);
  }
}

namespace {

// Refuses a pose that isn't finite: it would spread to all that stands below, and into the physics.
bool IsUsable(const SceneObject& object, const char* what, bool isFinite) {
  if (!isFinite) Log::Error(std::string(what) + " for " + object.name + " that isn't finite");
  return isFinite;
}

}  // namespace

void SceneObject::SetLocalPosition(Vec3 position) {
  if (!IsUsable(*this, "A position", IsFinite(position))) return;
  m_position = position;
  PoseChanged();
}

void SceneObject::SetLocalRotation(Quat rotation) {
  if (!IsUsable(*this, "A rotation", std::isfinite(glm::dot(rotation, rotation)))) return;
  m_rotation = rotation;
  PoseChanged();
}

void SceneObject::SetLocalScale(Vec3 scale) {
  if (!IsUsable(*this, "A scale", IsFinite(scale) && glm::length(scale * 1e-5f) < 1)) return;
  m_scale = scale;
  PoseChanged();
}

Quat SceneObject::Rotation() const { return m_parent ? m_parent->Rotation() * m_rotation : m_rotation; }

Vec3 SceneObject::Scale() const {
  const Mat4& toWorld = ToWorld();
  return {glm::length(Vec3(toWorld[0])), glm::length(Vec3(toWorld[1])), glm::length(Vec3(toWorld[2]))};
}

void SceneObject::SetPosition(Vec3 position) {
  SetLocalPosition(m_parent && IsFinite(position) ? m_parent->ToLocal(position) : position);
}

void SceneObject::SetRotation(Quat rotation) {
  SetLocalRotation(m_parent ? glm::inverse(m_parent->Rotation()) * rotation : rotation);
}

Vec3 SceneObject::ToLocal(Vec3 worldPoint) const {
  const Vec3 local = Vec3(glm::affineInverse(ToWorld()) * Vec4(worldPoint, 1));
  return IsFinite(local) ? local : Vec3{0};  // an object scaled to nothing has only its origin
}

// Marks the poses of this object and of all below it as stale. If this one is marked already, so are those below:
// objects that move several times before anybody reads their pose are marked only once.
void SceneObject::PoseChanged() {
  if (m_isPoseStale) return;
  m_isPoseStale = true;
  ++m_poseVersion;
  ++s_poseVersions;
  for (SceneObject* child : m_children) child->PoseChanged();
}

void SceneObject::RefreshPose() const {
  Mat4 local = glm::mat4_cast(m_rotation);
  for (int axis = 0; axis < 3; ++axis) local[axis] *= m_scale[axis];
  local[3] = Vec4(m_position, 1);
  m_toWorld = m_parent ? m_parent->ToWorld() * local : local;
  m_isPoseStale = false;
}

SceneObject& Branch::Make(std::string name, SceneObject* parent) {
  auto* object = new SceneObject(std::move(name));
  if (parent) {
    object->m_parent = parent;
    parent->m_children.push_back(object);
  }
  return *object;
}

void Branch::Attach(SceneObject& object, Component& component, const ComponentKind& kind) {
  object.Attach(component, kind);
}

std::vector<SceneObject*> Branch::All(SceneObject& top) {
  std::vector<SceneObject*> all;
  const auto add = [&](auto& self, SceneObject& object) -> void {
    all.push_back(&object);
    for (SceneObject* child : object.m_children) self(self, *child);
  };
  add(add, top);
  return all;
}

SceneObject* Branch::Find(SceneObject& top, std::string_view name) {
  if (top.name == name) return &top;
  for (SceneObject* child : top.m_children) {
    if (SceneObject* found = Find(*child, name)) return found;
  }
  return nullptr;
}

void Branch::Enter(SceneObject& top, Ref<SceneObject> parent) {
  if (!parent) return EnterScene({&top}, SceneList::Current().ActiveId());
  for (SceneObject* object : All(top)) object->m_isInScene = parent->m_isInScene;
  top.m_parent = parent.Get();
  parent->m_children.push_back(&top);
  top.PoseChanged();
  top.UpdateActivity();
}

void Branch::EnterScene(const std::vector<SceneObject*>& roots, int scene) {
  for (SceneObject* root : roots) {
    for (SceneObject* object : All(*root)) object->m_isInScene = true;
    root->m_scene = scene;
    SceneList::Current().RootsOf(scene).push_back(root);
  }
  SceneObject::UpdateActivity(roots);
}

void Branch::MoveToScene(SceneObject& root, int scene) {
  std::erase(root.Siblings(), &root);
  root.m_scene = scene;
  root.Siblings().push_back(&root);
}

void Branch::Discard(SceneObject& top) {
  for (SceneObject* child : std::exchange(top.m_children, {})) Discard(*child);
  for (Component* component : std::exchange(top.m_components, {})) delete component;
  delete &top;
}

}  // namespace engine
