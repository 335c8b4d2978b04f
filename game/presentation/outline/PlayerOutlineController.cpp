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

// The local player's arms keep the dark edge that their shader draws, and get stripes only if `strokesOnArms`.
void Show(RendererManager& renderer, const OutlineLook& look, bool strokesOnArms) {
  ShowOutline(renderer, look);
  if (renderer.RendererGroup() != RendererGroup::FirstPersone) return;
  SetEdge(renderer, {});
  SetKeyword(renderer, Strokes, look.strokeEnabled && strokesOnArms);
}

struct DefaultOutlineState : OutlineStateController {
  using OutlineStateController::OutlineStateController;
  void OnUpdate(RendererManager& renderer, bool isEnemy) const override {
    Show(renderer, Data.Default(isEnemy), /*strokesOnArms=*/false);
  }
};

// A protected local player sees the stripes of protection on the arms, too.
struct NoDamageOutlineState : OutlineStateController {
  using OutlineStateController::OutlineStateController;
  void OnUpdate(RendererManager& renderer, bool isEnemy) const override {
    Show(renderer, Data.NoDamage(isEnemy), /*strokesOnArms=*/true);
  }
};

struct NoOutlineStata : OutlineStateController {
  using OutlineStateController::OutlineStateController;
  void OnUpdate(RendererManager& renderer, bool) const override {
    renderer.SetShaderPassEnabled(Outline, false);
    renderer.DisableKeyword(Strokes);
  }
};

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

std::unique_ptr<OutlineStateController> PlayerOutlineController::CreateState(OutlineStates state) const {
  if (!m_StateData) return nullptr;
  switch (state) {
    case OutlineStates::NoDamage: return std::make_unique<NoDamageOutlineState>(*m_StateData);
    case OutlineStates::Default: return std::make_unique<DefaultOutlineState>(*m_StateData);
    case OutlineStates::None: break;
  }
  return std::make_unique<NoOutlineStata>(*m_StateData);
}

void PlayerOutlineController::SetState(OutlineStates state) {
  m_currentState = CreateState(state);
  TryUpdateCurrentState();
}

void PlayerOutlineController::SetIsEnemy(bool isEnemy) {
  m_isEnemy = isEnemy;
  TryUpdateCurrentState();
}

void PlayerOutlineController::TryUpdateCurrentState() {
  if (!m_currentState) return;
  for (const Ref<RendererManager>& renderer : m_Renderers->Renderers())
    if (renderer->RendererGroup() != RendererGroup::None) m_currentState->OnUpdate(*renderer, m_isEnemy);
}

static const Registered<PlayerOutlineController> registered;

}  // namespace game
