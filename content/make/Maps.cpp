// Makes a .plan into the template of a map, with all that belongs to it.
#include <cmath>
#include <set>

#include "content/make/BotPaths.h"
#include "content/make/Kinds.h"
#include "content/make/MapGround.h"
#include "content/make/MapMesh.h"
#include "content/make/Outlook.h"
#include "engine/navigation/Navigation.h"
#include "engine/render/Light.h"

namespace make {

using engine::Vec3;

namespace {

constexpr int FirstNetId = 100;     // lower numbers belong to objects of scenes
constexpr float JumpHeight = 1.5f;  // metres from the landing up to the arc's top
constexpr float ProbeDistance = 4;
constexpr float ProbeHeights[] = {1, 3};

// Degrees about the vertical axis, looking from one place towards another.
float Heading(Vec3 from, Vec3 to) { return glm::degrees(std::atan2(to.x - from.x, to.z - from.z)); }

class MapMaker {
 public:
  MapMaker(const Source& source, const Json& text, const Catalogue& catalogue, Product& product)
      : m_path(source.path), m_name(source.Name()), m_scene(SceneOf(source, text)), m_plan(text, source.path, product),
        m_style(text, catalogue), m_catalogue(catalogue), m_product(product) {}

  void Make() {
    if (!m_product.faults.empty()) return;
    AddPieces();
    AddHull();
    AddHelpers();
    AddSun();
    AddWater();
    AddSpawns();
    if (IsBattle()) CheckSpawns();
    AddMarks();
    const auto toList = [](const engine::Color& light) { return ToList(Vec3(light.r, light.g, light.b)); };
    m_components["SceneLight"] = {
        {"baked", "Maps/" + m_name + "_Probes"}, {"sky", toList(m_style.sky)}, {"ground", toList(m_style.ground)}};
    m_components["RespawnsCollection"] = {{"m_Main", m_spawns}};
    m_product.Resource(
        "Maps/" + m_name + ".prefab",
        WriteJson({{"name", m_name}, {"components", std::move(m_components)}, {"children", std::move(m_children)}}));
    AddProbes();
    MakeBotPaths(m_plan, m_hull, m_path, m_scene, m_product);
  }

 private:
  bool IsBattle() const { return m_scene.starts_with("BattleScene"); }

  void AddPieces() {
    Json pieces = Json::array(), walls = Json::array();
    for (const MapPiece& piece : BuildMapPieces(m_plan, m_style, m_catalogue, m_product)) {
      const std::string name = "Piece" + std::to_string(piece.row) + "_" + std::to_string(piece.column);
      for (const auto& [part, mesh, material] :
           {std::tuple("", &piece.mesh, "Map"), {"Shaded", &piece.shaded, "MapShaded"}}) {
        if (mesh->indices.empty()) continue;
        AddMesh(name + part, *mesh, material, false);
        pieces.push_back(name + part);
      }
    }
    for (const engine::Bounds& wall : BuildHull(m_plan, Ground::Walls).blocks)
      walls.push_back({{"min", ToList(wall.min)}, {"max", ToList(wall.max)}});
    m_components["Occlusion"] = {{"walls", std::move(walls)}, {"renderers", std::move(pieces)}};
  }

  // Two simple bodies that nobody sees. "Shade" casts all shadows: drawing every rail and rivet for them would cost
  // more. "Walls" is drawn before all else: the light on what it hides then needn't be worked out.
  void AddHelpers() {
    AddMesh("Shade", BuildShade(m_plan, m_style, m_catalogue, m_product), "Shade", true);
    AddMesh("Walls", ToMesh(BuildHull(m_plan, Ground::Walls)), "Walls", false);
  }

  // The mesh takes the scene's plain light, without probes: its vertices know how much sky and sun they see.
  void AddMesh(const std::string& name, const engine::MeshData& mesh, const std::string& material, bool castsShadows) {
    const std::string path = "Shapes/Maps/" + m_name + "_" + name;
    m_product.Resource(path + ".mesh", mesh.ToBytes());
    const Json renderer{
        {"mesh", path}, {"materials", {"Materials/" + material}}, {"probes", "Off"}, {"castsShadows", castsShadows}};
    m_children.push_back({{"name", name}, {"components", {{"MeshRenderer", renderer}}}});
  }

  void AddSun() {
    m_children.push_back({{"name", "Sun"}, {"template", "Stage/Sun"}, {"rotation", {m_style.sun.x, m_style.sun.y, 0}}});
  }

  // Feet collide with the whole hull. Shots, sight and the sounds of steps have one body for dry ground and one for the
  // ground below water.
  void AddHull() {
    m_hull = BuildHull(m_plan);
    AddCollider("PlayerCollisionLayer", "PlayerCollisionLayer", m_hull);
    AddCollider("Level", "Level", BuildHull(m_plan, Ground::Dry));
    const Hull bed = BuildHull(m_plan, Ground::Wet);
    if (bed.points.empty()) return;
    AddCollider("Bed", "Level", bed);
    m_children.back()["tag"] = "Water";
  }

  void AddCollider(const std::string& name, const char* layer, const Hull& hull) {
    Json points = Json::array();
    for (const Vec3 point : hull.points) points.push_back(ToList(point));
    const std::string path = "Maps/" + m_name + "_" + name;
    m_product.Asset(path, "TriangleMesh", {{"points", std::move(points)}, {"triangles", hull.triangles}});
    m_children.push_back({{"name", name}, {"layer", layer}, {"components", {{"MeshCollider", {{"mesh", path}}}}}});
  }

  // One surface for all pools: they are equally high, so all mirror the same picture.
  void AddWater() {
    constexpr float Level = -0.12f;
    const engine::MeshData surface = ToMesh(BuildWater(m_plan));
    if (surface.vertices.empty()) return;
    const std::string path = "Shapes/Maps/" + m_name + "_Water";
    m_product.Resource(path + ".mesh", surface.ToBytes());
    const Json renderer{{"mesh", path}, {"materials", {"Materials/Water"}}, {"castsShadows", false}};
    m_children.push_back({{"name", "Water"},
                          {"template", "Maps/Parts/Water"},
                          {"position", {0, Level, 0}},
                          {"components", {{"MeshRenderer", renderer}}}});
  }

  // The place towards which a player looks at first from the spawn: into a lane. Spawns of the eastern half mirror
  // those of the western one.
  Vec3 LookFrom(const engine::NavMesh& ground, const Mark& spawn) {
    if (m_plan.HasTwin() && spawn.position.x > 0)
      return m_plan.Twin(LookFrom(ground, {m_plan.Twin(spawn.position), spawn.place}));
    constexpr float Ahead = 8;
    const std::vector<Vec3> corners = ground.Plan(spawn.position, Vec3(0)).corners;
    const auto out =
        std::ranges::find_if(corners, [&](Vec3 corner) { return glm::distance(corner, spawn.position) > Ahead; });
    const Outlook look =
        LookOut(m_plan, spawn.position, Heading(spawn.position, out == corners.end() ? Vec3(0) : *out));
    if (!look.ShowsALane()) m_product.Fault(m_path, spawn.place + ": who enters here looks at a wall");
    return spawn.position + engine::FromEuler({0, look.heading, 0}) * Vec3(0, 0, 1);
  }

  void AddSpawns() {
    const engine::NavMesh ground(m_hull.points, m_hull.triangles);
    const std::pair<char, Json> kinds[] = {{'B', {{"team", "blue"}}},
                                           {'R', {{"team", "red"}}},
                                           {'F', {{"team", "none"}}},
                                           {'T', {{"team", "none"}, {"botSpawnPoint", true}}}};
    for (const auto& [sign, kind] : kinds) {
      for (const Mark& mark : m_plan.marks[sign]) {
        const std::string name = "Spawn" + std::to_string(m_spawns.size());
        m_spawns.push_back(name);
        const Vec3 look = IsBattle() && sign != 'T' ? LookFrom(ground, mark) : Vec3(0);
        const float root = IsBattle() ? PlayerRoot : 0;  // in the lobby a player's position is at their feet
        m_children.push_back({{"name", name},
                              {"position", ToList(mark.position + Vec3(0, root, 0))},
                              {"rotation", {0, Heading(mark.position, look), 0}},
                              {"components", {{"RespawnController", kind}}}});
      }
    }
  }

  // Nobody begins in sight of an opponent.
  void CheckSpawns() {
    constexpr float Step = 0.5f;
    std::set<std::string> seen;  // spawns seen from others, by their place in the plan's text; twins share one
    for (const auto& [own, others] : {std::pair('B', 'R'), {'R', 'B'}, {'F', 'F'}})
      for (const Mark& mark : m_plan.marks[own])
        for (const Mark& other : m_plan.marks[others])
          if (&mark != &other && Sees(m_plan, mark.position, other.position, Step)) seen.insert(mark.place);
    for (const std::string& place : seen) m_product.Fault(m_path, place + ": who enters here sees an opponent enter");
  }

  // An object made from a template in Maps/Parts. Callers add the components that differ on this map.
  Json Placed(const std::string& name, const char* part, Vec3 place) {
    return {{"name", name},
            {"template", std::string("Maps/Parts/") + part},
            {"position", ToList(place)},
            {"components", Json::object()}};
  }

  void AddMarks() {
    AddJumpPads();
    AddControlPoints();
    AddPickups();
    AddPayload();
  }

  void AddJumpPads() {
    for (int number = 1; const Mark& mark : m_plan.marks['J']) {
      const Vec3 landing = Landing(mark);
      Json pad = Placed("JumpPad" + std::to_string(number++), "JumpPad", mark.position);
      pad["components"]["NetObject"] = {{"netId", m_nextId++}};
      pad["components"]["JumpPadController"] = {{"_finalPoint", ToList(landing + Vec3(0, 1, 0))},
                                                {"_landingPoint", ToList(landing)},
                                                {"_height", landing.y - mark.position.y + JumpHeight}};
      m_children.push_back(std::move(pad));
    }
  }

  void AddControlPoints() {
    Json points = Json::array();
    for (const Mark& mark : m_plan.marks['P']) {
      const std::string name = "ControlPoint" + std::to_string(points.size() + 1);
      Json point = Placed(name, "ControlPoint", mark.position);
      point["components"]["NetObject"] = {{"netId", m_nextId++}};
      m_children.push_back(std::move(point));
      points.push_back(name);
    }
    if (points.empty()) return;
    m_components["ControlPointCollection"] = {{"m_ControlPoints", points}};
    OnlyWith("P", points);
  }

  void AddPickups() {
    Json spawners = Json::array(), objects = {"Pickups"};
    for (const Mark& mark : m_plan.marks['S']) {
      const std::string name = "Stuff" + std::to_string(objects.size());
      m_children.push_back(Placed(name, "Stuff", mark.position));
      spawners.push_back({{"_controller", name}});
      objects.push_back(name);
    }
    if (spawners.empty()) return;
    m_children.push_back(Placed("StuffOfTheDead", "Stuff", {0, 0, 0}));
    objects.push_back("StuffOfTheDead");
    const Json manager{{"_spawners", spawners}, {"_playerStuffSpawner", "StuffOfTheDead"}};
    m_children.push_back(
        {{"name", "Pickups"}, {"components", {{"NetObject", {{"netId", m_nextId++}}}, {"StuffManager", manager}}}});
    OnlyWith("S", objects);
  }

  void AddPayload() {
    Json track = Json::array();
    for (const Mark& mark : m_plan.Marked(Track)) track.push_back(ToList(mark.position));
    if (track.empty()) return;
    Json payload = Placed("Payload", "Payload", {0, 0, 0});
    payload["components"] = {{"NetObject", {{"netId", m_nextId++}}},
                             {"WagonController", {{"_track", {{"points", track}}}}}};
    payload["children"] = {{{"name", "Wagon"}, {"position", track[0]}}};
    m_children.push_back(std::move(payload));
    OnlyWith("a", {"Payload"});
  }

  // Lets these objects exist only in the modes that play with `mark`.
  void OnlyWith(const char* mark, const Json& objects) {
    Json modes = Json::array();
    for (const Json& mode : m_catalogue.battle.at("modes"))
      if (mode.value("marks", Json::object()).contains(mark)) modes.push_back(mode.at("gmt"));
    if (modes.empty())
      m_product.Fault(m_path, std::string("no mode in catalogue/battle.json has '") + mark + "' among its marks");
    m_components["ObjectAvailabilityController"]["objectAvailabilityDatas"].push_back(
        {{"mode", std::move(modes)}, {"objects", objects}});
  }

  Vec3 Landing(const Mark& pad) {
    const std::vector<Mark>& places = m_plan.marks['j'];
    if (places.empty()) throw std::invalid_argument(pad.place + ": the jump pad has nowhere to land; draw a j");
    Vec3 best = places[0].position;
    for (const Mark& place : places)
      if (glm::distance(place.position, pad.position) < glm::distance(best, pad.position)) best = place.position;
    return best;
  }

  // Works out at many places how much light comes from above and from below. People are lit by that.
  void AddProbes() {
    Json places = Json::array(), coefficients = Json::array(), shadows = Json::array();
    const float halfWidth = float(m_plan.Columns()) * CellSize / 2, halfDepth = float(m_plan.Rows()) * CellSize / 2;
    for (float x = -halfWidth + ProbeDistance / 2; x < halfWidth; x += ProbeDistance) {
      for (float z = -halfDepth + ProbeDistance / 2; z < halfDepth; z += ProbeDistance) {
        const float ground = m_plan.GroundAt(x, z);
        if (ground >= WallTop) continue;
        for (const float height : ProbeHeights) {
          const Vec3 place(x, ground + height, z);
          const float share = SkyShare(m_plan, place, {0, 1, 0});
          const engine::LightProbe probe =
              engine::LightProbe::Between(engine::Lerp({0, 0, 0}, m_style.sky, share), m_style.ground);
          places.push_back(ToList(place));
          for (const auto& channel : probe.c) std::ranges::copy(channel, std::back_inserter(coefficients));
          shadows.push_back(std::round(share * 100) / 100);
        }
      }
    }
    m_product.Asset("Maps/" + m_name + "_Probes", "ProbeSet",
                    {{"places", std::move(places)}, {"coefficients", std::move(coefficients)}});
    m_product.Asset("Maps/" + m_name + "_Shadows", "ShadowProbesAsset", {{"shadowProbe", std::move(shadows)}});
  }

  std::string m_path, m_name, m_scene;
  Plan m_plan;
  MapStyle m_style;
  const Catalogue& m_catalogue;
  Product& m_product;
  Hull m_hull;
  Json m_components, m_children = Json::array(), m_spawns = Json::array();
  int m_nextId = FirstNetId;
};

}  // namespace

void MakeMap(const Source& source, const Catalogue& catalogue, Product& product) {
  const Json text = ReadJson(source, product);
  if (!text.is_null()) MapMaker(source, text, catalogue, product).Make();
}

}  // namespace make
