#include "game/rendering/studio/BorrowedObject.h"

#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

BorrowedObject::BorrowedObject(SceneObject& object, Ref<LightProbeAsset> light)
    : m_object(object), m_parent(object.Parent()), m_id(object.Id()), m_wasActive(object.IsSetActive()),
      m_isRoot(!m_parent), m_layer(object.layer), m_place(object.SiblingIndex()), m_position(object.LocalPosition()),
      m_scale(object.LocalScale()), m_rotation(object.LocalRotation()) {
  if (!light) return;
  m_renderer = object.FindInChildren<MeshRenderer>(Which::All);
  if (!m_renderer) return;
  m_probes = m_renderer->probes;
  m_renderer->probes = Renderer::Probes::Custom;
  m_renderer->customProbe = LightProbeGrabTool::LoadProbe(*light);
}

void BorrowedObject::Restore() const {
  if (!m_object) return CinderLog::Log("Source objects becomes null");
  if (!m_isRoot && !m_parent) return m_object->Destroy();
  GameObjectExtensions::SetLayer(*m_object, m_layer);
  m_object->SetActive(m_wasActive);
  m_object->SetParent(m_parent, Keep::LocalPose);
  m_object->SetSiblingIndex(m_place);
  m_object->SetLocalPosition(m_position);
  m_object->SetLocalRotation(m_rotation);
  m_object->SetLocalScale(m_scale);
  if (m_renderer) m_renderer->probes = m_probes;
}

}  // namespace game
