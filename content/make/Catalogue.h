// Every value of the game's economy and balance, as the files in catalogue/ say.
#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/make/Maker.h"
#include "engine/core/Math.h"

namespace make {

struct Price {
  int e = 0, s = 0, h = 0;  // experience, soft currency, hard currency
  Json ToJson() const;
};

struct Weapon {
  int id = 0, tier = 0;
  std::string sid, title, family;
  std::string gun;    // class of its controller
  std::string hands;  // how it is held: motion/hands/Rifle.hands
  std::string sound;  // name of a shot's sound
  std::string fire;   // template of the fire at the muzzle: Weapons/Parts/Fire
  Price price;
  bool owned = false;  // everybody has it from the start

  struct Node {  // place in the arsenal: its row, and the number of the node before it
    int row = 0, after = 0;
  };
  std::optional<Node> node;

  bool IsMelee() const { return family == "Melee"; }

  Json server;        // all keys that the meta server sends
  Json preset;        // fields of the designer asset
  Json model;         // what the weapon's controller is told of its first-person model
  Json components;    // components of its first-person object, with their fields
  Json others;        // the same of the gun that others see; empty: none of its parts moves there
  std::string glows;  // name of a part that glows, or ""
  std::string drum;   // name of the part in which one sees the shells, or ""
  Json perks;         // a list; each has a kind and its fields
};

struct Look {
  std::string part;  // "Head", "Helmet", "Body"
  int number = 0;
  std::string shape;  // empty: nothing is worn
  std::string ability;
  bool substitutesHead = false;
  // Only heads have these two. The portraits are avatars of a man and of a woman with that head.
  engine::Color skin;
  std::array<int, 2> portraits{};

  std::string Sid(bool female) const;   // "HeadF1"
  std::string Icon(bool female) const;  // a look without a shape has the picture of a bare head
  int Id(bool female) const;
};

struct Bone {
  std::string name, parent;
  engine::Vec3 position{0};  // of the bone's joint, in the model's space
};

class Catalogue {
 public:
  Catalogue(const Sources&, Product& faults);

  std::vector<Weapon> weapons;
  std::vector<Look> looks;
  Json weaponUpgrades, weaponSkins, abilities, avatars, economy, battle;
  std::vector<Bone> skeleton;  // of people, from the ground upwards: parents first

  const Weapon* FindWeapon(std::string_view sid) const;
  const Look* FindLook(std::string_view shape) const;
  int LevelCount() const;

  // `name` is "red" or "#RRGGBB".
  std::optional<engine::Color> FindColor(std::string_view name) const;
  engine::Color ColorOf(std::string_view name) const;  // unknown: throws, which becomes a fault of the source

  // Another source that a maker needs, like "motion/human.skeleton". Null: there is none.
  const Source* Find(std::string_view path) const;
  Json Read(std::string_view path, Product& faults) const;  // absent or malformed: a fault, and null
  const Sources& AllSources() const { return m_sources; }

 private:
  void ReadWeapons(const Json&, Product& faults);
  void ReadLooks(const Json&, Product& faults);

  const Sources& m_sources;
  std::map<std::string, engine::Color, std::less<>> m_palette;
};

// Reads "s:1000,h:20": 1000 of the soft and 20 of the hard currency.
Price ReadPrice(std::string_view text, std::string_view where, Product& faults);

void MakeDesignerAssets(const Catalogue&, Product&);  // what the client gets
void MakeServerData(const Catalogue&, Product&);      // what the meta server gets
void MakeLongest(const Catalogue&, Product&);         // the longest names and prices, with which screens are tried
void CheckCatalogue(const Catalogue&, Product& faults);

}  // namespace make
