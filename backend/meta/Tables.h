#pragma once
#include <filesystem>

#include "backend/meta/Fields.h"

namespace backend {

// What the meta server knows of the game: the files of the content build, and nothing else. Clients get `cfg` and
// `ability` as they are.
struct Tables {
  Json cfg, ability, premStore, battlePass;
  Json dailyQuest, accounts, modes, bots, rewards;

  static Tables Load(const std::filesystem::path& folder);  // throws when a file is missing or can't be read

  const Json* Weapon(int id) const { return FindBy(Member(cfg, "weapons"), "id", id); }
  const Json* Node(int id) const { return FindBy(Member(cfg, "weaponProgress"), "id", id); }
  const Json* Upgrade(int id) const { return FindBy(Member(cfg, "weaponUpgrade"), "id", id); }
  const Json& Tier(int experience) const;  // the row of the highest level that is reached
  int Level(int experience) const { return Int(Tier(experience), "id", 1); }
};

}  // namespace backend
