#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/data/SerializableContainer.h"
#include "game/meta/GameModeType.h"

namespace game {

// What a player gets points for: a kill, what was special about it, a captured zone. Clients and server know each by
// its number.
enum class ComboType : std::int16_t {
  Kill,
  Combobreaker,
  Revenge,
  Assist,
  FirstBlood,
  Suicide,
  Domination,
  KingSlayer,
  GrenadeKill,
  Butcher,
  DoubleKill,
  TripleKill,
  MegaKill,
  Unstoppable,
  Legendary = 15,
  Carnage,
  Massacre,
  SerialKiller,
  Headshot,
  PistolKill,
  BrutalMurder,
  Brutality,
  CriticalAssist,
  Capture,
  Defense,
  PointContested
};
enum class GlobalComboType { Serial, MultiKills, WeaponCombo, Special, Assists, PointCapture };

struct ComboInfo {
  struct GlobalTypeInfo {
    GlobalComboType type = GlobalComboType::Serial;
    int prio = 0;
  };
  std::string name;
  ComboType trigger = ComboType::Kill;
  std::vector<GlobalTypeInfo> globalTypes;
  std::vector<GameModeType> availableModes, excludeModes;  // no availableModes: all
  float timeWait = 1, additionalParam = 0;                 // timeWait: seconds in which countToCombo kills must happen
  int countToCombo = 0, addedPoints = 0;
  bool showSkull = true, isShowFlayer = true;
  int PriorityByGeneralType(GlobalComboType) const;
};

struct ComboContainer : SerializableContainer {
  struct GlobalComboInfo {
    GlobalComboType type = GlobalComboType::Serial;
    int priorityShow = 0;
  };
  std::vector<ComboInfo> combos;
  std::vector<GlobalComboInfo> globalTypes;
  int flarePriority = 0;  // combos up to this priority are announced with a glow
  const ComboInfo* GetInfoCombo(ComboType) const;
  int MostForKill() const;  // points of a kill that earns the best combo of each kind
  std::vector<ComboInfo> GetCombosByGeneralType(GlobalComboType) const;

  static void Fields(auto&& field) {
    using T = ComboContainer;
    field(Names<&T::combos, &T::globalTypes, &T::flarePriority>);
  }
};

}  // namespace game
