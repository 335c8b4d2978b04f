#include "engine/render/gpu/Program.h"

#include <algorithm>
#include <bitset>
#include <cstring>

#include "engine/core/Engine.h"

namespace engine {

namespace {

GLuint CompileStage(GLenum stage, const std::string& text, std::string& log) {
  const GLuint shader = glCreateShader(stage);
  const char* start = text.c_str();
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  GLint compiled, length;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (compiled) return shader;
  glGetShaderiv(shader, GL_INFO_LOG_LENGTH, &length);
  log.resize(length);
  glGetShaderInfoLog(shader, length, nullptr, log.data());
  log.resize(std::strlen(log.c_str()));
  glDeleteShader(shader);
  return 0;
}

// The program's id. 0: linking failed, and `log` has the reason.
GLuint LinkStages(GLuint vertex, GLuint fragment, std::string& log) {
  const GLuint program = glCreateProgram();
  glAttachShader(program, vertex);
  glAttachShader(program, fragment);
  glLinkProgram(program);
  GLint linked, length;
  glGetProgramiv(program, GL_LINK_STATUS, &linked);
  if (linked) return program;
  glGetProgramiv(program, GL_INFO_LOG_LENGTH, &length);
  log.resize(length);
  glGetProgramInfoLog(program, length, nullptr, log.data());
  glDeleteProgram(program);
  return 0;
}

GLuint Build(const std::string& vertexText, const std::string& fragmentText, std::string& log) {
  const GLuint vertex = CompileStage(GL_VERTEX_SHADER, vertexText, log);
  const GLuint fragment = vertex ? CompileStage(GL_FRAGMENT_SHADER, fragmentText, log) : 0;
  const GLuint program = fragment ? LinkStages(vertex, fragment, log) : 0;
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  return program;
}

// What shaders read in place of a texture that nobody has set: a white picture, or a shadow map in which everything is
// lit.
struct Blanks {
  Ref<Texture> white = Texture::Create({}), lit = Texture::Create({.format = Format::Shadow});

  Blanks() {
    white->Write(std::array<std::uint8_t, 4>{255, 255, 255, 255});
    constexpr std::uint16_t farthest = 0xffff;
    lit->Memory().Upload(0, 0, 1, 1, &farthest);
  }
};
Global<Blanks> blanks;

void Upload(const Program::Uniform& uniform, const ShaderValue& value) {
  if (uniform.unit < 0) {  // not a texture: mostly the program still holds this value
    if (uniform.uploaded == value) return;
    uniform.uploaded = value;
  }
  if (const auto* number = std::get_if<float>(&value)) {
    glUniform1f(uniform.place, *number);
  } else if (const auto* v = std::get_if<Vec4>(&value)) {
    if (uniform.type == GL_FLOAT_VEC4) glUniform4fv(uniform.place, 1, &v->x);
    if (uniform.type == GL_FLOAT_VEC3) glUniform3fv(uniform.place, 1, &v->x);
    if (uniform.type == GL_FLOAT_VEC2) glUniform2fv(uniform.place, 1, &v->x);
  } else if (const auto* matrix = std::get_if<Mat4>(&value)) {
    glUniformMatrix4fv(uniform.place, 1, false, &(*matrix)[0][0]);
  } else if (const auto* list = std::get_if<std::vector<Vec4>>(&value)) {
    const GLsizei count = std::min(uniform.count, GLsizei(list->size()));
    if (count) glUniform4fv(uniform.place, count, &list->front().x);
  } else {
    const Ref<Texture>& texture = std::get<Ref<Texture>>(value);
    const bool isShadowMap = uniform.property->isShadowMap;
    const bool fits = texture && (texture->Settings().format == Format::Shadow) == isShadowMap;
    TextureMemory& memory = (fits ? texture : isShadowMap ? blanks->lit : blanks->white)->Memory();
    memory.Join();
    Gpu::Current()->Bind(uniform.unit, memory.texture);
  }
}

}  // namespace

Program::Program(const std::string& vertexText, const std::string& fragmentText, const Shader& shader, std::string& log)
    : id(Build(vertexText, fragmentText, log)) {
  if (id) FindUniforms(shader);
}

void Program::FindUniforms(const Shader& shader) {
  Gpu::Current()->Use(id);
  GLint count;
  glGetProgramiv(id, GL_ACTIVE_UNIFORMS, &count);
  std::bitset<Gpu::Units> taken;
  for (GLint i = 0; i < count; ++i) {
    char text[128];
    Uniform uniform{.unit = -1};
    glGetActiveUniform(id, i, sizeof text, nullptr, &uniform.count, &uniform.type, text);
    const std::string_view name = std::string_view(text).substr(0, std::string_view(text).find('['));
    uniform.place = glGetUniformLocation(id, text);
    if (uniform.type == GL_SAMPLER_2D || uniform.type == GL_SAMPLER_2D_SHADOW) {
      // The uniform's name chooses the texture unit. So a texture that many programs read, like the shadow map, has the
      // same unit in all of them, and stays bound when another program is used.
      uniform.unit = ShaderName(name).id % Gpu::Units;
      while (taken[uniform.unit] && !taken.all()) uniform.unit = (uniform.unit + 1) % Gpu::Units;
      taken.set(uniform.unit);
      glUniform1i(uniform.place, uniform.unit);
    }
    uniform.property = shader.FindProperty(name);
    if (name == "_Model") {
      m_model = uniform.place;
    } else if (name == "_Ambient") {
      m_ambient = uniform.place;
    } else if (uniform.property) {
      uniforms.push_back(uniform);
    }
  }
}

Program::~Program() {
  if (id && Gpu::Current()) glDeleteProgram(id);
}

void Program::Use(const ValueSources& values) const {
  Gpu& gpu = *Gpu::Current();
  const Stamps stamps{values.block ? values.block->Stamp() : 0, values.material ? values.material->Stamp() : 0,
                      values.globals->Stamp(), gpu.Age()};
  const bool same = stamps == m_uploaded;
  if (same && gpu.Program() == id) return;
  gpu.Use(id);
  for (const Uniform& uniform : uniforms) {
    if (same && uniform.unit < 0) continue;  // textures are bound anew: another program may have used their units
    const ShaderValue* value = values.Find(uniform.property->name);
    const ShaderValue& initial = uniform.property->initial;
    Upload(uniform, value && value->index() == initial.index() ? *value : initial);
  }
  m_uploaded = stamps;
}

void Program::SetObject(const Mat4& toWorld, const std::array<Vec4, 3>* ambient) const {
  if (m_model >= 0 && m_toWorld != toWorld) glUniformMatrix4fv(m_model, 1, false, &(m_toWorld = toWorld)[0][0]);
  if (m_ambient >= 0 && ambient && m_light != *ambient) glUniform4fv(m_ambient, 3, &(m_light = *ambient)[0].x);
}

}  // namespace engine
