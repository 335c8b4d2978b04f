#pragma once
#include <optional>
#include <span>
#include <vector>

#include "game/data/ComboContainer.h"
#include "game/data/weapons/WeaponPreset.h"

namespace game {

struct KillCircumstances {
  std::optional<WeaponType> weapon;  // none: this client has no such thing
  int damage = 0;                    // of the last hit
  int streak = 0;                    // kills in this life, with this one
  std::vector<double> killTimes;     // of these kills, oldest first; seconds
  int ofThisVictim = 1;              // in this battle
  bool isHeadshot = false, isFirstBlood = false, isRevenge = false, isCombobreaker = false, isKingslayer = false;
  bool isLastInEnemyZone = false, isLastInFriendZone = false;  // the victim was the last of its team there
};
struct RecordedHit {
  double time = 0;
  float share = 0;  // of all the victim's health and armor
};

// What one player has earned, by the designers' table: of each general type the one with the best priority.
class ComboController {
 public:
  void Init(const ComboContainer& table, GameModeType mode) {
    m_table = &table;
    m_mode = mode;
  }

  const std::vector<ComboInfo>& ForKill(const KillCircumstances& kill);
  const std::vector<ComboInfo>& ForCapture();
  const ComboInfo* ForAssist(ComboType type) const;

  // Of a victim: how somebody else had helped; whether it was on a roll.
  const ComboInfo* CheckAssistCombo(std::span<const RecordedHit> hits, double now) const;
  bool CheckCombobreaker(int streak, double sinceLastKill) const;

 private:
  bool IsAvailableForMode(const ComboInfo& combo) const;
  // `take` gets each of that type, in the table's order.
  template <class Take> void ForEach(GlobalComboType type, Take&& take) const;
  template <class Matches>
  const ComboInfo* Choose(GlobalComboType type, Matches matches, std::vector<const ComboInfo*>* refused = {}) const;

  const ComboContainer* m_table = nullptr;
  GameModeType m_mode = GameModeType::None;
  std::vector<ComboInfo> m_current;  // for the last kill or capture
};

}  // namespace game
