#include "game/presentation/renderers/RenderersCollection.h"

#include <algorithm>

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/player/IGamePlayerController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/rendering/CinderGraphicsController.h"

namespace game {

void RenderersCollection::RegisterRenderer(RendererManager& renderer) {
  if (std::ranges::find(m_renderers, Ref(renderer)) != m_renderers.end()) return;
  m_renderers.push_back(renderer);
  if (m_cover) renderer.Renderer().Cover(m_cover);
  if (!m_isShown) renderer.Renderer().Enable(false);
  NewRendererRegistred.Raise();
}

void RenderersCollection::RemoveRenderer(RendererManager& renderer) {
  if (m_cover && renderer.Renderer().ItsCover() == m_cover) renderer.Renderer().Cover(nullptr);
  if (!m_isShown) renderer.Renderer().Enable(true);
  std::erase(m_renderers, Ref(renderer));
}

void RenderersCollection::SetColor(const ShaderName& name, Color color) {
  for (const Ref<RendererManager>& renderer : m_renderers) renderer->SetColor(name, color);
}

void RenderersCollection::SetFloat(const ShaderName& name, float value) {
  for (const Ref<RendererManager>& renderer : m_renderers) renderer->SetFloat(name, value);
}

void RenderersCollection::SetVector(const ShaderName& name, Vec4 vector) {
  for (const Ref<RendererManager>& renderer : m_renderers) renderer->SetVector(name, vector);
}

void RenderersCollection::Show(bool on) {
  m_isShown = on;
  for (const Ref<RendererManager>& renderer : m_renderers) renderer->Renderer().Enable(on);
}

Ref<Material> RenderersCollection::ChangeMaterials(Ref<Material> material) {
  SetDefaultMaterials();
  m_cover = CopyAsset(*material);
  for (const Ref<RendererManager>& renderer : m_renderers) renderer->Renderer().Cover(m_cover);
  return m_cover;
}

void RenderersCollection::SetDefaultMaterials() {
  if (!m_cover) return;
  for (const Ref<RendererManager>& renderer : m_renderers) renderer->Renderer().Cover(nullptr);
  m_cover->Destroy();
}

void RenderersCollection::OnEnable() {
  const Ref<CinderGraphicsController> graphics = Scenes::Find<CinderGraphicsController>();
  if (graphics && graphics->ShadowProbesData())
    m_shadowProbesCalculator.emplace(graphics->ShadowProbesData(), Object());
}

void RenderersCollection::OnDestroy() {
  if (m_cover) m_cover->Destroy();
}

void RenderersCollection::OnPlayerInitialized() {
  const auto* player = dynamic_cast<IGamePlayerController*>(Controller().Get());
  if (player && player->IsCurrentPlayer() && player->IsPlayer()) {
    if (const Ref<CameraInfoModel> camera = player->CameraInfo()) m_cameraHolder = camera->cameraHolder;
    if (!m_cameraHolder) CinderLog::LogError("Camera holder is not initialized yet");
  }
  UpdateManager::Instance().UpdateEvt += {this, &RenderersCollection::UpdateNonBeh};
}

void RenderersCollection::OnPlayerUnInitialized() {
  m_renderers.clear();
  UpdateManager::Instance().UpdateEvt -= {this, &RenderersCollection::UpdateNonBeh};
}

void RenderersCollection::UpdateNonBeh() {
  static const ShaderName pivot = "_WorldPivotPosition", strokesUp = "_StrokesUpVector";
  if (m_shadowProbesCalculator) m_shadowProbesCalculator->Update(m_renderers);
  SetVector(pivot, Vec4(Object().Position(), 1));
  if (m_cameraHolder) SetVector(strokesUp, Vec4(m_cameraHolder->Up(), 0));
}

static const Registered<RenderersCollection> registered;

}  // namespace game
