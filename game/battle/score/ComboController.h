#pragma once
#include <optional>
#include <span>
#include <vector>

#include "game/data/ComboContainer.h"
#include "game/data/weapons/WeaponPreset.h"

namespace game {

struct KillCircumstances {
  std::optional<WeaponType> weapon;  // empty: this client doesn't know the weapon's type
  int damage = 0;                    // of the last hit
  int streak = 0;                    // kills in this life, including this one
  std::vector<double> killTimes;     // when these kills happened, oldest first; seconds
  int ofThisVictim = 1;              // how often the killer has killed this victim in this battle
  bool isHeadshot = false, isFirstBlood = false, isRevenge = false, isCombobreaker = false, isKingslayer = false;
  bool isLastInEnemyZone = false;   // the victim was the last of its team at a point of the other team
  bool isLastInFriendZone = false;  // the victim was the last of its team at a point of its own team
};
struct RecordedHit {
  double time = 0;
  float share = 0;  // part of the victim's whole health and armor
};

// Finds in the designers' table the combos that a player has earned: for each general type the one of best priority.
class ComboController {
 public:
  void Init(const ComboContainer& table, GameModeType mode) {
    m_table = &table;
    m_mode = mode;
  }

  const std::vector<ComboInfo>& ForKill(const KillCircumstances& kill);
  const std::vector<ComboInfo>& ForCapture();
  const ComboInfo* ForAssist(ComboType type) const;

  // The assist that one player's hits on a victim are worth. Null: none.
  const ComboInfo* CheckAssistCombo(std::span<const RecordedHit> hits, double now) const;
  // Whether this player, who has died, was in a series of kills: that earns the killer a Combobreaker.
  bool CheckCombobreaker(int streak, double sinceLastKill) const;

 private:
  bool IsAvailableForMode(const ComboInfo& combo) const;
  // Calls `take` for each combo of that type, in the table's order.
  template <class Take> void ForEach(GlobalComboType type, Take&& take) const;
  template <class Matches>
  const ComboInfo* Choose(GlobalComboType type, Matches matches, std::vector<const ComboInfo*>* refused = {}) const;

  const ComboContainer* m_table = nullptr;
  GameModeType m_mode = GameModeType::None;
  std::vector<ComboInfo> m_current;  // combos of the last kill or capture
};

}  // namespace game
