#include "engine/render/gpu/Gpu.h"

#include <algorithm>
#include <cstddef>

namespace engine {

namespace {

struct FormatRow {
  GLenum stored, channels, type;
};
constexpr FormatRow formats[] = {
    {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE},
    {GL_R8, GL_RED, GL_UNSIGNED_BYTE},
    {GL_RGB565, GL_RGBA, GL_UNSIGNED_BYTE},
    {GL_RGB10_A2, GL_RGBA, GL_UNSIGNED_BYTE},
    {GL_R11F_G11F_B10F, GL_RGBA, GL_FLOAT},
    {GL_RGBA16F, GL_RGBA, GL_FLOAT},
    {GL_RGBA32F, GL_RGBA, GL_FLOAT},
    {GL_R16F, GL_RGBA, GL_FLOAT},
    {GL_DEPTH_COMPONENT16, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT},
};
const FormatRow& Row(Format format) { return formats[std::size_t(format)]; }

Gpu* current = nullptr;

GLuint MakeBuffer(GLenum format, const TextureSettings& settings, int samples) {
  GLuint buffer;
  glGenRenderbuffers(1, &buffer);
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, settings.width, settings.height);
  return buffer;
}

bool DrawsInSoftware() {
  const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return name.find("llvmpipe") != name.npos || name.find("softpipe") != name.npos || name.find("SWR") != name.npos;
}

}  // namespace

TextureMemory::TextureMemory(const TextureSettings& wanted) : settings(wanted) {
  const bool shadow = settings.format == Format::Shadow;
  const FormatRow& row = Row(settings.format);
  glGenTextures(1, &texture);
  Gpu::Current()->Edit(texture);
  glTexImage2D(GL_TEXTURE_2D, 0, row.stored, settings.width, settings.height, 0, row.channels, row.type, nullptr);
  const GLint filter = settings.smooth ? GL_LINEAR : GL_NEAREST;
  const GLint wrap = settings.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
  if (!shadow) return;
  constexpr float lit[] = {1, 1, 1, 1};  // what lies beside the shadow map is lit
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_BORDER);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_BORDER);
  glTexParameterfv(GL_TEXTURE_2D, GL_TEXTURE_BORDER_COLOR, lit);
}

TextureMemory::~TextureMemory() {
  if (!Gpu::Current()) return;  // the context ended, and all memory with it
  Gpu::Current()->Forget(texture);
  glDeleteTextures(1, &texture);
  const GLuint frames[] = {m_frame, m_sampledFrame}, buffers[] = {m_depth, m_sampledColor, m_sampledDepth};
  glDeleteFramebuffers(std::size(frames), frames);
  glDeleteRenderbuffers(std::size(buffers), buffers);
}

void TextureMemory::Upload(int x, int y, int width, int height, const void* from) {
  const FormatRow& row = Row(settings.format);
  Gpu::Current()->Edit(texture);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, row.channels, row.type, from);
}

void TextureMemory::Attach(GLuint frame, GLuint& depth, int samples) {
  if (settings.format == Format::Shadow) {
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, texture, 0);
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
    return;
  }
  if (frame == m_frame) {
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  } else {
    m_sampledColor = MakeBuffer(Row(settings.format).stored, settings, samples);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_sampledColor);
  }
  if (!settings.depthBits || (frame == m_frame && settings.samples > 1)) return;
  depth = MakeBuffer(settings.depthBits == 16 ? GL_DEPTH_COMPONENT16 : GL_DEPTH_COMPONENT24, settings, samples);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
}

GLuint TextureMemory::ReadFrame() {
  if (!m_frame) {
    glGenFramebuffers(1, &m_frame);
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
    Attach(m_frame, m_depth, 0);
  }
  Join();
  return m_frame;
}

GLuint TextureMemory::Frame() {
  if (settings.samples < 2 || settings.format == Format::Shadow) return ReadFrame();
  if (!m_sampledFrame) {
    glGenFramebuffers(1, &m_sampledFrame);
    glBindFramebuffer(GL_FRAMEBUFFER, m_sampledFrame);
    Attach(m_sampledFrame, m_sampledDepth, std::min(settings.samples, 4));
  }
  m_apart = true;
  return m_sampledFrame;
}

void TextureMemory::Join() {
  if (!m_apart) return;
  m_apart = false;
  GLint drawing;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &drawing);
  const GLuint frame = ReadFrame();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, m_sampledFrame);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
  glBlitFramebuffer(0, 0, settings.width, settings.height, 0, 0, settings.width, settings.height, GL_COLOR_BUFFER_BIT,
                    GL_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, drawing);
}

void TextureMemory::Settle() {
  Join();
  glDeleteFramebuffers(1, &m_sampledFrame);
  for (GLuint* buffer : {&m_sampledColor, &m_sampledDepth}) {
    glDeleteRenderbuffers(1, buffer);
    *buffer = 0;
  }
  m_sampledFrame = 0;
}

MeshMemory::MeshMemory(VertexLayout layout) {
  struct Attribute {
    GLint count;
    GLenum type;
    std::size_t offset;
  };
  static constexpr Attribute mesh[] = {{3, GL_FLOAT, offsetof(Vertex, position)},
                                       {3, GL_FLOAT, offsetof(Vertex, normal)},
                                       {4, GL_UNSIGNED_BYTE, offsetof(Vertex, rgba)},
                                       {2, GL_FLOAT, offsetof(Vertex, uv)},
                                       {4, GL_FLOAT, offsetof(Vertex, uv1)}};
  static constexpr Attribute ui[] = {
      {2, GL_FLOAT, 0}, {2, GL_FLOAT, 8}, {4, GL_UNSIGNED_BYTE, 16}, {2, GL_UNSIGNED_BYTE, 20}};
  const auto attributes = layout == VertexLayout::Mesh ? std::span<const Attribute>(mesh) : ui;
  const GLsizei stride = layout == VertexLayout::Mesh ? sizeof(Vertex) : 24;

  glGenVertexArrays(1, &m_array);
  glGenBuffers(1, &m_vertices);
  glGenBuffers(1, &m_indices);
  glBindVertexArray(m_array);
  glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
  for (GLuint i = 0; i < attributes.size(); ++i) {
    const Attribute& a = attributes[i];
    glEnableVertexAttribArray(i);
    glVertexAttribPointer(i, a.count, a.type, a.type == GL_UNSIGNED_BYTE, stride,
                          reinterpret_cast<const void*>(a.offset));
  }
}

MeshMemory::~MeshMemory() {
  if (!Gpu::Current()) return;
  glDeleteVertexArrays(1, &m_array);
  glDeleteBuffers(1, &m_vertices);
  glDeleteBuffers(1, &m_indices);
}

void MeshMemory::SetTriangles(std::span<const std::uint32_t> indices) {
  glBindVertexArray(m_array);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size_bytes(), indices.data(), GL_DYNAMIC_DRAW);
  m_count = GLsizei(indices.size());
}

void MeshMemory::Fill(const void* vertices, std::size_t bytes) {
  glBindVertexArray(m_array);
  glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
  glBufferData(GL_ARRAY_BUFFER, bytes, vertices, GL_DYNAMIC_DRAW);
}

void MeshMemory::Draw(int first, int count) const {
  glBindVertexArray(m_array);
  if (m_count) {
    glDrawElements(GL_TRIANGLES, m_count, GL_UNSIGNED_INT, nullptr);
  } else if (count > 0) {
    glDrawArrays(GL_TRIANGLES, first, count);
  }
}

Gpu::Gpu() : hasDebugGroups(epoxy_has_gl_extension("GL_KHR_debug")), isSoftware(DrawsInSoftware()) {
  current = this;
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(m_state.depthTest);
  glEnable(GL_CULL_FACE);
  glFrontFace(GL_CW);
  m_screen = std::make_unique<MeshMemory>();
  const Vertex corners[] = {{{-1, -1, 0}}, {{-1, 1, 0}}, {{1, 1, 0}}, {{1, -1, 0}}};
  const std::uint32_t triangles[] = {0, 1, 2, 0, 2, 3};
  m_screen->Fill(corners, sizeof corners);
  m_screen->SetTriangles(triangles);
}

Gpu::~Gpu() {
  m_screen.reset();
  current = nullptr;
}

Gpu* Gpu::Current() { return current; }

void Gpu::Use(GLuint program) {
  if (program != m_program) glUseProgram(program);
  m_program = program;
}

void Gpu::Activate(int unit) {
  if (unit != m_unit) glActiveTexture(GL_TEXTURE0 + unit);
  m_unit = unit;
}

void Gpu::Bind(int unit, GLuint texture) {
  if (m_textures[unit] == texture) return;
  Activate(unit);
  m_textures[unit] = texture;
  glBindTexture(GL_TEXTURE_2D, texture);
}

void Gpu::Edit(GLuint texture) {
  Bind(Units, texture);
  Activate(Units);  // Bind doesn't activate the unit if the texture was bound there before
}

void Gpu::Forget(GLuint texture) {
  for (GLuint& bound : m_textures) {
    if (bound == texture) bound = 0;
  }
}

void Gpu::Set(const DrawState& state) {
  const bool blends = state.source != GL_ONE || state.target != GL_ZERO;
  const bool blended = m_state.source != GL_ONE || m_state.target != GL_ZERO;
  if (blends != blended) (blends ? glEnable : glDisable)(GL_BLEND);
  if (state.source != m_state.source || state.target != m_state.target) glBlendFunc(state.source, state.target);
  if (state.depthTest != m_state.depthTest) glDepthFunc(state.depthTest);
  if (!state.cull != !m_state.cull) (state.cull ? glEnable : glDisable)(GL_CULL_FACE);
  if (state.cull && state.cull != m_state.cull) glCullFace(state.cull);
  if (state.clockwise != m_state.clockwise) glFrontFace(state.clockwise ? GL_CW : GL_CCW);
  if (state.depthWrite != m_state.depthWrite) glDepthMask(state.depthWrite);
  if (state.colorWrite != m_state.colorWrite) {
    const GLboolean on = state.colorWrite;
    glColorMask(on, on, on, on);
  }
  m_state = state;
}

void Gpu::SetTarget(GLuint frame, int width, int height) {
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glViewport(0, 0, width, height);
  Touch();
}

void Gpu::SetTargets(GLuint first, GLuint second, int width, int height) {
  if (!m_pair) glGenFramebuffers(1, &m_pair);
  SetTarget(m_pair, width, height);
  constexpr GLenum both[] = {GL_COLOR_ATTACHMENT0, GL_COLOR_ATTACHMENT1};
  glFramebufferTexture2D(GL_FRAMEBUFFER, both[0], GL_TEXTURE_2D, first, 0);
  glFramebufferTexture2D(GL_FRAMEBUFFER, both[1], GL_TEXTURE_2D, second, 0);
  glDrawBuffers(2, both);
}

void Gpu::Clear(bool depth, bool color, Color c) {
  Set({});
  glClearColor(c.r, c.g, c.b, c.a);
  glClear((depth ? GL_DEPTH_BUFFER_BIT : 0) | (color ? GL_COLOR_BUFFER_BIT : 0));
}

}  // namespace engine
