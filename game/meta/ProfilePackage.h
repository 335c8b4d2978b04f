/*
 * Describes the profile message as plain records that mirror its JSON, with one package at the top
 * that holds the others. Each record lists its members in a static Fields template, which hands a
 * visitor the JSON key and a pointer to the member. The visitor brings the object itself, so the
 * same list can serve reading and writing. Nothing here checks a value.
 */
#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "game/meta/RemoteGameConfig.h"

namespace game {

// The profile as the server sends it: "player_init" and "player".

struct CS_SkinModel {  // head, body and helmet, male and female
  std::string mh, mb, mhl, fh, fb, fhl;

  // A member that isn't listed here stays unknown to visitors. The key is what stands in the JSON:
  // a member may be renamed freely, a key only together with the server.
  static void Fields(auto&& field) {
    using T = CS_SkinModel;
    field("mh", &T::mh);
    field("mb", &T::mb);
    field("mhl", &T::mhl);
    field("fh", &T::fh);
    field("fb", &T::fb);
    field("fhl", &T::fhl);
  }
};
struct CS_PlayerBaseInfoModel {
  std::string n;  // name
  CS_SkinModel sk;
  // A bare number, so a value outside the enum fits too. The default 0 is HumanMale.
  int st = 0;                     // BodyType
  std::string aa;                 // active ability
  int a = 0;                      // avatar
  // 64 bits, because an end such as 99,999,999,999 doesn't fit into an int.
  std::int64_t pte = 0, sut = 0;  // ends of premium and step upgrade, unix seconds
  int bc = 0, ts = 0;             // battles fought; tutorial step

  static void Fields(auto&& field) {
    using T = CS_PlayerBaseInfoModel;
    field("n", &T::n);
    field("sk", &T::sk);
    field("st", &T::st);
    field("aa", &T::aa);
    field("a", &T::a);
    field("pte", &T::pte);
    field("sut", &T::sut);
    field("bc", &T::bc);
    field("ts", &T::ts);
  }
};
struct CS_PlayerMoney {
  int e = 0, s = 0, h = 0;

  static void Fields(auto&& field) {
    using T = CS_PlayerMoney;
    field("e", &T::e);
    field("s", &T::s);
    field("h", &T::h);
  }
};
// Carries the weapon's whole configuration along, unlike an entry of the owned list below, which
// has just three small members.
struct CS_PlayerWeapon {  // in a slot
  int i = 0;
  RemoteWeaponConfig d;
  int e = 0;
  std::string s;               // skin
  int m0 = 0, m1 = 0, m2 = 0;  // passive abilities

  static void Fields(auto&& field) {
    using T = CS_PlayerWeapon;
    field("i", &T::i);
    field("d", &T::d);
    field("e", &T::e);
    field("s", &T::s);
    field("m0", &T::m0);
    field("m1", &T::m1);
    field("m2", &T::m2);
  }
};
struct CS_WeaponList {  // owned
  int i = 0, e = 0;
  std::string s;

  static void Fields(auto&& field) {
    using T = CS_WeaponList;
    field("i", &T::i);
    field("e", &T::e);
    field("s", &T::s);
  }
};
struct CS_PlayerProgress {
  // By default a node is not opened, since s is 0; t is the one number here that starts at 1.
  int pid = 0, s = 0, t = 1;  // s above 0: opened

  static void Fields(auto&& field) {
    using T = CS_PlayerProgress;
    field("pid", &T::pid);
    field("s", &T::s);
    field("t", &T::t);
  }
};
// These keys are written out and equal the member names. The lists start empty, and
// battleEffectiveVisual starts at 1 rather than 0.
struct CS_PlayerDynamicInfo {
  int level = 0, tier = 0, health = 0, armor = 0, melee_attack = 0, regeneration = 0;
  float battleEffectiveVisual = 1;
  std::vector<int> sk_body, sk_head, sk_items, sk_wpns, sk_avatar;

  static void Fields(auto&& field) {
    using T = CS_PlayerDynamicInfo;
    field("level", &T::level);
    field("tier", &T::tier);
    field("health", &T::health);
    field("armor", &T::armor);
    field("melee_attack", &T::melee_attack);
    field("regeneration", &T::regeneration);
    field("battleEffectiveVisual", &T::battleEffectiveVisual);
    field("sk_body", &T::sk_body);
    field("sk_head", &T::sk_head);
    field("sk_items", &T::sk_items);
    field("sk_wpns", &T::sk_wpns);
    field("sk_avatar", &T::sk_avatar);
  }
};
struct CS_PlayerRating {
  int win = 0, defeat = 0, top_kill = 0, top_score = 0, top_assists = 0, min_death = 0;
  int total_kill = 0, total_death = 0, total_score = 0, total_assists = 0;

  static void Fields(auto&& field) {
    using T = CS_PlayerRating;
    field("win", &T::win);
    field("defeat", &T::defeat);
    field("top_kill", &T::top_kill);
    field("top_score", &T::top_score);
    field("top_assists", &T::top_assists);
    field("min_death", &T::min_death);
    field("total_kill", &T::total_kill);
    field("total_death", &T::total_death);
    field("total_score", &T::total_score);
    field("total_assists", &T::total_assists);
  }
};

// The root of the message. The two slots are separate members, while progress and owned weapons
// are lists of any length.
struct Player_ClientPackage {
  std::string id;
  CS_PlayerBaseInfoModel pbi;
  CS_PlayerMoney m;
  CS_PlayerWeapon w0, w1;
  std::vector<CS_PlayerProgress> pp;
  CS_PlayerDynamicInfo di;
  CS_PlayerRating r;
  std::vector<CS_WeaponList> wl;
  bool ifi = false;
  // Also a bare number; 0 corresponds to Player in PlayerState::AdminAccess.
  int adm = 0;

  static void Fields(auto&& field) {
    using T = Player_ClientPackage;
    field("id", &T::id);
    field("pbi", &T::pbi);
    field("m", &T::m);
    field("w0", &T::w0);
    field("w1", &T::w1);
    field("pp", &T::pp);
    field("di", &T::di);
    field("r", &T::r);
    field("wl", &T::wl);
    field("ifi", &T::ifi);
    field("adm", &T::adm);
  }
};

}  // namespace game
