// Poses and clips of people.
#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "content/make/Shape.h"

namespace make {

struct BoneTurn {
  engine::Vec3 degrees{0};
  engine::Vec3 shift{0};              // away from its place at rest
  std::optional<engine::Quat> exact;  // in place of the degrees

  engine::Quat Turn() const { return exact ? *exact : engine::FromEuler(degrees); }
};
using Pose = std::map<std::string, BoneTurn>;

struct Moment {
  float time;
  Pose pose;
};

class Poses {
 public:
  // Changes a pose before others are made like it.
  using Change = std::function<void(const std::string& name, Pose&)>;
  explicit Poses(const Catalogue&, const Change& change = {});
  // "stride", "stride~" for its mirror image, or "stride~legs": the arms keep what they hold. Unknown: throws.
  Pose Find(std::string_view name) const;

 private:
  std::map<std::string, Pose, std::less<>> m_poses;
};

// What moves a bone from rest into the pose.
engine::Mat4 BoneMatrix(const std::vector<Bone>& skeleton, const Pose&, const std::string& bone);

// The clip that a .clip file describes.
Json PoseClip(const Json& text, const Poses&, const std::vector<Bone>& skeleton);

}  // namespace make
