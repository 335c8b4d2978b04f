#include "game/presentation/skin/SkinnedMeshUtils.h"

#include <algorithm>

#include "engine/physics/Body.h"
#include "engine/render/Renderer.h"
#include "game/presentation/skin/Skeleton.h"

namespace game {
namespace {

// Makes a bone that doesn't swing, in place of a helmet's swinging one: an empty object below the head bone.
SceneObject& HangStill(const SceneObject& bone, SceneObject& headBone) {
  const Ref<SceneObject> neck = headBone.Parent();
  const Vec3 place = bone.LocalPosition();
  SceneObject& still = SceneObject::Create(bone.name, headBone);
  still.SetLocalPosition(headBone.ToLocal(neck ? neck->ToWorld(place) : place));
  still.SetLocalRotation(bone.LocalRotation());
  still.SetLocalScale(bone.LocalScale());
  return still;
}

// Lets a swinging bone feel how the head moves: between two steps of physics the neck carries it along.
class Inert final : public Component {
 public:
  void OnEnable() override { StartRoutine(Remember()); }
  void OnStep() override {
    constexpr float Most = 0.03f;  // metres that it stays behind: more would fling it about
    Object().SetPosition(MoveTowards(Object().Position(), m_place, Most));
  }

 private:
  Routine Remember() {
    for (;;) {
      m_place = Object().Position();
      co_await nextStep();
    }
  }

  Vec3 m_place{0};
};

SceneObject& LetSwing(SceneObject& bone, SceneObject& headBone) {
  if (const Ref<Body> body = bone.Find<Body>()) body->kinematic = false;
  bone.SetParent(headBone.Parent(), Keep::LocalPose);
  bone.Add<Inert>();
  return bone;
}

SkinnedMeshUtils::Bones InsertBones(const SceneObject& model, Ref<SceneObject> headBone, bool removeComponents) {
  const Ref<HelmetModelBehaviour> original = model.Find<HelmetModelBehaviour>();
  if (!original || !headBone || original->GetHelmetModel().additionalBones.empty()) return {};

  SceneObject& copy = SceneObject::Copy(model, {.prepare = [](SceneObject& made) { made.SetActive(false); }});
  const HelmetModel helmet = copy.Find<HelmetModelBehaviour>()->GetHelmetModel();
  const bool hangStill = removeComponents && !helmet.forceKeepBones;
  SkinnedMeshUtils::Bones inserted;
  // The helmet's head bone comes first: swinging bones are tied to it as soon as they are active.
  if (!hangStill && helmet.headBone) {
    helmet.headBone->SetLocalRotation({1, 0, 0, 0});
    helmet.headBone->SetLocalScale(Vec3(1));
    helmet.headBone->SetParent(headBone, Keep::LocalPose);
  }
  for (const Ref<SceneObject>& bone : helmet.additionalBones) {
    if (bone) inserted.push_back(hangStill ? HangStill(*bone, *headBone) : LetSwing(*bone, *headBone));
  }
  if (!hangStill && helmet.headBone) inserted.push_back(helmet.headBone);
  copy.DestroyNow();
  return inserted;
}

std::string_view BoneName(const SkinnedMeshRenderer& renderer, std::size_t index) {
  if (index < renderer.bones.size() && renderer.bones[index]) return renderer.bones[index]->name;
  return renderer.mesh->bones[index].name;
}

}  // namespace

SkinnedMeshUtils::Bones SkinnedMeshUtils::SetSkinnedMesh(const SceneObject& model, Ref<SceneObject> root,
                                                         Ref<SceneObject> headBone, bool removeComponents,
                                                         const PostProcess& postProcess) {
  if (!root) return {};
  const Bones inserted = InsertBones(model, headBone, removeComponents);
  for (const SceneObject* child : model.Children()) {
    if (!child->Find<SkinnedMeshRenderer>()) continue;
    const auto bind = [&](SceneObject& copy) { BindBones(*copy.Find<SkinnedMeshRenderer>(), *root); };
    SceneObject& copy = SceneObject::Copy(*child, {.parent = root, .prepare = bind});
    if (postProcess) postProcess(*copy.Find<SkinnedMeshRenderer>());
  }
  return inserted;
}

void SkinnedMeshUtils::BindBones(SkinnedMeshRenderer& renderer, SceneObject& root) {
  if (!renderer.mesh) return;
  const Bones all = BranchOf(root, Which::Active);
  Bones bound(renderer.mesh->bones.size());
  for (std::size_t i = 0; i < bound.size(); ++i) {
    const auto found = std::ranges::find(all, BoneName(renderer, i), [](const auto& o) { return o->name; });
    if (found != all.end()) bound[i] = *found;
  }
  renderer.bones = std::move(bound);
}

void SkinnedMeshUtils::RemoveCurrentSkinObjects(Ref<SceneObject> root) {
  if (!root) return;
  for (const Ref<SkinnedMeshRenderer>& renderer : root->FindAllInChildren<SkinnedMeshRenderer>()) {
    renderer->Object().SetActive(false);
    renderer->Object().Destroy();
  }
}

}  // namespace game
