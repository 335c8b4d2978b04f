#pragma once
#include <epoxy/gl.h>

#include <array>
#include <cstdint>
#include <span>

#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"

namespace engine {

// How the next thing is drawn, apart from its program.
struct DrawState {
  GLenum source = GL_ONE, target = GL_ZERO;  // blending
  GLenum depthTest = GL_LEQUAL;
  GLenum cull = GL_BACK;  // 0: both sides are seen
  bool depthWrite = true, colorWrite = true, clockwise = true;
};

// What a texture holds on the graphics card. Frame buffers are made when it is first drawn into or read.
struct TextureMemory {
  explicit TextureMemory(const TextureSettings&);
  TextureMemory(const TextureMemory&) = delete;
  ~TextureMemory();

  const TextureSettings settings;
  GLuint texture = 0;
  void Upload(int x, int y, int width, int height, const void* from);
  void Join();         // averages the samples
  void Settle();       // joins the samples and frees them
  GLuint Frame();      // to draw into
  GLuint ReadFrame();  // a frame with joined samples, to read or copy from

 private:
  void Attach(GLuint frame, GLuint& depth, int samples);

  GLuint m_frame = 0, m_depth = 0;
  GLuint m_sampledFrame = 0, m_sampledColor = 0, m_sampledDepth = 0;
  bool m_apart = false;  // true: something was drawn since the last Join()
};

enum class VertexLayout { Mesh, Ui };

// Corners and triangles on the graphics card.
struct MeshMemory {
  explicit MeshMemory(VertexLayout = VertexLayout::Mesh);
  MeshMemory(const MeshMemory&) = delete;
  ~MeshMemory();

  void Fill(const void* vertices, std::size_t bytes);
  void SetTriangles(std::span<const std::uint32_t> indices);  // none: every three corners make a triangle
  void Draw(int first = 0, int count = -1) const;

 private:
  GLuint m_array = 0, m_vertices = 0, m_indices = 0;
  GLsizei m_count = 0;
};

// The OpenGL context and its present settings, so that nothing is set twice. Without a window there is none.
class Gpu {
 public:
  Gpu();
  ~Gpu();
  static constexpr int Units = 15;  // texture units for a program; OpenGL has at least one more, which Edit uses
  static Gpu* Current();
  static bool Draws() { return Current() && Current()->draws; }
  bool draws = true;

  const bool hasDebugGroups;
  const bool isSoftware;  // there is no graphics card, so each pixel costs time

  void Use(GLuint program);
  void Bind(int unit, GLuint texture);
  void Set(const DrawState&);
  void SetTarget(GLuint frame, int width, int height);
  void SetTargets(GLuint firstTexture, GLuint secondTexture, int width, int height);
  void Clear(bool depth, bool color, Color);
  void Forget(GLuint texture);  // call it as the texture is deleted

  void Edit(GLuint texture);  // binds the texture to a unit that no program reads
  void Touch() { ++m_age; }   // call it before a texture is drawn into: programs then read it anew
  std::uint64_t Age() const { return m_age; }
  GLuint Program() const { return m_program; }
  const MeshMemory& Screen() const { return *m_screen; }  // two triangles from -1 to 1

 private:
  void Activate(int unit);

  GLuint m_program = 0;
  GLuint m_pair = 0;  // the frame buffer for two textures at once
  std::array<GLuint, Units + 1> m_textures{};
  int m_unit = 0;
  DrawState m_state;
  std::uint64_t m_age = 0;
  std::unique_ptr<MeshMemory> m_screen;
};

}  // namespace engine
