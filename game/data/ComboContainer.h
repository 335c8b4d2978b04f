#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/data/SerializableContainer.h"
#include "game/meta/GameModeType.h"

namespace game {

// What was special about a kill, and so brings more points. Clients and server know each by its number.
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
  float timeWait = 1, additionalParam = 0;                 // timeWait: seconds in which it must be earned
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
  int MostForKill() const;  // points, if it earns one combo of each kind
  std::vector<ComboInfo> GetCombosByGeneralType(GlobalComboType) const;

  static void Fields(auto&& field) {
    using T = ComboContainer;
    field(Names<&T::combos, &T::globalTypes, &T::flarePriority>);
  }
};

}  // namespace game
