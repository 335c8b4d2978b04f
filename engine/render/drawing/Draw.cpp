#include <algorithm>

#include "engine/render/UiDrawing.h"
#include "engine/render/drawing/DrawList.h"
#include "engine/render/drawing/RenderWorld.h"
#include "engine/render/gpu/Program.h"

namespace engine {

namespace {

constexpr int LastOpaqueQueue = 2500;

const ShaderValues noBlock;

GLenum Factor(float number) {
  switch (int(number)) {
    case 0: return GL_ZERO;
    case 5: return GL_SRC_ALPHA;
    case 10: return GL_ONE_MINUS_SRC_ALPHA;
    default: return GL_ONE;
  }
}

float Number(const PassNumber& number, const ValueSources& values, const Shader& shader) {
  if (!number.property) return number.value;
  const ShaderValue* value = values.Find(*number.property);
  if (!value || !std::holds_alternative<float>(*value)) {
    const ShaderProperty* property = shader.FindProperty(*number.property);
    value = property ? &property->initial : nullptr;
  }
  const auto* held = value ? std::get_if<float>(value) : nullptr;
  return held ? *held : 0;
}

DrawState StateOf(const ShaderPass& pass, const ValueSources& values, const Shader& shader) {
  static constexpr GLenum tests[] = {GL_LEQUAL, GL_ALWAYS, GL_GREATER}, culls[] = {GL_BACK, GL_FRONT, 0};
  return {.source = Factor(Number(pass.source, values, shader)),
          .target = Factor(Number(pass.target, values, shader)),
          .depthTest = tests[int(pass.test)],
          .cull = culls[int(pass.cull)],
          .depthWrite = Number(pass.depthWrite, values, shader) > 0.5f,
          .colorWrite = pass.colorWrite};
}

}  // namespace

void RenderWorld::SetView(const Mat4& view, const Mat4& projection) {
  viewProjection = projection * view;
  m_isMirrored = glm::determinant(viewProjection) < 0;
  static const ShaderName viewName("_View"), projectionName("_Projection"), bothName("_ViewProjection");
  Shaders::Globals().Set(viewName, view);
  Shaders::Globals().Set(projectionName, projection);
  Shaders::Globals().Set(bothName, viewProjection);
}

void RenderWorld::DrawPass(const DrawItem& item, int index) {
  const ShaderValues& block = item.block ? *item.block : noBlock;
  const Material::Variant variant = item.material->VariantFor(block);
  const ShaderPass& pass = variant.shader->Passes()[index];
  if (pass.keyword >= 0 && !(variant.keywords >> pass.keyword & 1)) return;
  const Program* program = variant.shader->Compile(index, variant.keywords);
  if (!program) program = Shader::Broken().Compile(0, 0);

  const ValueSources values{&block, &item.material->Values(), &Shaders::Globals()};
  DrawState state = StateOf(pass, values, *variant.shader);
  state.clockwise = m_isMirrored == (glm::determinant(glm::mat3(item.toWorld)) < 0);
  if (item.needsDepth) state.depthTest = GL_LEQUAL;
  program->Use(values);
  Gpu::Current()->Set(state);
  program->SetObject(item.toWorld, item.ambient);
  if (item.corners) {
    item.corners->Draw(item.first, item.count);
  } else {
    (item.mesh ? item.mesh->Memory() : Gpu::Current()->Screen()).Draw();
  }
}

void RenderWorld::DrawCanvas(const UiDrawing& drawing, const Mat4& toWorld, bool isInWorld) {
  if (drawing.batches.empty()) return;
  if (!m_canvas) m_canvas = std::make_unique<MeshMemory>(VertexLayout::Ui);
  m_canvas->Fill(drawing.vertices.data(), drawing.vertices.size() * sizeof(UiVertex));
  static const ShaderName texture("_MainTex"), inWorld("_InWorld"), plain("_Plain");
  ShaderValues block;
  if (isInWorld) block.Set(inWorld, 1);
  for (const UiBatch& batch : drawing.batches) {
    block.Set(texture, batch.texture);
    block.Set(plain, batch.isPlain && !isInWorld ? 1 : 0);
    const Material* material = batch.material ? batch.material.Get() : &OwnMaterial("ui");
    const int pass = std::max(material->ItsShader().PassIndex(DrawList::CanvasPass), 0);
    DrawPass({.material = material,
              .block = &block,
              .corners = m_canvas.get(),
              .first = int(batch.first),
              .count = int(batch.count),
              .needsDepth = isInWorld,
              .toWorld = toWorld},
             pass);
  }
}

void RenderContext::SetCamera(const Camera& camera) {
  m_camera = &camera;
  const Mat4 view = camera.View();
  RenderWorld::Current().SetView(view, camera.Projection());
  static const ShaderName position("_CameraPosition");
  Shaders::Globals().Set(position, Vec4(Vec3(glm::inverse(view)[3]), 1));
}

void RenderWorld::DrawItems(const std::vector<DrawItem>& items, std::span<const std::string_view> passes) {
  for (const DrawItem& item : items) {
    if (item.canvas) {
      DrawCanvas(*item.canvas, item.toWorld, true);
      continue;
    }
    for (std::string_view pass : passes) {
      const int index = item.material->ItsShader().PassIndex(pass);
      if (index >= 0 && item.material->HasPass(pass)) DrawPass(item, index);
    }
  }
}

void RenderContext::DrawRenderers(const Culled& culled, const DrawSettings& settings) {
  if (!Gpu::Draws() || !m_camera) return;
  RenderWorld& world = RenderWorld::Current();
  world.DrawItems(DrawList(*m_camera, settings).Of(culled.renderers), settings.passes);
}

void RenderContext::DrawShadows(const Culled& culled, int index) {
  const Ref<Light>& light = culled.lights.at(index).light;
  if (!Gpu::Draws() || !m_camera || !light) return;
  RenderWorld& world = RenderWorld::Current();
  const ViewSides sides(world.viewProjection);
  std::vector<Renderer*> casters = world.Casters(culled.settings, *light);
  std::erase_if(casters, [&](const Renderer* caster) { return !sides.Sees(caster->WorldBounds()); });
  const DrawSettings settings{.passes = {"ShadowCaster"}, .lastQueue = LastOpaqueQueue};
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(1, 2);
  world.DrawItems(DrawList(*m_camera, settings).Of(casters), settings.passes);
  glDisable(GL_POLYGON_OFFSET_FILL);
}

}  // namespace engine
