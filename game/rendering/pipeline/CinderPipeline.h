#pragma once
#include "engine/render/Pipeline.h"
#include "game/rendering/pipeline/CinderPipelineLighting.h"
#include "game/rendering/pipeline/CinderPipelineQuality.h"

namespace game {

// Draws every camera of the game: its lights, a shadow map, the scene into a frame buffer, and from there through the
// post-processing into the camera's target.
class CinderPipeline : public RenderPipeline {
 public:
  explicit CinderPipeline(CinderPipelineAsset&);
  ~CinderPipeline() override;
  void Render(RenderContext&, std::vector<Ref<Camera>>& cameras) override;

  static CinderPipeline* Current();  // null: another pipeline draws, or none has drawn yet
  const CinderPipelineLighting& cinderLighting() const { return m_lighting; }
  const CinderPipelineQuality& cinderQuality() const { return m_quality; }

 private:
  struct Frame;  // of one camera
  void SetFrameConstants();
  void SetCameraConstants(const Frame&) const;
  void DrawCamera(RenderContext&, Camera&);
  void SetupLights(RenderContext&, const Culled&);
  Frame MakeFrame(Camera&);
  bool IsFinishedAsDrawn(const Frame&) const;
  void DrawScene(RenderContext&, const Frame&, const Culled&);
  void DrawOpaque(RenderContext&, const Camera&, const Culled&);
  void PostProcess(RenderContext&, const Frame&);
  void DownscaleFrameBuffer(RenderContext&, const Frame&, Resolution lowRes);
  void Composite(RenderContext&, const Frame&);

  CinderPipelineAsset& m_asset;
  CinderPipelineLighting m_lighting;
  CinderPipelineQuality m_quality;
  double m_clockStart;  // when the clock of moving shaders began
};

}  // namespace game
