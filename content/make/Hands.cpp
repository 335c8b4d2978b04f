// .hands: how guns of one kind move before one's eyes. People write where the gun and the hands go; the arms follow.
#include <algorithm>
#include <cmath>
#include <set>

#include "content/make/Kinds.h"
#include "content/make/Motion.h"
#include "content/make/Movement.h"

namespace make {

using engine::Quat;
using engine::Vec3;

namespace {

// One's own eyes, above the rig's feet: People/FirstPerson hangs the rig that much below the camera.
constexpr Vec3 EyesAt(0, 1.82f, 0);
constexpr Vec3 OthersEyesAt(0, 1.62f, 0.1f);                              // eyes of another person, above the feet
const Place OnHand{{0, -0.06f, 0.03f}, engine::FromEuler({90, 0, 0})};    // how the gun hangs in People/Character
constexpr std::string_view Model = "S1_Rifle";                            // Motion/Hands names this gun's clips
const std::set<std::string> OfGuns{"Shot", "Draw", "Holster", "Reload"};  // clips that also move the gun's parts

// Leaves out keys that lie on the way between their neighbours anyway.
Json Thinned(const std::vector<std::vector<double>>& keys, double tolerance) {
  const auto isOnTheWay = [&](std::size_t from, std::size_t to) {
    for (std::size_t i = from + 1; i < to; ++i) {
      const double share = (keys[i][0] - keys[from][0]) / (keys[to][0] - keys[from][0]);
      for (std::size_t n = 1; n < keys[i].size(); ++n)
        if (std::abs(std::lerp(keys[from][n], keys[to][n], share) - keys[i][n]) > tolerance) return false;
    }
    return true;
  };
  Json thinned = Json::array({keys.front()});
  for (std::size_t last = 0, next = 1; next < keys.size(); ++next) {
    if (next + 1 < keys.size() && isOnTheWay(last, next + 1)) continue;
    thinned.push_back(keys[last = next]);
  }
  return thinned;
}

// Numbers over time, frame by frame.
class Track {
 public:
  void Add(float time, Vec3 v) { m_keys.push_back({Rounded(time), Rounded(v.x), Rounded(v.y), Rounded(v.z)}); }
  void Add(float time, Quat q) {
    if (!m_keys.empty() && glm::dot(q, m_last) < 0) q = -q;
    m_last = q;
    m_keys.push_back({Rounded(time), Rounded(q.x), Rounded(q.y), Rounded(q.z), Rounded(q.w)});
  }
  bool Moves() const {
    const auto isElsewhere = [this](const auto& key) {
      return !std::equal(key.begin() + 1, key.end(), m_keys[0].begin() + 1);
    };
    return std::ranges::any_of(m_keys, isElsewhere);
  }
  Json Channel(const std::string& object, const char* what) const {
    return {{"object", object}, {"what", what}, {"keys", Thinned(m_keys, 0.0015)}, {"straight", true}};
  }

 private:
  std::vector<std::vector<double>> m_keys;
  Quat m_last{1, 0, 0, 0};
};

void ForEachFrame(const Movement& movement, const auto& call) {
  const int frames = std::max(int(std::round(movement.length * Movement::FramesPerSecond)), 1);
  for (int i = 0; i <= frames; ++i) call(movement.length * float(i) / float(frames));
}

Json ArmChannels(const Movement& movement, const std::vector<Bone>& skeleton) {
  Json channels = Json::array();
  for (const Side side : {Side::Right, Side::Left}) {
    Track start, arm, forearm, hand;
    ForEachFrame(movement, [&](float time) {
      Place wrist = movement.Wrist(side, time);
      wrist.at += EyesAt;
      const ArmPose pose = ArmOf(skeleton, side, wrist);
      start.Add(time, pose.start);
      arm.Add(time, pose.arm);
      forearm.Add(time, pose.forearm);
      hand.Add(time, pose.hand);
    });
    const std::string end = side == Side::Right ? "R" : "L";
    channels.push_back(start.Channel("Arm" + end, "position"));
    channels.push_back(arm.Channel("Arm" + end, "rotation"));
    channels.push_back(forearm.Channel("Forearm" + end, "rotation"));
    channels.push_back(hand.Channel("Hand" + end, "rotation"));
  }
  if (!movement.LetsGo()) return channels;
  Track place, turn;  // of the gun, seen from the right wrist, which has let go of it
  ForEachFrame(movement, [&](float time) {
    const Place gun = movement.Wrist(Side::Right, time).Inverse() * movement.Gun(time);
    place.Add(time, gun.at);
    turn.Add(time, gun.turn);
  });
  channels.push_back(place.Channel("Weapon", "position"));
  channels.push_back(turn.Channel("Weapon", "rotation"));
  return channels;
}

Json PartChannels(const Movement& movement, const std::set<std::string>& parts) {
  Json channels = Json::array();
  for (const std::string& part : parts) {
    Track place, turn;
    ForEachFrame(movement, [&](float time) {
      place.Add(time, movement.Part(part, time).at);
      turn.Add(time, movement.Part(part, time).turn);
    });
    if (place.Moves()) channels.push_back(place.Channel(part + "Part", "position"));
    if (turn.Moves()) channels.push_back(turn.Channel(part + "Part", "rotation"));
  }
  return channels;
}

// The style of a kind of gun. A style that is "like" another takes over whatever it doesn't have itself.
Json ReadStyle(const std::string& name, const Catalogue& catalogue, Product& product) {
  Json style = catalogue.Read("motion/hands/" + name + ".hands", product);
  if (!style.contains("like")) return style;
  Json whole = ReadStyle(style["like"], catalogue, product);
  style.erase("like");
  whole.merge_patch(style);
  return whole;
}

class HandsMaker {
 public:
  HandsMaker(const Json& style, const Catalogue& catalogue, Product& product)
      : m_style(style), m_catalogue(catalogue), m_skeleton(catalogue.skeleton), m_product(product) {}

  // Makes clips and the animator for the arms of somebody who holds this gun: "Motion/Hands/S1_Rifle".
  void MakeArms(const std::string& name, const Points& points) {
    Json hands{{"base", "Motion/Hands"}};
    for (const auto& [clip, text] : m_style.at("clips").items()) {
      const std::string path = "Motion/Hands/" + name + "/" + clip;
      Save(path, text, "calls", ArmChannels(Movement(m_style, text, points), m_skeleton));
      if (name != Model) hands["exchange"]["Motion/Hands/" + std::string(Model) + "/" + clip] = path;
    }
    m_product.Resource("Motion/Hands/" + name + ".controller", WriteJson(hands));
  }

  // Makes clips and the animator for the gun's own moving parts: "Motion/Guns/S1_Rifle".
  void MakeGun(const std::string& name, const Shape& shape) {
    Json gun{{"base", "Motion/Weapon"}};
    for (const auto& [clip, text] : m_style.at("clips").items()) {
      if (!OfGuns.contains(clip)) continue;
      const Json channels = PartChannels(Movement(m_style, text, shape.points), shape.moving);
      if (channels.empty() && !text.contains("gunCalls")) continue;
      const std::string path = "Motion/Guns/" + name + "/" + clip;
      Save(path, text, "gunCalls", channels);
      gun["exchange"]["Motion/Weapon/" + clip] = path;
    }
    m_product.Resource("Motion/Guns/" + name + ".controller", WriteJson(gun));
  }

  // Makes how others see somebody who holds this gun: the clips of motion/body, with both arms changed so that they
  // hold it. In battles the animator "Motion/Body/S1_Rifle" plays them. Where a player only shows the gun,
  // "Motion/Preview/S1_Rifle" plays motion/lobby/Hero, changed in the same way.
  void MakeBody(const std::string& name, Points points) {
    points.erase("held");
    const Poses poses(m_catalogue, [&](const std::string& pose, Pose& into) { Hold(pose, points, into); });
    Json body{{"base", "Motion/Character"}}, shown{{"base", "Motion/Preview"}};
    const auto replace = [&](const Source& source, const std::string& folder, Json& into) {
      const std::string clip(source.Name()), made = "Motion/Body/" + name + "/" + clip;
      m_product.Resource(made + ".anim", WriteJson(PoseClip(ReadJson(source, m_product), poses, m_skeleton)));
      into["exchange"][folder + clip] = made;
    };
    for (const auto& [path, source] : m_catalogue.AllSources())
      if (source.IsBelow("motion/body/") && source.EndsWith(".clip")) replace(source, "Motion/body/", body);
    if (const Source* hero = m_catalogue.Find("motion/lobby/Hero.clip")) replace(*hero, "Motion/lobby/", shown);
    m_product.Resource("Motion/Body/" + name + ".controller", WriteJson(body));
    m_product.Resource("Motion/Preview/" + name + ".controller", WriteJson(shown));
  }

 private:
  void Save(const std::string& path, const Json& text, const char* calls, Json channels) {
    Json clip{{"length", text.at("length")}, {"loop", text.value("loop", false)}, {"channels", std::move(channels)}};
    if (text.contains(calls)) clip["calls"] = text[calls];
    m_product.Resource(path + ".anim", WriteJson(clip));
  }

  void Hold(const std::string& name, const Points& points, Pose& pose) const {
    const Json& places = m_style.at("body");
    if (!places.contains(name)) return;
    const Json& place = places[name];
    Json style = m_style;
    style["home"] = place.at(0);
    style["turn"] = place.at(1);
    const std::string left = place.size() > 2 ? place[2] : "hand";
    const Json still{{"length", 0}, {"swings", 0}, {"keys", {{0}}}, {"left", {{0, left}}}};
    const Movement held(style, still, points);
    Reach(Side::Right, held.Gun(0) * OnHand.Inverse(), name, pose);
    Reach(Side::Left, held.Wrist(Side::Left, 0), name, pose);
  }

  void Reach(Side side, Place wrist, const std::string& name, Pose& pose) const {
    const std::string end = side == Side::Left ? "L" : "R", bone = "Shoulder" + end;
    const Vec3 joint = JointAt(m_skeleton, bone);
    const engine::Mat4 posed = BoneMatrix(m_skeleton, pose, bone);
    wrist.at += OthersEyesAt;
    const Place shoulder{Vec3(posed * engine::Vec4(joint, 1)), glm::quat_cast(posed)};
    const ArmPose arm = ReachOf(m_skeleton, side, shoulder, wrist);
    constexpr float Stretched = 0.75f;  // metres that an arm reaches
    if (glm::distance(shoulder.at, wrist.at) > Stretched) throw std::invalid_argument("no arm reaches " + name);
    pose["Arm" + end].exact = arm.arm;
    pose["Forearm" + end].exact = arm.forearm;
    pose["Hand" + end].exact = arm.hand;
  }

  const Json& m_style;
  const Catalogue& m_catalogue;
  const std::vector<Bone>& m_skeleton;
  Product& m_product;
};

}  // namespace

void MakeHands(const Source& source, const Catalogue& catalogue, Product& product) {
  const Json style = ReadStyle(std::string(source.Name()), catalogue, product);
  if (style.is_null()) return;
  HandsMaker maker(style, catalogue, product);
  if (style.value("empty", false)) maker.MakeArms(std::string(source.Name()), {});
  for (const Weapon& weapon : catalogue.weapons) {
    if (weapon.hands != source.Name()) continue;
    const Shape shape = BuildShape("shapes/weapons/" + weapon.sid + ".shape", catalogue, product);
    maker.MakeArms(weapon.sid, shape.points);
    if (weapon.IsMelee()) continue;
    maker.MakeGun(weapon.sid, shape);
    maker.MakeBody(weapon.sid, shape.points);
  }
}

}  // namespace make
