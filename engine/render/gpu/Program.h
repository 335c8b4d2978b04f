#pragma once
#include <array>
#include <vector>

#include "engine/render/gpu/Gpu.h"
#include "engine/render/gpu/Shader.h"

namespace engine {

// Where a value is looked for: first in a renderer's block, then in its material, then among the globals.
struct ValueSources {
  const ShaderValues *block, *material, *globals;

  const ShaderValue* Find(ShaderName name) const {
    for (const ShaderValues* values : {block, material, globals}) {
      if (const ShaderValue* found = values ? values->Find(name) : nullptr) return found;
    }
    return nullptr;
  }
};

// A shader's pass, compiled with one set of keywords.
struct Program {
  struct Uniform {
    const ShaderProperty* property;
    GLint place;
    GLenum type;
    GLint count;
    int unit;                                       // texture unit; below 0: the uniform is no texture
    mutable ShaderValue uploaded = Ref<Texture>();  // the value last uploaded; not kept for textures
  };

  // On failure `log` says why, and the program is empty.
  Program(const std::string& vertexText, const std::string& fragmentText, const Shader&, std::string& log);
  Program(const Program&) = delete;
  ~Program();

  // Both upload what changed since this program was last used.
  void Use(const ValueSources&) const;
  void SetObject(const Mat4& toWorld, const std::array<Vec4, 3>* ambient) const;

  GLuint id = 0;
  std::vector<Uniform> uniforms;

 private:
  void FindUniforms(const Shader&);

  struct Stamps {
    std::uint64_t block = ~0ull, material = ~0ull, globals = ~0ull, targets = ~0ull;
    bool operator==(const Stamps&) const = default;
  };
  mutable Stamps m_uploaded;
  GLint m_model = -1, m_ambient = -1;
  mutable Mat4 m_toWorld{0};
  mutable std::array<Vec4, 3> m_light{};
};

}  // namespace engine
