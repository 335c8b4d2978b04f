#pragma once
#include "engine/core/Scene.h"
#include "engine/render/Renderer.h"
#include "game/rendering/studio/LightProbeAsset.h"

namespace game {

// An object that is taken away for a picture, and how to put it back.
class BorrowedObject {
 public:
  BorrowedObject(SceneObject&, Ref<LightProbeAsset> light);  // `light` falls on the object until it is back
  const Ref<SceneObject>& Object() const { return m_object; }
  std::uint32_t Id() const { return m_id; }
  void Restore() const;  // puts it back; ends it if its parent has ended

 private:
  Ref<SceneObject> m_object, m_parent;
  std::uint32_t m_id;
  bool m_wasActive, m_isRoot;
  int m_layer, m_place;
  Vec3 m_position, m_scale;
  Quat m_rotation;
  Ref<MeshRenderer> m_renderer;  // null: its light wasn't changed
  Renderer::Probes m_probes{};
};

}  // namespace game
