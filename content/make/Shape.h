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

const Bone* FindBone(const std::vector<Bone>& skeleton, const std::string& name);
engine::Vec3 JointAt(const std::vector<Bone>& skeleton, const std::string& name);  // no such bone: throws
std::string OtherSide(std::string bone);  // names end in L or R; those in the middle have no other side

enum class Detail { Full, Coarse };

struct ShapeWish {
  Detail detail = Detail::Full;
  float scale = 1;
  bool woman = false;                 // leaves out what only men have; false: what only women have
  bool onlyArms = false;              // players see nothing else of themselves
  std::optional<std::string> moving;  // keeps only parts whose "moves" is this name; "": only parts without it
};

using Points = std::map<std::string, engine::Vec3>;            // "muzzle", "grip"
engine::Vec3 PointOf(const Points&, const std::string& name);  // no such point: the shape's origin

struct Shape {
  engine::MeshData mesh;
  Points points;
  std::vector<Bone> hanging;         // a helmet's loose bones, placed from the neck
  std::set<std::string> moving;      // names of what a gun's animations move: "clip", "slide"
  std::optional<engine::Vec3> view;  // from where its picture is taken
};

// Builds a file like "shapes/props/Crate.shape". Slips in its text become faults that name the part.
Shape BuildShape(const std::string& path, const Catalogue&, Product& faults, const ShapeWish& = {});

}  // namespace make
