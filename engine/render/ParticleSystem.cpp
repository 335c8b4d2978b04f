#include "engine/render/ParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"

namespace engine {

namespace {

const Registered<ParticleSystem> registered;
Global<std::map<std::string, std::uint64_t>> numbersByName;
constexpr int MostParticles = 2000;    // of one system
constexpr std::uint32_t Faintest = 8;  // least alpha (0..255) that is drawn: ending smoke is large but unseen

// Adds a square without its corners. Round pictures leave these empty, but their pixels would cost as much as all
// others.
void AddRound(MeshData& mesh, Vec3 at, Vec3 x, Vec3 y, std::uint32_t rgba) {
  constexpr float Side = 0.4142f;  // half a side of an octagon around a circle of radius 1
  constexpr Vec2 corners[] = {{-1, -Side}, {-1, Side}, {-Side, 1}, {Side, 1},
                              {1, Side},   {1, -Side}, {Side, -1}, {-Side, -1}};
  const auto first = std::uint32_t(mesh.vertices.size());
  for (const Vec2 corner : corners) {
    mesh.vertices.push_back({.position = at + x * corner.x + y * corner.y, .rgba = rgba, .uv = corner * 0.5f + 0.5f});
  }
  for (std::uint32_t i = 1; i + 1 < std::size(corners); ++i)
    mesh.indices.insert(mesh.indices.end(), {first, first + i, first + i + 1});
}

float Share(float part, float whole) { return whole > 0 ? std::clamp(part / whole, 0.f, 1.f) : 1; }

}  // namespace

// The random numbers follow from the object's name and from how many systems of that name came before: so two alike
// effects look different, and none changes because something else is in the scene.
void ParticleSystem::OnCreate() {
  const std::string& name = Object().name;
  m_random = Random(std::hash<std::string>()(name) + (*numbersByName)[name]++);
}

void ParticleSystem::OnEnable() {
  m_bounds = {Object().Position(), Object().Position()};
  BuiltRenderer::OnEnable();
  if (playOnEnable && !m_isEmitting) Begin();
}

// Particles end at once. Else they would freeze, and a gun that is shown again would repeat the flash of its last shot.
void ParticleSystem::OnDisable() {
  m_particles.clear();
  if (playOnEnable) m_isEmitting = false;
  BuiltRenderer::OnDisable();
}

void ParticleSystem::Begin() {
  m_isEmitting = true;
  m_time = m_due = 0;
  Emit(burst);
}

void ParticleSystem::Play() {
  for (const Ref<ParticleSystem>& system : Object().FindAllInChildren<ParticleSystem>(Which::All)) system->Begin();
}

void ParticleSystem::Stop() {
  for (const Ref<ParticleSystem>& system : Object().FindAllInChildren<ParticleSystem>(Which::All)) {
    system->m_isEmitting = false;
  }
}

void ParticleSystem::StopAndClear() {
  Stop();
  for (const Ref<ParticleSystem>& system : Object().FindAllInChildren<ParticleSystem>(Which::All)) {
    system->m_particles.clear();
  }
}

void ParticleSystem::FadeBefore(Vec3 surface, Vec3 normal) {
  for (const Ref<ParticleSystem>& system : Object().FindAllInChildren<ParticleSystem>(Which::All)) {
    const float metres = std::min(0.3f, system->size.y / 4);
    system->block.Set("_Surface", Vec4(normal, -glm::dot(normal, surface)) / metres);
  }
}

void ParticleSystem::Emit(int count) {
  for (int i = 0; i < count && m_particles.size() < MostParticles; ++i) Add();
}

void ParticleSystem::Add() {
  const auto between = [this](Vec2 range) { return m_random.Between(range.x, range.y); };
  Vec3 at(0), towards(0, 0, 1);
  if (shape == Shape::Cone) {
    const Vec2 aside = m_random.InDisc();
    at = Vec3(aside * radius, 0);
    towards = Normalized(Vec3(aside * std::tan(glm::radians(std::min(angle, 89.f))), 1));
  } else if (shape == Shape::Sphere) {
    towards = m_random.Direction();
    at = towards * radius;
  } else if (shape == Shape::Disc) {
    at = Vec3(m_random.InDisc() * radius, 0);
  }
  Vec3 velocity = towards * between(speed);
  if (inWorld) {
    at = Object().ToWorld(at);
    velocity = Object().Rotation() * velocity;
  }
  m_particles.push_back({.at = at,
                         .velocity = velocity,
                         .age = 0,
                         .lifetime = between(lifetime),
                         .size = between(size),
                         .turn = m_random.Between(0, 360),
                         .spin = between(spin)});
}

void ParticleSystem::Advance(float dt) {
  for (Particle& particle : m_particles) Move(particle, dt);
  std::erase_if(m_particles, [](const Particle& p) { return p.age >= p.lifetime; });
  if (m_isEmitting) EmitDue(dt);
  FitBounds();
  Shine();
}

void ParticleSystem::Shine() {
  if (!lamp) return;
  float freshest = 0;
  for (const Particle& particle : m_particles)
    freshest = std::max(freshest, 1 - Share(particle.age, particle.lifetime));
  lamp->Enable(freshest > 0);
  lamp->intensity = lampIntensity * freshest;
}

void ParticleSystem::EmitDue(float dt) {
  m_time += dt;
  m_due += std::clamp(rate * dt, 0.f, float(MostParticles));
  const int whole = int(m_due);
  m_due -= float(whole);
  Emit(whole);
  if (m_time < duration) return;
  m_isEmitting = loop;
  m_time = 0;
  if (loop) Emit(burst);
}

void ParticleSystem::Move(Particle& particle, float dt) const {
  particle.age += dt;
  const Vec3 before = particle.velocity, fall(0, gravity * dt / 2, 0);
  particle.velocity = (before - fall) * std::exp(-drag * dt) - fall;
  particle.at += (before + particle.velocity) * (dt / 2);
  particle.turn += particle.spin * dt;
}

void ParticleSystem::FitBounds() {
  const Vec3 home = Object().Position();
  m_bounds = {home, home};
  float largest = 0;
  for (const Particle& particle : m_particles) {
    const Vec3 at = inWorld ? particle.at : Object().ToWorld(particle.at);
    m_bounds = {glm::min(m_bounds.min, at), glm::max(m_bounds.max, at)};
    largest = std::max(largest, particle.size + glm::length(particle.velocity) * stretch);
  }
  m_bounds = {m_bounds.min - largest, m_bounds.max + largest};
}

const Mesh* ParticleSystem::Geometry(const Camera& camera, Mat4& toWorld) {
  if (m_particles.empty()) return nullptr;
  block.Set("_Custom", custom);
  return BuiltRenderer::Geometry(camera, toWorld);
}

void ParticleSystem::Build(const Camera& camera, MeshData& mesh) const {
  const Mat4 pose = glm::inverse(camera.View());
  const Vec3 right = Vec3(pose[0]), up = Vec3(pose[1]), eye = Vec3(pose[3]);
  for (const Particle& particle : m_particles) {
    const float life = Share(particle.age, particle.lifetime);
    const std::uint32_t rgba = ToRgba(colors.At(life));
    if (rgba >> 24 < Faintest) continue;
    const float half = particle.size / 2 * (sizeOverLife.empty() ? 1 : sizeOverLife.At(life));
    const Vec3 at = inWorld ? particle.at : Object().ToWorld(particle.at);
    const float c = std::cos(glm::radians(particle.turn)), s = std::sin(glm::radians(particle.turn));
    Vec3 x = (right * c + up * s) * half, y = (up * c - right * s) * half;
    if (stretch <= 0) {
      AddRound(mesh, at, x, y, rgba);
    } else {
      const Vec3 flight = inWorld ? particle.velocity : Object().Rotation() * particle.velocity;
      y = Normalized(flight) * std::max(half, glm::length(flight) * stretch / 2);
      x = Normalized(glm::cross(flight, at - eye)) * half;
      AddQuad(mesh, {at - x - y, at - x + y, at + x + y, at + x - y}, {{0, 0}, {1, 1}}, rgba);
    }
  }
}

}  // namespace engine
