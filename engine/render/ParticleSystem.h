#pragma once
#include <vector>

#include "engine/core/Random.h"
#include "engine/render/Effects.h"
#include "engine/render/Light.h"

namespace engine {

// Fields may change while it plays. Where a field is a Vec2, each particle gets a random value between x and y as it
// comes into being.
class ParticleSystem : public BuiltRenderer {
 public:
  enum class Shape { Point, Cone, Sphere, Disc };

  float duration = 1;
  bool loop = false, playOnEnable = true, inWorld = true;
  float rate = 10;  // particles a second
  int burst = 0;    // particles at the start of each duration

  Shape shape = Shape::Cone;  // around the forward axis
  float angle = 25, radius = 0;

  Vec2 lifetime{1}, speed{1}, size{0.2f}, spin{0};
  float gravity = 0, drag = 0;
  float stretch = 0;  // seconds; a particle is as long as its way in this time

  Gradient colors;  // over a particle's life
  Curve sizeOverLife;
  Vec4 custom{1};  // "_Custom" in the shader

  Ref<Light> lamp;  // shines while a particle lives, and fades as the newest one ages
  float lampIntensity = 1;

  // These four also act on all particle systems below this object.
  void Play();
  void Stop();  // living particles end by themselves
  void StopAndClear();
  void FadeBefore(Vec3 surface, Vec3 normal);  // particles fade there; else the surface would cut them in a line

  void Emit(int count);
  bool IsPlaying() const { return m_isEmitting || !m_particles.empty(); }

  Bounds WorldBounds() const override { return m_bounds; }
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&& field) {
    using P = ParticleSystem;
    Renderer::Fields(field);
    field(Names<&P::duration, &P::loop, &P::playOnEnable, &P::inWorld, &P::rate, &P::burst, &P::shape, &P::angle,
                &P::radius, &P::lifetime, &P::speed, &P::size, &P::spin, &P::gravity, &P::drag, &P::stretch, &P::colors,
                &P::sizeOverLife, &P::custom, &P::lampIntensity, &P::Play, &P::Stop, &P::StopAndClear, &P::Emit>);
    field(Names<&P::lamp>, Optional);
  }

 protected:
  const Mesh* Geometry(const Camera&, Mat4& toWorld) override;
  void Build(const Camera&, MeshData&) const override;
  void Advance(float dt) override;

 private:
  struct Particle {
    Vec3 at, velocity;
    float age, lifetime, size, turn, spin;
  };
  void Begin();
  void EmitDue(float dt);
  void Add();
  void Move(Particle&, float dt) const;
  void FitBounds();
  void Shine();

  std::vector<Particle> m_particles;
  Bounds m_bounds;
  Random m_random{0};
  bool m_isEmitting = false;
  float m_time = 0;  // seconds since the duration's start
  float m_due = 0;   // grows by `rate` a second; at 1 the next particle comes
};

}  // namespace engine
