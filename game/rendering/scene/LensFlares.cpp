#include <array>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/Pipeline.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/ISceneController.h"
#include "game/rendering/IQualitySettingsManager.h"

namespace game {

// Marks a place where light dazzles.
struct CubicLensFlare final : Component {
  int textureSheetIndex = 0;  // row of the texture that has this flare's picture
  Color color;
  float sizeX = 1, sizeY = 1;  // metres from the middle to the edges
  bool isInSky = false;        // true: seems as far away as the sun, so it moves along with the eye

  static void Fields(auto&& field) {
    using T = CubicLensFlare;
    field(Names<&T::textureSheetIndex, &T::color, &T::sizeX, &T::sizeY, &T::isInSky>);
  }
};

// Draws all flares of a map as one mesh. Each frame tests for one flare, in turn, whether it is in sight.
class CubicLensFlare_Manager final : public Component {
 public:
  void ChangeFlaresState(bool on) { Enable(on); }

  void OnStart() override {
    for (const Ref<CubicLensFlare>& flare : Scenes::FindAll<CubicLensFlare>()) Add(*flare);
    Broadcaster::On<SettingsChanged>() += {this, &CubicLensFlare_Manager::FollowQuality};
    FollowQuality();
  }

  void OnFrame() override {
    const auto scene = FindController<ISceneController>();
    const Ref<Camera> camera = m_flares.empty() || !scene ? nullptr : scene->MainCamera();
    if (!camera) return;
    const Vec3 eye = camera->Object().Position();
    m_next = (m_next + 1) % m_flares.size();
    m_flares[m_next].isInSight = !Physics::CastLine(eye, m_flares[m_next].SeenFrom(eye));
    for (Flare& flare : m_flares)
      flare.visibility =
          MoveTowards(flare.visibility, flare.isInSight ? 1.0f : 0.0f, m_flaresFadeRate * Clock::FrameTime());
    Paint(eye);
    Rendering::Draw(m_mesh, Mat4(1), m_flaresMaterial);
  }

  void OnDestroy() override {
    if (m_mesh) m_mesh->Destroy();
  }

  static void Fields(auto&& field) {
    field(Names<&CubicLensFlare_Manager::m_flaresMaterial, &CubicLensFlare_Manager::m_flaresFadeRate>);
  }

 private:
  struct Flare {
    Vec3 at;
    Color color;
    float visibility = 0;
    bool isInSky = false;
    bool isInSight = false;

    Vec3 SeenFrom(const Vec3& eye) const { return isInSky ? eye + at : at; }
  };
  static constexpr int Corners = 4;

  void FollowQuality() {
    const auto quality = FindController<IQualitySettingsManager>();
    const QualitySetting* preset = quality ? quality->SelectedQuality() : nullptr;
    ChangeFlaresState(!preset || preset->isActiveLensFlayers);
  }

  void Add(const CubicLensFlare& flare) {
    if (!m_mesh) {
      m_mesh = Mesh::Create();
      m_mesh->bounds = {Vec3(-4500), Vec3(4500)};  // drawn wherever one looks
    }
    constexpr std::array<Vec2, Corners> corners{Vec2(0, 0), {0, 1}, {1, 1}, {1, 0}};
    const auto first = static_cast<std::uint32_t>(m_mesh->vertices.size());
    for (const Vec2 corner : corners) {
      Vertex vertex;
      vertex.uv = corner + Vec2(0, flare.textureSheetIndex);
      vertex.uv1 = Vec4((corner * 2.0f - 1.0f) * Vec2(flare.sizeX, flare.sizeY), 0, 0);
      m_mesh->vertices.push_back(vertex);
    }
    for (const std::uint32_t corner : {0, 1, 2, 2, 3, 0}) m_mesh->indices.push_back(first + corner);
    const Vec3 at = flare.Object().Position();
    m_flares.push_back({flare.isInSky ? at - flare.Object().Parent()->Position() : at, flare.color, 0, flare.isInSky});
  }

  void Paint(const Vec3& eye) {
    for (std::size_t i = 0; i < m_mesh->vertices.size(); ++i) {
      const Flare& flare = m_flares[i / Corners];
      const float seen = flare.visibility;
      m_mesh->vertices[i].position = flare.SeenFrom(eye);
      m_mesh->vertices[i].rgba = ToRgba({flare.color.r * seen, flare.color.g * seen, flare.color.b * seen, 1});
    }
    m_mesh->Update();
  }

  Ref<Material> m_flaresMaterial;
  float m_flaresFadeRate = 30;  // 1 / seconds that a flare takes to appear or disappear
  std::vector<Flare> m_flares;
  std::size_t m_next = 0;
  Ref<Mesh> m_mesh;
};

static const Registered<CubicLensFlare> flare;
static const Registered<CubicLensFlare_Manager> manager;

}  // namespace game
