#include "game/rendering/CinderGraphicsController.h"

#include <algorithm>

#include "game/rendering/GraphicsManager.h"

namespace game {

void CinderGraphicsController::OnEnable() {
  PassGraphicsData();
  if (const Ref<GraphicsManager> graphics = GraphicsManager::Instance()) graphics->enableGraphicManager(true);
}

void CinderGraphicsController::AddAdditivePostProcess(CinderAdditivePostProcess& volume) {
  if (std::ranges::find(m_volumes, Ref(volume)) == m_volumes.end()) m_volumes.push_back(volume);
}

void CinderGraphicsController::RemoveAdditivePostProcess(CinderAdditivePostProcess& volume) {
  std::erase(m_volumes, Ref(volume));
}

void CinderGraphicsController::Reset() {
  if (m_postProcessSettings) static_cast<PostProcessValues&>(m_result) = *m_postProcessSettings;
}

void CinderGraphicsController::PassGraphicsData() {
  const Ref<CinderPipelineAsset> pipeline = CinderPipelineAsset::Current();
  if (!pipeline) return;
  if (m_postProcessEnabled) {
    Reset();
    for (const Ref<CinderAdditivePostProcess>& volume : m_volumes) {
      if (volume) volume->ApplyTo(m_result);
    }
    pipeline->postProcessSettings = m_result;
  }
  if (m_lightingEnabled) pipeline->lightingVolume = {m_lightVolumeCenter, m_lightVolumeSize, m_lightCellSize};
}

void CinderGraphicsController::ClearGraphicsData() {
  const Ref<CinderPipelineAsset> pipeline = CinderPipelineAsset::Current();
  if (!pipeline) return;
  if (m_postProcessEnabled) pipeline->postProcessSettings = nullptr;
  if (m_lightingEnabled) pipeline->lightingVolume.reset();
}

void CinderAdditivePostProcess::OnStart() {
  if (m_graphicsController) m_graphicsController->AddAdditivePostProcess(*this);
}

void CinderAdditivePostProcess::OnDestroy() {
  if (m_graphicsController) m_graphicsController->RemoveAdditivePostProcess(*this);
}

void CinderAdditivePostProcess::ApplyTo(PostProcessValues& values) const {
  if (!m_settings) return;
  const PostProcessValues& target = *m_settings;
  const auto blend = [&](bool isOn, auto... members) {
    if (isOn) ((values.*members = Lerp(values.*members, target.*members, m_weight)), ...);
  };
  const auto blendColor = [&](bool isOn, Color PostProcessValues::*color) {
    for (float Color::*channel : {&Color::r, &Color::g, &Color::b, &Color::a}) {
      if (isOn) values.*color.*channel = Lerp(values.*color.*channel, target.*color.*channel, m_weight);
    }
  };
  using V = PostProcessValues;
  blend(m_bloom, &V::bloomIntensity);
  blend(m_fishEye, &V::fishEye);
  blend(m_vignetting, &V::vignetting);
  blendColor(m_vignetting, &V::vignettingColor);
  blendColor(m_cameraTintColor, &V::cameraTintColor);
  blend(m_autoExposure, &V::grayLevel, &V::exposureMax, &V::exposureMin, &V::adaptationSpeedRaise,
        &V::adaptationSpeedFall);
}

static const Registered<ShadowProbesAsset> shadowProbes;
static const Registered<CinderGraphicsController> controller;
static const Registered<CinderAdditivePostProcess> volume;

}  // namespace game
