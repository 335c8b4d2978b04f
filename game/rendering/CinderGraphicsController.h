#pragma once
#include <optional>
#include <vector>

#include "game/foundation/BaseGameObject.h"
#include "game/rendering/CinderPipelineAsset.h"

namespace game {

class CinderAdditivePostProcess;

struct ShadowProbesAsset : Asset {
  std::vector<float> shadowProbe;  // one for each light probe of the map: 0 shadow, 1 light
  static void Fields(auto&& field) { field(Names<&ShadowProbesAsset::shadowProbe>); }
};

// A map's own look: its post-processing, which any number of volumes change, and the area in which its lamps shine.
class CinderGraphicsController : public Component {
 public:
  Ref<ShadowProbesAsset> ShadowProbesData() const { return m_shadowProbesData; }

  void AddAdditivePostProcess(CinderAdditivePostProcess&);
  void RemoveAdditivePostProcess(CinderAdditivePostProcess&);
  void PassGraphicsData();  // gives the map's look to the pipeline; called in each frame
  void ClearGraphicsData();
  void Reset();  // sets the look back to the map's own values, without any volume

  void OnEnable() override;
  void OnFrame() override { PassGraphicsData(); }
  void OnDisable() override { ClearGraphicsData(); }

  static void Fields(auto&& field) {
    using T = CinderGraphicsController;
    field(Names<&T::m_postProcessEnabled, &T::m_lightingEnabled, &T::m_postProcessSettings, &T::m_qualitySettings,
                &T::m_lightVolumeCenter, &T::m_lightVolumeSize, &T::m_lightCellSize>);
    field(Names<&T::m_shadowProbesData>, Optional);
  }

 private:
  bool m_postProcessEnabled = false, m_lightingEnabled = false;
  Ref<CinderPostProcessSettings> m_postProcessSettings;
  Ref<CinderPipelineQualitySettings> m_qualitySettings;  // the preset that the map was made for
  Vec2 m_lightVolumeCenter{0}, m_lightVolumeSize{32};
  float m_lightCellSize = 2;
  Ref<ShadowProbesAsset> m_shadowProbesData;

  CinderPostProcessSettings m_result;
  std::vector<Ref<CinderAdditivePostProcess>> m_volumes;
};

// A volume that pulls its map's look towards the volume's own values.
class CinderAdditivePostProcess : public Component {
 public:
  void ApplyTo(PostProcessValues&) const;

  void OnStart() override;
  void OnDestroy() override;

  static void Fields(auto&& field) {
    using T = CinderAdditivePostProcess;
    field(Names<&T::m_graphicsController, &T::m_weight, &T::m_settings, &T::m_bloom, &T::m_fishEye, &T::m_vignetting,
                &T::m_cameraTintColor, &T::m_autoExposure>);
  }

 private:
  Ref<CinderGraphicsController> m_graphicsController;
  float m_weight = 0;  // 0..1
  Ref<CinderPostProcessSettings> m_settings;
  bool m_bloom = true, m_fishEye = true, m_vignetting = true, m_cameraTintColor = true, m_autoExposure = true;
};

}  // namespace game
