#include <algorithm>

#include "engine/core/Log.h"
#include "engine/render/drawing/DrawList.h"
#include "engine/render/drawing/RenderWorld.h"
#include "engine/render/gpu/Gpu.h"
#include "engine/render/gpu/Shader.h"

namespace engine {

namespace {

Texture* Resolve(const AnyTexture& any) {
  if (const auto* texture = std::get_if<Ref<Texture>>(&any.what)) return texture->Get();
  const auto* name = std::get_if<ShaderName>(&any.what);
  if (!name) return nullptr;
  const auto& temporaries = RenderWorld::Current().temporaries;
  const auto found = temporaries.find(name->id);
  return found == temporaries.end() ? nullptr : found->second.Get();
}

Texture& ResolveTarget(const AnyTexture& any) {
  Texture* texture = Resolve(any);
  return texture ? *texture : RenderWorld::Current().Screen();
}

void SetTarget(Texture& texture) {
  const TextureSettings& settings = texture.Settings();
  Gpu::Current()->SetTarget(texture.Memory().Frame(), settings.width, settings.height);
}

void CopyPicture(Texture& from, Texture& to) {
  const TextureSettings &a = from.Settings(), &b = to.Settings();
  const GLuint source = from.Memory().ReadFrame();
  SetTarget(to);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
  const GLenum filter = a.width == b.width && a.height == b.height ? GL_NEAREST : GL_LINEAR;
  glBlitFramebuffer(0, 0, a.width, a.height, 0, 0, b.width, b.height, GL_COLOR_BUFFER_BIT, filter);
}

}  // namespace

void CommandBuffer::Borrow(ShaderName name, const TextureSettings& settings) {
  m_commands.push_back([=] {
    RenderWorld& world = RenderWorld::Current();
    world.EndTemporary(name.id);
    world.temporaries[name.id] = Texture::Borrow(settings);
  });
}

void CommandBuffer::Return(ShaderName name) {
  m_commands.push_back([=] { RenderWorld::Current().EndTemporary(name.id); });
}

void CommandBuffer::SetTarget(AnyTexture target, std::optional<AnyTexture> second) {
  m_commands.push_back([=] {
    if (!Gpu::Current()) return;
    Texture& first = ResolveTarget(target);
    if (!second) return engine::SetTarget(first);
    const TextureSettings& settings = first.Settings();
    Gpu::Current()->SetTargets(first.Memory().texture, ResolveTarget(*second).Memory().texture, settings.width,
                               settings.height);
  });
}

void CommandBuffer::ClearTarget(bool depth, bool color, Color value) {
  m_commands.push_back([=] {
    if (Gpu* gpu = Gpu::Current()) gpu->Clear(depth, color, value);
  });
}

void CommandBuffer::SetView(const Mat4& view, const Mat4& projection) {
  m_commands.push_back([=] { RenderWorld::Current().SetView(view, projection); });
}

void CommandBuffer::Draw(Ref<Mesh> mesh, const Mat4& toWorld, Ref<Material> material, int pass) {
  m_commands.push_back([=] {
    if (!Gpu::Draws() || !mesh || !material) return;
    const int count = int(material->ItsShader().Passes().size());
    for (int i = std::max(pass, 0); i < (pass < 0 ? count : std::min(pass + 1, count)); ++i) {
      RenderWorld::Current().DrawPass({.material = material.Get(), .mesh = mesh.Get(), .toWorld = toWorld}, i);
    }
  });
}

void CommandBuffer::Copy(AnyTexture from, AnyTexture to, Ref<Material> material, int pass) {
  m_commands.push_back([=] {
    if (!Gpu::Draws()) return;
    Texture* source = Resolve(from);
    Texture& target = ResolveTarget(to);
    if (!material) {
      if (source) CopyPicture(*source, target);
      return;
    }
    engine::SetTarget(target);
    static const ShaderName picture("_MainTex");
    ShaderValues block;
    if (source) block.Set(picture, Ref<Texture>(source));
    if (pass < int(material->ItsShader().Passes().size())) {
      RenderWorld::Current().DrawPass({.material = material.Get(), .block = &block}, pass);
    }
  });
}

void CommandBuffer::SetGlobal(ShaderName name, ShaderValue value) {
  m_commands.push_back([=] { Shaders::Globals().Set(name, value); });
}

void CommandBuffer::SetGlobal(ShaderName name, ShaderName temporary) {
  m_commands.push_back([=] { Shaders::Globals().Set(name, Ref<Texture>(Resolve(temporary))); });
}

void CommandBuffer::SetKeyword(std::string_view keyword, bool on) {
  m_commands.push_back([keyword = std::string(keyword), on] { Shaders::SetKeyword(keyword, on); });
}

void CommandBuffer::Execute() {
  const bool isMarked = Gpu::Current() && Gpu::Current()->hasDebugGroups;
  if (isMarked) glPushDebugGroup(GL_DEBUG_SOURCE_APPLICATION, 0, GLsizei(m_name.size()), m_name.data());
  for (const auto& command : m_commands) command();
  if (isMarked) glPopDebugGroup();
  if (const GLenum error = Gpu::Current() ? glGetError() : GL_NO_ERROR) {
    Log::Error("Command buffer \"" + m_name + "\": OpenGL reports error " + std::to_string(error));
  }
}

void CommandBuffer::Clear() { m_commands.clear(); }

}  // namespace engine
