// Things made of blocks and tubes.
#pragma once
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "content/make/Catalogue.h"
#include "engine/render/Mesh.h"

namespace make {

struct Bone {
  std::string name, parent;
  engine::Vec3 position{0};  // of its joint, in the model's space
};

// The bones of people, from the ground upwards: parents first.
std::vector<Bone> ReadSkeleton(const Catalogue&);
engine::Vec3 JointAt(const std::vector<Bone>& skeleton, const std::string& name);  // no such bone: throws
std::string OtherSide(std::string bone);  // names end in L or R; those in the middle have no other side

enum class Detail { Full, Coarse };

struct ShapeWish {
  Detail detail = Detail::Full;
  float scale = 1;
  bool woman = false;                 // leaves out what only men have, or the other way round
  bool onlyArms = false;              // what one sees of oneself
  std::optional<std::string> moving;  // only what "moves" under this name; "": only what stays
};

struct Shape {
  engine::MeshData mesh;
  std::map<std::string, engine::Vec3> points;  // "muzzle", "grip"
  std::vector<Bone> hanging;                   // bones of its own, as seen from the neck
  std::set<std::string> moving;                // names of what a gun's clips may move: "clip", "slide"
};

// Slips in the text become faults that name the part.
Shape BuildShape(const Json& text, const std::string& where, const Catalogue&, Product& faults, const ShapeWish& = {});

}  // namespace make
