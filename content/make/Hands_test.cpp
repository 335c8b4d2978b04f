#include <gtest/gtest.h>

#include "content/make/Arms.h"
#include "content/make/Build.h"
#include "content/make/Kinds.h"

namespace make {

namespace {

using engine::Quat;
using engine::Vec3;

const Json* FindObject(const Json& object, const std::string& name) {
  if (object.at("name") == name) return &object;
  const auto children = object.find("children");
  if (children == object.end()) return nullptr;
  for (const Json& child : *children)
    if (const Json* found = FindObject(child, name)) return found;
  return nullptr;
}

Json Start(const Json& clip, const std::string& bone, const char* what) {
  for (const Json& channel : clip.at("channels"))
    if (channel.at("object") == bone && channel.at("what") == what) return channel.at("keys").at(0);
  return {};
}

// Poses an arm as the animator does.
Place HandAtStart(const Json& clip, const std::vector<Bone>& skeleton, const std::string& side) {
  const Json start = Start(clip, "Arm" + side, "position");
  Place hand{JointAt(skeleton, "Shoulder" + side) + Vec3(start[1], start[2], start[3])};
  Vec3 last = JointAt(skeleton, "Arm" + side);
  for (const char* bone : {"Arm", "Forearm", "Hand"}) {
    const Vec3 joint = JointAt(skeleton, bone + side);
    const Json turn = Start(clip, bone + side, "rotation");
    hand = hand * Place{joint - last, Quat(turn[4], turn[1], turn[2], turn[3])};
    last = joint;
  }
  return hand;
}

// The gun hangs on the right hand in People/FirstPerson, and the clips are made for how it hangs there.
TEST(Hands, HoldTheGunWhereItsStyleSays) {
  const Sources sources = ReadSources("content");
  Product product;
  const Catalogue catalogue(sources, product);
  const Source& style = sources.at("motion/hands/Rifle.hands");
  MakeHands(style, catalogue, product);
  const Json person = Json::parse(sources.at("resources/People/FirstPerson.prefab").text);
  const Json &weapon = *FindObject(person, "Weapon"), &rig = *FindObject(person, "Hands");
  const Json clip = Json::parse(product.files.at("resources/Motion/Hands/S1_Rifle/Idle.anim"));
  const std::vector<Bone>& skeleton = catalogue.skeleton;

  const Place inHand{ToVec3(weapon.at("position")), engine::FromEuler(ToVec3(weapon.at("rotation")))};
  const Place gun = Place{ToVec3(rig.at("position"))} * HandAtStart(clip, skeleton, "R") * inHand;
  const Json wanted = Json::parse(style.text);
  EXPECT_LT(glm::distance(gun.at, ToVec3(wanted.at("home"))), 0.002f);
  EXPECT_LT(engine::Angle(gun.turn * Vec3(0, 0, 1), engine::FromEuler(ToVec3(wanted.at("turn"))) * Vec3(0, 0, 1)),
            0.5f);

  const Json shape = Json::parse(sources.at("shapes/weapons/S1_Rifle.shape").text);
  const Vec3 guard = gun.at + gun.turn * (ToVec3(shape["points"]["hand"]) - ToVec3(shape["points"]["grip"]));
  const Place left = Place{ToVec3(rig.at("position"))} * HandAtStart(clip, skeleton, "L");
  EXPECT_LT(glm::distance(left.at, guard), 0.08f) << "the palm is 5 cm from the wrist";
}

TEST(Hands, OfWhoIsHitStayOnTheGun) {
  const Sources sources = ReadSources("content");
  Product product;
  const Catalogue catalogue(sources, product);
  MakeHands(sources.at("motion/hands/Rifle.hands"), catalogue, product);
  const auto arms = [&](const std::string& name) {
    const Json clip = Json::parse(product.files.at("resources/Motion/Body/S1_Rifle/" + name + ".anim"));
    Json turns;
    for (const Json& channel : clip.at("channels"))
      for (const char* bone : {"ArmL", "ForearmL", "HandL", "ArmR", "ForearmR", "HandR"})
        if (channel[0] == bone) turns[bone] = channel[2];
    return turns;
  };
  for (const char* hit : {"Hit", "HitLeft", "HitRight"}) EXPECT_EQ(arms(hit), arms("Ready")) << hit;
}

}  // namespace

}  // namespace make
