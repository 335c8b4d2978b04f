#include "game/presentation/outline/PlayerOutlineController.h"

#include "engine/render/Material.h"
#include "game/battle/IBattleModeController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/presentation/outline/OutlineStateData.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/presentation/renderers/RenderersCollection.h"

namespace game {
namespace {

constexpr std::string_view Outline = "Outline", Strokes = "_STROKES_ON";

bool IsInArtMode() {
  const auto mode = FindController<IBattleModeController>();
  return mode && mode->CurrentMode() == GameModeType::Art;
}

void SetKeyword(RendererManager& renderer, std::string_view keyword, bool on) {
  on ? renderer.EnableKeyword(keyword) : renderer.DisableKeyword(keyword);
}

void SetEdge(RendererManager& renderer, const OutlineLook& look) {
  static const ShaderName thicknessNear = "_EdgeThicknessNear", thicknessFar = "_EdgeThicknessFar",
                          depthOffset = "_EdgeDepthOffset", colorNear = "_EdgeColorNear", colorFar = "_EdgeColorFar";
  renderer.SetFloat(thicknessNear, look.edgeThicknessNear);
  renderer.SetFloat(thicknessFar, look.edgeThicknessFar);
  renderer.SetFloat(depthOffset, look.edgeDepthOffset);
  renderer.SetColor(colorNear, look.outlineNear);
  renderer.SetColor(colorFar, look.outlineFar);
}

void SetStrokes(RendererManager& renderer, const OutlineLook& look) {
  static const ShaderName color = "_StrokesColor", near = "_StrokesNearPlane", far = "_StrokesFarPlane",
                          params = "_StrokesParams";
  renderer.SetColor(color, look.strokeColor);
  renderer.SetFloat(near, look.strokesNear);
  renderer.SetFloat(far, look.strokesFar);
  renderer.SetVector(params, look.strokesParams);
}

}  // namespace

void ShowOutline(RendererManager& renderer, const OutlineLook& look) {
  renderer.SetShaderPassEnabled(Outline, true);
  SetEdge(renderer, look);
  SetStrokes(renderer, look);
  SetKeyword(renderer, Strokes, look.strokeEnabled);
}

void PlayerOutlineController::OnCreate() {
  PlayerComponent::OnCreate();
  m_Renderers = Object().Find<RenderersCollection>();
  if (!m_Renderers) CinderLog::LogError("m_renderers is null");
}

void PlayerOutlineController::OnPlayerInitialized() {
  auto* player = dynamic_cast<IGamePlayerController*>(Controller().Get());
  if (!player || !m_Renderers) return;
  player->eChangeOutline += {this, &PlayerOutlineController::SetState};
  player->eChangeTagPlayer += {this, &PlayerOutlineController::SetIsEnemy};
  m_Renderers->NewRendererRegistred += {this, &PlayerOutlineController::TryUpdateCurrentState};
  OutlineStateData::SRDebuggerProxy().Changed += {this, &PlayerOutlineController::TryUpdateCurrentState};
  SetState(player->IsBotControl() && IsInArtMode() ? OutlineStates::None : OutlineStates::Default);
}

void PlayerOutlineController::OnPlayerUnInitialized() {
  auto* player = dynamic_cast<IGamePlayerController*>(Controller().Get());
  if (!player || !m_Renderers) return;
  player->eChangeOutline -= {this, &PlayerOutlineController::SetState};
  player->eChangeTagPlayer -= {this, &PlayerOutlineController::SetIsEnemy};
  m_Renderers->NewRendererRegistred -= {this, &PlayerOutlineController::TryUpdateCurrentState};
  OutlineStateData::SRDebuggerProxy().Changed -= {this, &PlayerOutlineController::TryUpdateCurrentState};
}

void PlayerOutlineController::OnFrame() {
  if (m_StateData && m_StateData->m_UpdateEveryFrame && PlayerInitialized()) TryUpdateCurrentState();
}

void PlayerOutlineController::SetState(OutlineStates state) {
  m_state = state;
  TryUpdateCurrentState();
}

void PlayerOutlineController::SetIsEnemy(bool isEnemy) {
  m_isEnemy = isEnemy;
  TryUpdateCurrentState();
}

void PlayerOutlineController::TryUpdateCurrentState() {
  if (!m_StateData) return;
  const bool isProtected = m_state == OutlineStates::NoDamage;
  const OutlineLook look = isProtected ? m_StateData->NoDamage(m_isEnemy) : m_StateData->Default(m_isEnemy);
  for (const Ref<RendererManager>& renderer : m_Renderers->Renderers()) {
    if (renderer->RendererGroup() == RendererGroup::None) continue;
    if (m_state == OutlineStates::None) {
      Hide(*renderer);
    } else {
      Show(*renderer, look, isProtected);
    }
  }
}

// One's own arms have a dark edge, which the shader gives them whatever the colours. That one is protected is to be seen
// on them too.
void PlayerOutlineController::Show(RendererManager& renderer, const OutlineLook& look, bool strokesOnArms) const {
  ShowOutline(renderer, look);
  if (renderer.RendererGroup() != RendererGroup::FirstPersone) return;
  SetEdge(renderer, {});
  SetKeyword(renderer, Strokes, look.strokeEnabled && strokesOnArms);
}

void PlayerOutlineController::Hide(RendererManager& renderer) const {
  renderer.SetShaderPassEnabled(Outline, false);
  renderer.DisableKeyword(Strokes);
}

static const Registered<PlayerOutlineController> registered;

}  // namespace game
