#include "engine/render/drawing/RenderWorld.h"

#include <algorithm>

#include "engine/assets/Record.h"
#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/core/Guard.h"
#include "engine/core/Project.h"
#include "engine/render/UiDrawing.h"
#include "engine/render/Window.h"
#include "engine/render/gpu/Gpu.h"

namespace engine {

namespace {

const Registered<DeviceRating> rating;
Global<RenderWorld> world;

struct Choices {
  std::string pipelinePath = Project::Current().pipeline;  // loaded when first asked for
  Ref<RenderPipelineAsset> pipeline;
  int level = 0;
  float lodBias = 1;
  Event<RenderContext&, Camera&> cameraBegins;

  void SetPipeline(Ref<RenderPipelineAsset> chosen) {
    pipeline = chosen;
    pipelinePath.clear();
  }
  const Ref<RenderPipelineAsset>& Pipeline() {
    if (!pipelinePath.empty()) SetPipeline(Resources::Load<RenderPipelineAsset>(pipelinePath));
    return pipeline;
  }
};
Global<Choices> choices;

}  // namespace

RenderWorld& RenderWorld::Current() { return *world; }

UiDrawings& UiDrawings::Current() {
  static Global<UiDrawings> drawings;
  return *drawings;
}

RenderWorld::RenderWorld() { Engine::Current().At(Phase::Draw) += {this, &RenderWorld::DrawFrame}; }
RenderWorld::~RenderWorld() = default;

Texture& RenderWorld::Screen() {
  const TextureSettings wanted = Texture::Possible(
      {.width = Device::Current().screenWidth, .height = Device::Current().screenHeight, .depthBits = 32});
  const bool fits = m_screen && m_screen->Settings() == wanted;
  if (!fits && m_screen) m_screen->Destroy();
  if (!fits) m_screen = Texture::Create(wanted);
  return *m_screen;
}

RenderPipeline& RenderWorld::Pipeline() {
  const Ref<RenderPipelineAsset>& asset = choices->Pipeline();
  if (!m_pipeline || m_pipelineFrom != asset) {
    m_pipeline = asset ? asset->CreatePipeline() : MakePlainPipeline();
    m_pipelineFrom = asset;
  }
  return *m_pipeline;
}

Material& RenderWorld::OwnMaterial(const std::string& shader) {
  Ref<Material>& material = m_ownMaterials[shader];
  if (!material) material = Material::Create(shader);
  return *material;
}

Material& RenderWorld::TransparentMaterial() {
  Material& material = OwnMaterial("unlit");
  material.queue = 3000;
  return material;
}

const Material& RenderWorld::DefaultMaterial() {
  const Ref<Material> material = choices->Pipeline() ? choices->Pipeline()->DefaultMaterial() : nullptr;
  return material ? *material : OwnMaterial("surface");
}

void RenderWorld::DrawFrame() {
  const float seconds = Clock::FrameTime();
  for (std::size_t i = 0; i < renderers.size(); ++i) renderers[i]->Advance(seconds);
  std::vector<Ref<Camera>> drawn(cameras.begin(), cameras.end());
  if (UiDrawings::Current().overlay.hidesScene)
    std::erase_if(drawn, [](const Ref<Camera>& camera) { return !camera->target; });
  Draw(std::move(drawn));
  TellVisibility();
  once.clear();
  if (!Gpu::Draws()) return;
  DrawOverlay();
  Window::Show(Screen());
}

void RenderWorld::Draw(std::vector<Ref<Camera>> drawn) {
  m_isDrawing = true;
  ++m_number;
  RenderContext context;
  Guarded("RenderPipeline.Render", [&] { Pipeline().Render(context, drawn); });
  while (!temporaries.empty()) EndTemporary(temporaries.begin()->first);
  m_isDrawing = false;
}

void RenderWorld::EndTemporary(int name) {
  const auto found = temporaries.find(name);
  if (found == temporaries.end()) return;
  if (found->second) Shaders::Globals().Forget(*found->second);
  Texture::Return(found->second);
  temporaries.erase(found);
}

void RenderWorld::DrawOverlay() {
  const UiDrawing& overlay = UiDrawings::Current().overlay;
  if (overlay.batches.empty()) return;
  Texture& screen = Screen();
  const Vec2 size(screen.Settings().width, screen.Settings().height);
  Gpu::Current()->SetTarget(screen.Memory().Frame(), int(size.x), int(size.y));
  const Mat4 pixels(Vec4(2 / size.x, 0, 0, 0), Vec4(0, 2 / size.y, 0, 0), Vec4(0, 0, 1, 0), Vec4(-1, -1, 0, 1));
  SetView(Mat4(1), pixels);
  DrawCanvas(overlay, Mat4(1), false);
}

void RenderWorld::TellVisibility() {
  std::vector<Ref<Renderer>> changed;
  for (Renderer* renderer : renderers) {
    if (renderer->m_isVisible != renderer->m_isSeen) changed.push_back(renderer);
    renderer->m_isVisible = std::exchange(renderer->m_isSeen, false);
  }
  for (const Ref<Renderer>& renderer : changed) {
    if (!renderer) continue;
    const bool isVisible = renderer->IsVisible();
    for (const Ref<VisibilityListener>& listener : renderer->Object().FindAll<VisibilityListener>()) {
      if (!listener) continue;
      Guarded(*renderer, isVisible ? "BecameVisible" : "BecameInvisible",
              [&] { isVisible ? listener->BecameVisible() : listener->BecameInvisible(); });
    }
  }
}

CameraScope::CameraScope(RenderContext& context, Camera& camera) : m_camera(camera) {
  for (const Ref<CameraListener>& listener : camera.Object().FindAll<CameraListener>()) {
    Guarded(camera, "BeforeCamera", [&] { listener->BeforeCamera(camera); });
  }
  Guarded("Rendering.CameraBegins", [&] { choices->cameraBegins.Raise(context, camera); });
  context.m_camera = &camera;
}

CameraScope::~CameraScope() {
  if (!m_camera) return;
  for (const Ref<CameraListener>& listener : m_camera->Object().FindAll<CameraListener>()) {
    Guarded(*m_camera, "AfterCamera", [&] { listener->AfterCamera(*m_camera); });
  }
}

Ref<RenderPipelineAsset> Rendering::Pipeline() { return choices->Pipeline(); }
void Rendering::SetPipeline(Ref<RenderPipelineAsset> pipeline) { choices->SetPipeline(pipeline); }
Event<RenderContext&, Camera&>& Rendering::CameraBegins() { return choices->cameraBegins; }

void Rendering::Draw(Ref<Mesh> mesh, const Mat4& toWorld, Ref<Material> material, int layer) {
  world->once.push_back({mesh, toWorld, material, layer});
}

const std::vector<std::string>& Rendering::QualityLevels() { return Project::Current().quality; }
int Rendering::QualityLevel() { return choices->level; }
void Rendering::SetQualityLevel(int level) {
  choices->level = std::clamp(level, 0, std::max(int(QualityLevels().size()) - 1, 0));
}
float& Rendering::LodBias() { return choices->lodBias; }

bool DeviceRating::HasGraphicsCard() { return Gpu::Current() && !Gpu::Current()->isSoftware; }
void DeviceRating::Detect() { m_rating = HasGraphicsCard() ? 1 : 0.3f; }

void DeviceRating::OnFrame() {
  if (!overlay || Clock::Frame() % 30) return;
  const int tenths = int(Clock::SmoothFrameTime() * 10'000);
  Window::SetTitle(Project::Current().name + "  " + std::to_string(tenths / 10) + "." + std::to_string(tenths % 10) +
                   " ms");
}

}  // namespace engine
