#pragma once
#include <cstdint>
#include <random>

#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

namespace engine::samples {

// A moment of a battle with all that a picture can hold: two teams, crates, lamps, a gun in the hand, smoke, the HUD.
// Every run builds the same.
class Battle {
 public:
  explicit Battle(int crates = 150);
  Camera& Eye() { return *m_camera; }
  void Turn(float degrees);  // sets the camera's direction
  void AddCrates(int count);

 private:
  Material& Level(std::uint32_t rgb);
  Material& Team(std::uint32_t rgb, std::uint32_t edge);
  MeshRenderer& Place(Mesh&, Vec3 at, Vec3 size, float yaw, Material&);
  void AddPerson(Vec3 at, float yaw, float stride, Material&);
  void BuildMap();
  void BuildPeople();
  void BuildGun();
  void BuildSmoke();
  void BuildLights();
  void BuildHud();
  float Random(float from, float to);

  std::mt19937 m_random{5};
  Ref<Camera> m_camera;
  Ref<Mesh> m_cube, m_body;
  Ref<Material> m_crate;
};

}  // namespace engine::samples
