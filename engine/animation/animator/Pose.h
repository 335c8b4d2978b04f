#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"

namespace engine {

// One thing that clips move: a part of an object's local pose, or a field of a component. Its value is one to four
// numbers; a rotation is a quaternion's x, y, z, w.
class PosePart {
 public:
  static std::optional<PosePart> Find(SceneObject& root, const AnimationClip::Channel& channel);

  bool IsTurn() const { return m_kind == Kind::Rotation; }
  Ref<SceneObject> Object() const { return m_object; }
  Vec4 Read() const;
  void Write(Vec4 value);  // does nothing when the part has that value, or no longer exists
  bool operator==(const PosePart&) const;

 private:
  enum class Kind { Position, Rotation, Scale, Field };

  Kind m_kind = Kind::Position;
  Ref<SceneObject> m_object;
  Ref<Component> m_component;  // null unless the part is a field
  std::string m_field;
  Numbers m_numbers;
};

// A child anywhere below, inactive ones too; the root itself for "". A name with slashes is a path.
Ref<SceneObject> FindBelow(SceneObject& root, std::string_view nameOrPath);

// Mixes two values of a part; turns go the short way round.
Vec4 Mix(Vec4 from, Vec4 to, float share, bool isTurn);

// All parts that clips move below one object. Each clip refers to them by index.
class Pose {
 public:
  struct Clip {
    Ref<AnimationClip> clip;
    struct Part {
      int part, track;
    };
    std::vector<Part> parts;
  };

  std::vector<PosePart> parts;

  // Adds the clip's parts that no earlier clip moves. Channels whose object or field is missing go into `missing`.
  Clip Bind(SceneObject& root, Ref<AnimationClip> clip, std::vector<std::string>& missing);
};

// The weighted mean of several clips.
class PoseMix {
 public:
  void Clear(std::size_t parts);
  void Add(const Pose& pose, const Pose::Clip& clip, float share, float weight);  // share: place in the clip, 0 to 1

  float Weight(std::size_t part) const { return m_weights[part]; }
  Vec4 Value(std::size_t part) const { return m_sums[part] / m_weights[part]; }

 private:
  std::vector<Vec4> m_sums;
  std::vector<float> m_weights;
};

}  // namespace engine
