#pragma once

namespace engine {

// What documents, messages and tools know of a class. The fields of a plain struct are its members, if there are at
// most 15. Everything else lists its fields and methods once, inherited ones first:
//
//   static void Fields(auto&& field) {
//     Weapon::Fields(field);
//     field(Names<&Gun::m_spread, &Gun::Reload>);  // listed as "spread" and as "Reload", which events may call
//     field(Names<&Gun::m_icon>, Optional);        // a reference that may stay empty
//     field(Names<&Gun::m_ammo>, &Gun::ShowAmmo);  // the method is called after a write by name
//     field(CamelCase<&Gun::ClipAmmo>);            // listed as "clipAmmo"; SnakeCase: as "clip_ammo"
//     field("_sight", &Gun::m_aim);                // listed under a name of its own
//   }
//
// Names that are saved or sent must never change.
inline constexpr struct MayStayEmpty {
} Optional{};
enum class Spelling { AsItIs, Camel, Snake };
template <Spelling, auto... Members> struct NameList {};
template <auto... Members> inline constexpr NameList<Spelling::AsItIs, Members...> Names{};
template <auto... Members> inline constexpr NameList<Spelling::Camel, Members...> CamelCase{};
template <auto... Members> inline constexpr NameList<Spelling::Snake, Members...> SnakeCase{};

// In a component's class: `using Needs = Beside<NetObject, Animator>;` names components that its object must have, too.
template <class... Components> struct Beside {};

}  // namespace engine
