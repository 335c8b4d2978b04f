#include "content/make/Motion.h"

#include <algorithm>
#include <set>

#include "content/make/Kinds.h"
#include "content/make/Steps.h"

namespace make {

using engine::Mat4;
using engine::Vec3;

namespace {

bool IsBelowWaist(const std::string& bone) {
  return bone == "Pelvis" || bone.starts_with("Thigh") || bone.starts_with("Shin") || bone.starts_with("Foot");
}

BoneTurn Mirrored(const BoneTurn& turn) {
  BoneTurn other{turn.degrees * Vec3(1, -1, -1), turn.shift * Vec3(-1, 1, 1), turn.exact};
  if (other.exact) other.exact = engine::Quat(turn.exact->w, turn.exact->x, -turn.exact->y, -turn.exact->z);
  return other;
}

// Left and right exchanged, for all of the body or only for the legs.
Pose Mirrored(const Pose& pose, bool onlyLegs) {
  Pose other;
  for (const auto& [bone, turn] : pose) {
    if (onlyLegs && !IsBelowWaist(bone))
      other[bone] = turn;
    else
      other[OtherSide(bone)] = Mirrored(turn);
  }
  return other;
}

Vec3 LocalPlace(const std::vector<Bone>& skeleton, const Bone& bone) {
  const Bone* parent = FindBone(skeleton, bone.parent);
  return bone.position - (parent ? parent->position : Vec3(0));
}

Json SkeletonObject(const std::vector<Bone>& skeleton, const Bone& bone) {
  Json object{{"name", bone.name}, {"tag", "Bone"}, {"position", ToList(LocalPlace(skeleton, bone))}};
  for (const Bone& child : skeleton)
    if (child.parent == bone.name) object["children"].push_back(SkeletonObject(skeleton, child));
  return object;
}

Json Numbers(engine::Quat turn) {
  Json list = Json::array();
  for (const float number : {turn.x, turn.y, turn.z, turn.w}) list.push_back(Rounded(number));
  return list;
}

// Drops keys between which nothing moves. Clips must be small, since they are loaded while a battle goes on.
Json WithoutRepeats(const Json& keys) {
  const auto isSame = [&](std::size_t a, std::size_t b) {
    return std::equal(keys[a].begin() + 1, keys[a].end(), keys[b].begin() + 1, keys[b].end());
  };
  Json fewer = Json::array({keys.front()});
  for (std::size_t i = 1; i < keys.size(); ++i) {
    if (!isSame(i, i - 1) || (i + 1 < keys.size() && !isSame(i, i + 1))) fewer.push_back(keys[i]);
  }
  return fewer;
}

// One channel for each bone that any of the poses moves.
Json Channels(const std::vector<Moment>& moments, const std::vector<Bone>& skeleton) {
  std::set<std::string> turned, shifted;
  for (const Moment& moment : moments) {
    for (const auto& [bone, turn] : moment.pose) {
      turned.insert(bone);
      if (turn.shift != Vec3(0)) shifted.insert(bone);
    }
  }
  Json channels = Json::array();
  const auto add = [&](const std::string& bone, const char* what, auto valueOf) {
    Json keys = Json::array();
    for (const Moment& moment : moments) {
      const auto found = moment.pose.find(bone);
      Json key = valueOf(found == moment.pose.end() ? BoneTurn{} : found->second);
      key.insert(key.begin(), Rounded(moment.time));
      keys.push_back(std::move(key));
    }
    channels.push_back({bone, what, WithoutRepeats(keys)});
  };
  const auto isExact = [&](const std::string& bone) {
    return std::ranges::any_of(moments, [&](const Moment& moment) {
      const auto found = moment.pose.find(bone);
      return found != moment.pose.end() && found->second.exact;
    });
  };
  for (const std::string& bone : turned) {
    if (isExact(bone)) {
      add(bone, "rotation", [](const BoneTurn& turn) { return Numbers(turn.Turn()); });
    } else {
      add(bone, "rotation", [](const BoneTurn& turn) { return ToList(turn.degrees); });
    }
  }
  for (const std::string& bone : shifted) {
    const Vec3 rest = LocalPlace(skeleton, *FindBone(skeleton, bone));
    add(bone, "position", [rest](const BoneTurn& turn) { return ToList(rest + turn.shift); });
  }
  return channels;
}

// Replaces the legs' few keys by steps that keep to the ground.
void SetSteps(Json& channels, const std::vector<Moment>& moments, const Json& speed,
              const std::vector<Bone>& skeleton) {
  const engine::Vec2 metresASecond(speed.at(0).get<float>(), speed.at(1).get<float>());
  for (Json& steps : Channels(StepsOnGround(moments, metresASecond, skeleton), skeleton)) {
    steps.push_back(true);  // straight from key to key
    *std::ranges::find(channels, steps[0], [](const Json& channel) { return channel[0]; }) = steps;
  }
}

}  // namespace

Poses::Poses(const Catalogue& catalogue, const Change& change) {
  const Source* source = catalogue.Find("motion/poses.json");
  if (!source) throw std::runtime_error("motion/poses.json is missing");
  const Json text = Json::parse(source->text);
  for (const auto& [name, bones] : text.items()) {
    Pose& pose = m_poses[name];
    if (bones.contains("like")) pose = Find(bones["like"].get<std::string>());  // a pose that stands above in the file
    for (const auto& [bone, turn] : bones.items()) {
      if (bone == "like") continue;
      const bool shift = bone.ends_with(".at");
      const std::string which = shift ? bone.substr(0, bone.size() - 3) : bone;
      if (!FindBone(catalogue.skeleton, which))
        throw std::runtime_error("motion/poses.json: " + name + ": there is no bone '" + which + "'");
      (shift ? pose[which].shift : pose[which].degrees) = ToVec3(turn);
      if (!shift) pose[which].exact.reset();
    }
    if (change) change(name, pose);
  }
}

Pose Poses::Find(std::string_view text) const {
  const std::size_t mirror = text.find('~');
  const auto found = m_poses.find(text.substr(0, mirror));
  if (found == m_poses.end()) throw std::invalid_argument("there is no pose '" + std::string(text) + "'");
  return mirror == text.npos ? found->second : Mirrored(found->second, text.substr(mirror) == "~legs");
}

Mat4 BoneMatrix(const std::vector<Bone>& skeleton, const Pose& pose, const std::string& name) {
  const Bone* bone = FindBone(skeleton, name);
  if (!bone) return Mat4(1);
  const auto found = pose.find(name);
  const BoneTurn turn = found == pose.end() ? BoneTurn{} : found->second;
  Mat4 local = glm::translate(Mat4(1), bone->position + turn.shift) * glm::mat4_cast(turn.Turn());
  local = glm::translate(local, -bone->position);
  return BoneMatrix(skeleton, pose, bone->parent) * local;
}

void MakeSkeleton(const Source&, const Catalogue& catalogue, Product& product) {
  for (const char* name : {"SkeletonM", "SkeletonF"}) {
    const Json object{{"name", name},
                      {"components", {{"Skeleton", {{"bonesDiff", Json::array()}}}}},
                      {"children", {SkeletonObject(catalogue.skeleton, catalogue.skeleton.at(0))}}};
    product.Resource("People/" + std::string(name) + ".prefab", WriteJson(object));
  }
}

Json PoseClip(const Json& text, const Poses& poses, const std::vector<Bone>& skeleton) {
  std::vector<Moment> moments;
  for (const Json& key : text.at("keys"))
    moments.push_back({key.at(0).get<float>(), poses.Find(key.at(1).get<std::string>())});
  const float length = text.at("length");
  if (text.value("loop", false)) moments.push_back({length, moments.at(0).pose});

  Json clip{{"length", length}};
  for (const char* key : {"loop", "move", "turn", "calls"})
    if (text.contains(key)) clip[key] = text[key];
  clip["channels"] = Channels(moments, skeleton);
  if (text.contains("ground")) SetSteps(clip["channels"], moments, text["ground"], skeleton);
  return clip;
}

void MakeClip(const Source& source, const Catalogue& catalogue, Product& product) {
  const Json text = ReadJson(source, product);
  if (text.is_null()) return;
  const Json clip = PoseClip(text, Poses(catalogue), catalogue.skeleton);
  const std::string_view path = std::string_view(source.path).substr(std::string_view("motion/").size());
  product.Resource("Motion/" + std::string(path.substr(0, path.rfind('.'))) + ".anim", WriteJson(clip));
}

}  // namespace make
