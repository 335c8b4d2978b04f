#include "content/make/Shape.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace make {

using engine::Mat4;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float SmallestCoarsePart = 0.05f, LargestFeature = 0.1f;  // metres; features: brows and the like

using Ring = std::vector<Vec3>;

// A rectangle with its corners cut off, at one height.
Ring CutRectangle(float halfX, float halfZ, float cut, float y) {
  if (cut <= 0) return {{halfX, y, -halfZ}, {halfX, y, halfZ}, {-halfX, y, halfZ}, {-halfX, y, -halfZ}};
  const float x = halfX - cut, z = halfZ - cut;
  return {{x, y, -halfZ}, {halfX, y, -z}, {halfX, y, z},   {x, y, halfZ},
          {-x, y, halfZ}, {-halfX, y, z}, {-halfX, y, -z}, {-x, y, -halfZ}};
}

// The rings of a box, from the bottom upwards. `top` is the share of width and depth that is left at the top.
std::vector<Ring> BoxRings(Vec3 size, Vec2 top, float cut) {
  const Vec3 half = size / 2.f;
  cut = std::min({cut, half.x * 0.8f, half.y * 0.8f, half.z * 0.8f});
  const auto ring = [&](float y, float inset) {
    const float share = (y + half.y) / size.y;
    const float x = half.x * (1 + (top.x - 1) * share) - inset, z = half.z * (1 + (top.y - 1) * share) - inset;
    return CutRectangle(x, z, std::min({cut, x * 0.8f, z * 0.8f}), y);
  };
  if (cut <= 0) return {ring(-half.y, 0), ring(half.y, 0)};
  const float inset = cut * 0.7f;
  return {ring(-half.y, inset), ring(-half.y + inset, 0), ring(half.y - inset, 0), ring(half.y, inset)};
}

std::vector<Ring> TubeRings(float bottom, float top, float length, int sides) {
  const auto ring = [&](float radius, float y) {
    Ring points;
    for (int i = 0; i < sides; i++) {
      const float angle = (float(i) + 0.5f) * 2 * std::numbers::pi_v<float> / float(sides);
      points.push_back({std::cos(angle) * radius, y, std::sin(angle) * radius});
    }
    return points;
  };
  return {ring(bottom, -length / 2), ring(top, length / 2)};
}

struct Skin {
  std::uint32_t rgba = 0, bone = 0;
  float glow = 0, hasNoOutline = 0;
};

// Closes the rings to a solid. Triangles run clockwise seen from outside, also when `place` mirrors.
void AddSolid(const std::vector<Ring>& rings, const Mat4& place, const Skin& skin, engine::MeshData& mesh) {
  const auto first = std::uint32_t(mesh.vertices.size());
  const auto sides = std::uint32_t(rings[0].size());
  for (const Ring& ring : rings)
    for (const Vec3 point : ring)
      mesh.vertices.push_back({.position = Vec3(place * engine::Vec4(point, 1)),
                               .rgba = skin.rgba,
                               .bone = skin.bone,
                               .uv = {skin.glow, skin.hasNoOutline}});

  const bool mirrored = glm::determinant(glm::mat3(place)) < 0;
  const auto triangle = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    if (mirrored) std::swap(b, c);
    mesh.indices.insert(mesh.indices.end(), {first + a, first + b, first + c});
  };
  for (std::uint32_t level = 0; level + 1 < rings.size(); level++) {
    for (std::uint32_t i = 0; i < sides; i++) {
      const std::uint32_t low = level * sides + i, next = level * sides + (i + 1) % sides;
      triangle(low, low + sides, next + sides);
      triangle(low, next + sides, next);
    }
  }
  const std::uint32_t top = (std::uint32_t(rings.size()) - 1) * sides;
  for (std::uint32_t i = 1; i + 1 < sides; i++) {
    triangle(0, i, i + 1);
    triangle(top, top + i + 1, top + i);
  }
}

bool IsArm(const std::string& bone) {
  return bone.starts_with("Arm") || bone.starts_with("Forearm") || bone.starts_with("Hand");
}

class Builder {
 public:
  Builder(const std::string& where, const Catalogue& catalogue, Product& faults, const ShapeWish& wish)
      : m_where(where), m_catalogue(catalogue), m_faults(faults), m_wish(wish), m_skeleton(catalogue.skeleton) {}

  void AddBone(const std::string& name, Vec3 at) {
    m_skeleton.push_back({name, "Neck", at});
    m_shape.hanging.push_back({name, "Neck", (at - JointAt(m_skeleton, "Neck")) * m_wish.scale});
  }

  void Add(const Json& part) {
    m_part++;
    const std::string bone = part.value("bone", "");
    const std::string moves = part.value("moves", "");
    if (!moves.empty()) m_shape.moving.insert(moves);
    const std::string sex = part.value("sex", "");
    if (!sex.empty() && (sex == "women") != m_wish.woman) return;
    const bool isForOthers = m_wish.onlyArms && (!IsArm(bone) || !part.value("own", true));
    if (isForOthers || (!m_wish.onlyArms && part.value("own", false)) || moves != m_wish.moving.value_or(moves)) return;
    const std::vector<Ring> rings = Rings(part);
    if (rings.empty() || (m_wish.detail == Detail::Coarse && Size(rings) < SmallestCoarsePart)) return;

    Mat4 place = glm::scale(Mat4(1), Vec3(m_wish.scale));
    place = glm::translate(place, part.contains("at") ? ToVec3(part["at"]) : Vec3(0));
    if (part.contains("turn")) place = place * glm::mat4_cast(engine::FromEuler(ToVec3(part["turn"])));
    const auto add = [&](const Mat4& at, const std::string& to) {
      Skin skin = SkinOf(part, to);
      skin.hasNoOutline = to == "Head" && Size(rings) < LargestFeature;  // or brows would look like glasses
      AddSolid(rings, at, skin, m_shape.mesh);
    };
    add(place, bone);
    if (part.value("pair", false)) add(glm::scale(Mat4(1), Vec3(-1, 1, 1)) * place, OtherSide(bone));
  }

  Shape Finish(const Json& text) {
    if (text.contains("view")) m_shape.view = ToVec3(text["view"]);
    const Json points = text.value("points", Json::object());
    for (const auto& [name, point] : points.items()) m_shape.points[name] = ToVec3(point) * m_wish.scale;
    m_shape.mesh.SmoothNormals();
    m_shape.mesh.FitBounds();
    return std::move(m_shape);
  }

 private:
  void Fault(const std::string& what) { m_faults.Fault(m_where + ": part " + std::to_string(m_part), what); }

  std::vector<Ring> Rings(const Json& part) {
    // Heads stay as they are: hair would grow through hats.
    const bool isCoarse = m_wish.detail == Detail::Coarse && part.value("bone", "") != "Head";
    const float cut = isCoarse ? 0 : part.value("cut", 0.f);
    if (part.contains("box")) {
      const Vec2 top =
          part.contains("top") ? Vec2(part["top"].at(0).get<float>(), part["top"].at(1).get<float>()) : Vec2(1);
      return BoxRings(ToVec3(part["box"]), top, cut);
    }
    if (part.contains("tube")) {
      const Vec3 tube = ToVec3(part["tube"]);
      return TubeRings(tube.x, tube.y, tube.z, part.value("sides", isCoarse ? 5 : 8));
    }
    Fault("is neither a box nor a tube");
    return {};
  }

  static float Size(const std::vector<Ring>& rings) {
    float reach = 0;
    for (const Ring& ring : rings)
      for (const Vec3 point : ring) reach = std::max(reach, glm::length(point));
    return 2 * reach;
  }

  Skin SkinOf(const Json& part, const std::string& bone) {
    const std::string color = part.value("colour", "");
    const auto known = m_catalogue.FindColor(color);
    if (!known) Fault("there is no colour '" + color + "'");
    engine::Color paint = known.value_or(engine::Color());
    paint.a = part.value("paint", false) ? 1 : 0;
    return {engine::ToRgba(paint), bone.empty() ? 0 : BoneIndex(bone), part.value("glow", false) ? 1.f : 0.f};
  }

  std::uint32_t BoneIndex(const std::string& name) {
    auto& used = m_shape.mesh.bones;
    const auto known = std::ranges::find(used, name, &engine::MeshBone::name);
    if (known != used.end()) return std::uint32_t(known - used.begin());
    const Bone* bone = FindBone(m_skeleton, name);
    if (!bone) {
      Fault("there is no bone '" + name + "'");
      return 0;
    }
    used.push_back({name, bone->position * m_wish.scale});
    return std::uint32_t(used.size()) - 1;
  }

  const std::string& m_where;
  const Catalogue& m_catalogue;
  Product& m_faults;
  ShapeWish m_wish;
  std::vector<Bone> m_skeleton;
  Shape m_shape;
  int m_part = 0;
};

}  // namespace

const Bone* FindBone(const std::vector<Bone>& skeleton, const std::string& name) {
  const auto found = std::ranges::find(skeleton, name, &Bone::name);
  return found == skeleton.end() ? nullptr : &*found;
}

Vec3 JointAt(const std::vector<Bone>& skeleton, const std::string& name) {
  if (const Bone* bone = FindBone(skeleton, name)) return bone->position;
  throw std::runtime_error("motion/human.skeleton has no bone '" + name + "'");
}

std::string OtherSide(std::string bone) {
  if (bone.ends_with('L'))
    bone.back() = 'R';
  else if (bone.ends_with('R'))
    bone.back() = 'L';
  return bone;
}

Vec3 PointOf(const Points& points, const std::string& name) {
  const auto found = points.find(name);
  return found == points.end() ? Vec3(0) : found->second;
}

Shape BuildShape(const std::string& path, const Catalogue& catalogue, Product& faults, const ShapeWish& wish) {
  const Json text = catalogue.Read(path, faults);
  if (text.is_null()) return {};
  Builder builder(path, catalogue, faults, wish);
  const Json hanging = text.value("hangs", Json::object());
  for (const auto& [name, place] : hanging.items()) builder.AddBone(name, ToVec3(place));
  for (const Json& part : text.at("parts")) builder.Add(part);
  return builder.Finish(text);
}

}  // namespace make
