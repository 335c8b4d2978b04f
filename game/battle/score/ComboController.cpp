#include "game/battle/score/ComboController.h"

#include <algorithm>

namespace game {
namespace {

bool MatchesWeapon(const ComboInfo& combo, const KillCircumstances& kill) {
  if (!kill.weapon) return false;
  switch (combo.trigger) {
    case ComboType::Kill: return true;
    case ComboType::GrenadeKill: return kill.weapon == WeaponType::Grenade;
    case ComboType::BrutalMurder: return kill.weapon == WeaponType::Melee;
    case ComboType::Headshot: return kill.isHeadshot;
    case ComboType::Brutality: return kill.damage >= combo.countToCombo;
    default: return false;
  }
}

bool MatchesSpecial(const ComboInfo& combo, const KillCircumstances& kill) {
  switch (combo.trigger) {
    case ComboType::Domination: return combo.countToCombo > 0 && kill.ofThisVictim % combo.countToCombo == 0;
    case ComboType::FirstBlood: return kill.isFirstBlood;
    case ComboType::Revenge: return kill.isRevenge;
    case ComboType::Combobreaker: return kill.isCombobreaker;
    case ComboType::KingSlayer: return kill.isKingslayer;
    default: return false;
  }
}

bool Matches(GlobalComboType type, const ComboInfo& combo, const KillCircumstances& kill) {
  switch (type) {
    case GlobalComboType::Serial: return kill.streak == combo.countToCombo;
    case GlobalComboType::MultiKills: {
      const double since = kill.killTimes.back() - combo.timeWait;
      const auto count = std::ranges::count_if(kill.killTimes, [since](double time) { return time >= since; });
      return count == combo.countToCombo || combo.trigger == ComboType::Kill;
    }
    case GlobalComboType::WeaponCombo: return MatchesWeapon(combo, kill);
    case GlobalComboType::Special: return MatchesSpecial(combo, kill);
    case GlobalComboType::PointCapture:
      return (kill.isLastInEnemyZone && combo.trigger == ComboType::Defense) ||
             (kill.isLastInFriendZone && combo.trigger == ComboType::PointContested);
    default: return false;
  }
}

// Of several combos with the same trigger only the first counts.
void DropRepeated(std::vector<const ComboInfo*>& combos) {
  for (auto combo = combos.begin(); combo != combos.end();) {
    const auto isSame = [&](const ComboInfo* earlier) { return earlier->trigger == (*combo)->trigger; };
    combo = std::any_of(combos.begin(), combo, isSame) ? combos.erase(combo) : combo + 1;
  }
}

}  // namespace

bool ComboController::IsAvailableForMode(const ComboInfo& combo) const {
  const auto has = [this](const std::vector<GameModeType>& modes) { return std::ranges::count(modes, m_mode) > 0; };
  return (combo.availableModes.empty() || has(combo.availableModes)) && !has(combo.excludeModes);
}

template <class Take> void ComboController::ForEach(GlobalComboType type, Take&& take) const {
  for (const ComboInfo& combo : m_table->combos) {
    if (std::ranges::count(combo.globalTypes, type, &ComboInfo::GlobalTypeInfo::type) > 0) take(combo);
  }
}

template <class Matches> const ComboInfo* ComboController::Choose(GlobalComboType type, Matches matches,
                                                                  std::vector<const ComboInfo*>* refused) const {
  const ComboInfo* chosen = nullptr;
  ForEach(type, [&](const ComboInfo& combo) {
    const bool isBetter = !chosen || combo.PriorityByGeneralType(type) < chosen->PriorityByGeneralType(type);
    const ComboInfo* loser = &combo;
    if (isBetter && matches(combo) && IsAvailableForMode(combo)) std::swap(chosen, loser);
    if (refused && loser) refused->push_back(loser);
  });
  return chosen;
}

// A combo of several general types counts only if it wins in each: so a double kill replaces the plain kill.
const std::vector<ComboInfo>& ComboController::ForKill(const KillCircumstances& kill) {
  using enum GlobalComboType;
  std::vector<const ComboInfo*> chosen, refused;
  for (const GlobalComboType type : {Serial, MultiKills, WeaponCombo, Special, PointCapture}) {
    const auto matches = [&](const ComboInfo& combo) { return Matches(type, combo, kill); };
    if (const ComboInfo* combo = Choose(type, matches, &refused)) chosen.push_back(combo);
  }
  DropRepeated(chosen);
  std::erase_if(chosen, [&](const ComboInfo* combo) { return std::ranges::count(refused, combo) > 0; });
  std::ranges::stable_sort(chosen, {}, [](const ComboInfo* combo) { return combo->globalTypes.front().prio; });
  m_current.clear();
  for (const ComboInfo* combo : chosen) m_current.push_back(*combo);
  return m_current;
}

const std::vector<ComboInfo>& ComboController::ForCapture() {
  m_current.clear();
  ForEach(GlobalComboType::PointCapture, [this](const ComboInfo& combo) {
    if (combo.trigger == ComboType::Capture && IsAvailableForMode(combo)) m_current.push_back(combo);
  });
  return m_current;
}

const ComboInfo* ComboController::ForAssist(ComboType type) const {
  const ComboInfo* found = nullptr;
  ForEach(GlobalComboType::Assists, [&](const ComboInfo& combo) {
    if (!found && combo.trigger == type) found = &combo;
  });
  return found;
}

const ComboInfo* ComboController::CheckAssistCombo(std::span<const RecordedHit> hits, double now) const {
  return Choose(GlobalComboType::Assists, [&](const ComboInfo& combo) {
    float share = 0;
    for (const RecordedHit& hit : hits) share += now - hit.time < combo.timeWait ? hit.share : 0;
    return share >= combo.additionalParam / 100;
  });
}

bool ComboController::CheckCombobreaker(int streak, double sinceLastKill) const {
  bool isSerialKiller = false;
  ForEach(GlobalComboType::Serial, [&](const ComboInfo& combo) {
    isSerialKiller |= combo.trigger == ComboType::SerialKiller && combo.countToCombo <= streak + 1;
  });
  if (isSerialKiller) return true;
  const bool hasMultiKill = std::ranges::any_of(m_current, [](const ComboInfo& combo) {
    return combo.trigger != ComboType::Kill &&
           std::ranges::count(combo.globalTypes, GlobalComboType::MultiKills, &ComboInfo::GlobalTypeInfo::type) > 0;
  });
  const ComboInfo* breaker = m_table->GetInfoCombo(ComboType::Combobreaker);
  return hasMultiKill && (!breaker || sinceLastKill <= breaker->timeWait);
}

}  // namespace game
