/*
 * Resolves the channels of clips to living objects and fields, and carries their values as Vec4
 * between clips and scene. Pose::Bind turns tracks into indices into the shared `parts`, so clips
 * that move the same thing add to the same sum in PoseMix. A mix starts with Clear for the number
 * of parts, then takes one Add per clip. Its means may be shorter than unit quaternions, which
 * PosePart::Write makes good.
 */
#include "engine/animation/animator/Pose.h"

#include "engine/core/Branch.h"

#include <algorithm>

namespace engine {

Ref<SceneObject> FindBelow(SceneObject& root, std::string_view nameOrPath) {
  if (nameOrPath.empty()) return root;
  if (nameOrPath.find('/') != nameOrPath.npos) return root.FindChild(nameOrPath);
  // The root's own name isn't compared; the first child whose branch has a match wins.
  for (SceneObject* child : root.Children()) {
    if (SceneObject* found = Branch::Find(*child, nameOrPath)) return found;
  }
  return nullptr;
}

Vec4 Mix(Vec4 from, Vec4 to, float share, bool isTurn) {
  // A quaternion and its negative are the same rotation. Halfway from (0, 0, 0, 1) to (0, 0, 0,
  // -1) would be all zeros; with the sign turned it stays (0, 0, 0, 1).
  if (isTurn && glm::dot(from, to) < 0) to = -to;
  return from + (to - from) * share;
}

std::optional<PosePart> PosePart::Find(SceneObject& root, const AnimationClip::Channel& channel) {
  PosePart part;
  part.m_object = FindBelow(root, channel.object);
  if (!part.m_object) return {};
  if (channel.what == "position") return part;
  part.m_kind = channel.what == "rotation" ? Kind::Rotation : channel.what == "scale" ? Kind::Scale : Kind::Field;
  if (part.m_kind != Kind::Field) return part;

  // Splits at the first dot: "Lamp.range" means the field "range" of the component "Lamp". The
  // first component of that name decides, even if its field turns out unusable.
  const std::size_t dot = channel.what.find('.');
  if (dot == channel.what.npos) return {};
  part.m_field = channel.what.substr(dot + 1);
  for (Component* component : part.m_object->Components()) {
    if (NameOf(*component) != std::string_view(channel.what).substr(0, dot)) continue;
    const std::optional<Numbers> numbers = FindNumbers(*component, part.m_field);
    if (!numbers) return {};
    part.m_component = component;
    part.m_numbers = *numbers;
    return part;
  }
  return {};
}

// m_numbers is left out, since it follows from the component and the field.
bool PosePart::operator==(const PosePart& other) const {
  return m_kind == other.m_kind && m_object == other.m_object && m_component == other.m_component &&
         m_field == other.m_field;
}

Vec4 PosePart::Read() const {
  const SceneObject* object = m_object.Get();
  if (!object) return Vec4(0);
  switch (m_kind) {
    case Kind::Position: return Vec4(object->LocalPosition(), 0);
    case Kind::Scale: return Vec4(object->LocalScale(), 0);
    case Kind::Rotation: {
      const Quat turn = object->LocalRotation();
      return {turn.x, turn.y, turn.z, turn.w};
    }
    case Kind::Field: break;
  }
  Vec4 value{0};
  if (m_component) m_numbers.Get(&value[0]);
  return value;
}

void PosePart::Write(Vec4 value) {
  SceneObject* object = m_object.Get();
  if (!object) return;
  if (m_kind == Kind::Rotation) {
    // Has to come before the comparison below, which would otherwise see a change in every mean
    // that isn't of unit length. A sum near zero has no direction, so it becomes "no turn".
    const float length = glm::length(value);
    value = length > 1e-6f ? value / length : Vec4(0, 0, 0, 1);
  }
  // Writes only what changes: else a resting screen would be laid out anew, and a resting rig would get new bounds.
  if (Read() == value) return;
  switch (m_kind) {
    case Kind::Position: return object->SetLocalPosition(Vec3(value));
    case Kind::Scale: return object->SetLocalScale(Vec3(value));
    case Kind::Rotation: return object->SetLocalRotation(Quat(value.w, value.x, value.y, value.z));
    case Kind::Field: break;
  }
  if (m_component) m_numbers.Set(&value[0]);
}

Pose::Clip Pose::Bind(SceneObject& root, Ref<AnimationClip> clip, std::vector<std::string>& missing) {
  Clip bound{clip, {}};
  if (!clip) return bound;
  for (std::size_t i = 0; i < clip->tracks.size(); ++i) {
    if (clip->tracks[i].IsEmpty()) continue;
    const AnimationClip::Channel& channel = clip->channels[i];
    const std::optional<PosePart> part = PosePart::Find(root, channel);
    if (!part) {
      missing.push_back(channel.object + " " + channel.what);
      continue;
    }
    const auto known = std::ranges::find(parts, *part);
    // The index is taken before the part is added: for a new part, `known` is the end, so with 3
    // parts it gets index 3, just where push_back puts it.
    bound.parts.push_back({static_cast<int>(known - parts.begin()), static_cast<int>(i)});
    if (known == parts.end()) parts.push_back(*part);
  }
  return bound;
}

void PoseMix::Clear(std::size_t parts) {
  m_sums.assign(parts, Vec4(0));
  m_weights.assign(parts, 0);
}

void PoseMix::Add(const Pose& pose, const Pose::Clip& clip, float share, float weight) {
  const AnimationClip* source = clip.clip.Get();
  if (!source || weight <= 0) return;
  const float time = share * source->length;
  for (const Pose::Clip::Part& part : clip.parts) {
    Vec4 value = source->tracks[part.track].At(time);
    // The first value meets a sum of zeros, so its sign stays; later ones are turned to the side
    // of the sum, lest equal rotations cancel out.
    if (pose.parts[part.part].IsTurn() && glm::dot(m_sums[part.part], value) < 0) value = -value;
    m_sums[part.part] += value * weight;
    m_weights[part.part] += weight;
  }
}

}  // namespace engine
