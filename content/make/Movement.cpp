#include "content/make/Movement.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace make {

using engine::Quat;
using engine::Vec3;

namespace {

// How "Weapon" hangs on the hand in People/FirstPerson.
const Place GunInHand{{0, -0.045f, 0.015f}, engine::FromEuler({64.1f, 120.9f, 123.6f})};
constexpr Vec3 Palm(0, -0.05f, 0.01f);  // seen from the wrist

MoveKey operator*(const MoveKey& key, float share) { return {key.time, key.at * share, key.turn * share}; }
MoveKey operator+(const MoveKey& a, const MoveKey& b) { return {a.time, a.at + b.at, a.turn + b.turn}; }

// "[0.2, [0, -0.01, 0], [3, 0, 0]]": time, way, turn. What is left out is 0.
std::vector<MoveKey> ReadKeys(const Json& list) {
  std::vector<MoveKey> keys;
  for (const Json& key : list)
    keys.push_back({.time = key.at(0),
                    .at = key.size() > 1 ? ToVec3(key[1]) : Vec3(0),
                    .turn = key.size() > 2 ? ToVec3(key[2]) : Vec3(0)});
  return keys;
}

struct Stop {
  float time;
  std::string where;
};

// The two keys around `time`, and where it lies between them, 0 to 1.
template <class Keys> auto Around(const Keys& keys, float time) {
  const auto next = std::ranges::find_if(keys, [time](const auto& key) { return key.time > time; });
  if (next == keys.begin()) return std::tuple(next, next, 0.f);
  const auto last = std::prev(next);
  if (next == keys.end()) return std::tuple(last, last, 0.f);
  return std::tuple(last, next, (time - last->time) / (next->time - last->time));
}

MoveKey At(const std::vector<MoveKey>& keys, float time) {
  if (keys.empty()) return {};
  const auto [from, to, share] = Around(keys, time);
  return *from * (1 - share) + *to * share;
}

MoveKey EasedAt(const std::vector<MoveKey>& keys, float time) {
  const auto [from, to, share] = Around(keys, time);
  return *from * (1 - Eased(share)) + *to * Eased(share);
}

// The gun follows the `wanted` movement like a weight on a spring: late, and a little too far.
std::vector<MoveKey> Swung(const std::vector<MoveKey>& wanted, float length, bool loop, float swingsPerSecond) {
  constexpr int StepsInFrame = 8;
  constexpr float Damping = 0.62f;
  const int frames = std::max(int(std::round(length * Movement::FramesPerSecond)), 1);
  const float dt = length / float(frames * StepsInFrame), speed = swingsPerSecond * 2 * std::numbers::pi_v<float>;
  MoveKey place = EasedAt(wanted, 0), velocity;
  std::vector<MoveKey> swung;
  // Goes through a loop twice, and keeps the second round: that begins with the swing which the first one has left.
  for (int round = loop ? 0 : 1; round < 2; ++round) {
    swung.clear();
    for (int step = 0; step <= frames * StepsInFrame; ++step) {
      const MoveKey target = EasedAt(wanted, float(step) * dt);
      if (swingsPerSecond == 0) place = target;
      place.time = float(step) * dt;
      if (step % StepsInFrame == 0) swung.push_back(place);
      velocity = velocity + ((target + place * -1) * speed + velocity * (-2 * Damping)) * (speed * dt);
      place = place + velocity * dt;
    }
  }
  if (loop) swung.back() = {length, swung.front().at, swung.front().turn};
  return swung;
}

}  // namespace

Movement::Movement(const Json& style, const Json& clip, const Points& points)
    : length(clip.at("length")), m_style(style), m_clip(clip), m_points(points) {
  m_home = {ToVec3(style.at("home")) + PointOf(m_points, "held"), engine::FromEuler(ToVec3(style.at("turn")))};
  if (clip.value("aimed", false)) m_home = {PointOf(m_points, "grip") - PointOf(m_points, "sight")};
  m_gun = Swung(ReadKeys(clip.at("keys")), length, clip.value("loop", false),
                clip.value("swings", style.at("swings").get<float>()));
}

Place Movement::Gun(float time) const {
  const MoveKey key = At(m_gun, time);
  return {m_home.at + key.at, engine::FromEuler(key.turn) * m_home.turn};
}

Place Movement::Wrist(Side side, float time) const {
  const bool isLeft = side == Side::Left;
  std::vector<Stop> stops;
  const Json list = m_clip.value(isLeft ? "left" : "right", Json::array({{0, isLeft ? "hand" : "grip"}}));
  for (const Json& stop : list) stops.push_back({stop.at(0), stop.at(1)});
  const auto [from, to, share] = Around(stops, time);
  return Between(Hold(side, from->where, time), Hold(side, to->where, time), Eased(share));
}

Place Movement::Part(const std::string& name, float time) const {
  const Place rest{PointOf(m_points, name)};
  if (!IsCarried(name, time)) {
    const MoveKey key = At(ReadKeys(m_clip.value("parts", Json::object()).value(name, Json::array())), time);
    return {rest.at + key.at, engine::FromEuler(key.turn)};
  }
  const Place taken = Gun(time).Inverse() * Hold(Side::Left, name, time);
  return Gun(time).Inverse() * Wrist(Side::Left, time) * taken.Inverse() * rest;
}

// "carries" lists times: at the first one the left hand takes the part, at the second it lets go, and so on.
bool Movement::IsCarried(const std::string& part, float time) const {
  const Json times = m_clip.value("carries", Json::object()).value(part, Json::array());
  const auto isPast = [time](const Json& each) { return time > each.get<float>(); };
  return std::ranges::count_if(times, isPast) % 2 == 1;
}

// The wrist of a hand that holds `name`: the palm lies on a point of the gun, or at a place before the eyes.
Place Movement::Hold(Side hand, const std::string& name, float time) const {
  if (name == "grip") return Gun(time) * GunInHand.Inverse();
  const Json& hold = m_style.at("holds").at(name);
  const Vec3 reach = glm::normalize(ToVec3(hold.at("reach")));
  const Vec3 palm = ToVec3(hold.at("palm")) * (hand == Side::Left ? 1.f : -1.f);
  const Vec3 side = glm::normalize(palm - reach * glm::dot(palm, reach));
  const Quat turn(glm::mat3(side, -reach, glm::cross(side, -reach)));
  Place wrist{ToVec3(hold.at("at")) - turn * Palm, turn};
  if (!hold.contains("on")) return wrist;
  wrist.at += PointOf(m_points, hold["on"]) - PointOf(m_points, "grip");
  if (hold.contains("rides")) wrist.at += Part(hold["rides"], time).at - PointOf(m_points, hold["rides"]);
  return Gun(time) * wrist;
}

}  // namespace make
