#pragma once

// The members of a profile package. Clients read it by the same names (game/meta/PlayerState.cpp, ProfileRecords.h),
// and stored profiles have them, so they never change.
namespace backend::keys {

using Key = const char*;

inline constexpr Key Id = "id";
inline constexpr Key IsNew = "ifi";  // the tutorial hasn't begun
inline constexpr Key Rights = "adm";
inline constexpr Key Rating = "r";
inline constexpr Key Pass = "bp";
inline constexpr Key Info = "di";  // what the player owns of each LookKind, and their level's health, armor, ...

inline constexpr Key Person = "pbi";
inline constexpr Key Name = "n", BodyType = "st", Avatar = "a", Ability = "aa";
inline constexpr Key Looks = "sk";         // what the player wears as a man, and as a woman
inline constexpr Key PremiumEnd = "pte";   // UTC
inline constexpr Key Battles = "bc";       // how many the player has fought
inline constexpr Key TutorialStep = "ts";  // the last step that is done

inline constexpr Key Money = "m";
inline constexpr Key Experience = "e", Soft = "s", Hard = "h";

inline constexpr Key Nodes = "pp";  // the weapons and upgrades that were bought in the arsenal
inline constexpr Key NodeId = "pid", NodeState = "s", NodeType = "t";

inline constexpr Key Weapons = "wl";          // all that the player owns
inline constexpr Key Hands[] = {"w0", "w1"};  // the two weapons that the player carries
inline constexpr Key WeaponId = "i", WeaponExperience = "e", WeaponSkin = "s";
inline constexpr Key WeaponRow = "d";               // values of a carried weapon, upgrades included
inline constexpr Key Perks[] = {"m0", "m1", "m2"};  // of a carried weapon

}  // namespace backend::keys
