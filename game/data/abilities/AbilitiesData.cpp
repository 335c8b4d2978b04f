#include <algorithm>

#include "game/data/abilities/IAbilitiesData.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/AbilityList.h"
#include "game/meta/IGameModel.h"

namespace game {
namespace {

template <class T> std::vector<Ref<T>> LoadAll(std::string_view path) {
  return TheGame::ioc().getClass<IResourceManager>()->GetResourceAll<T>(path);
}

class AbilitiesData final : public Tracked, public IAbilitiesData {
 public:
  explicit AbilitiesData(Ref<IGameModel> gameModel)
      : m_armor(LoadAll<ArmorAbility>("Abilities/ArmorAbilityPresets")),
        m_active(LoadAll<ActiveAbility>("Abilities/ActiveAbilityPresets")),
        m_serverList(gameModel->Latest<AbilityList>()) {
    std::ranges::stable_sort(m_armor, {}, [](const Ref<ArmorAbility>& ability) { return ability->presetId; });
    // The presets outlive this service: an earlier service may have marked some as unavailable.
    for (const Ref<ActiveAbility>& ability : m_active) ability->IsUnavailable = false;
    UpdateAbilities();
    Broadcaster::On<AbilityList>() += {this, &AbilitiesData::UpdateAbilities};
  }

  const std::vector<Ref<ArmorAbility>>& AllArmorAbilities() const override { return m_armor; }
  const std::vector<Ref<ActiveAbility>>& AllActiveAbilities() const override { return m_active; }

  Ref<ArmorAbility> GetArmorAbilityByPresetId(std::string_view id) const override {
    return Find(m_armor, &ArmorAbility::presetId, id);
  }
  Ref<ActiveAbility> GetActiveAbilityByPresetId(std::string_view id) const override {
    return Find(m_active, &ActiveAbility::presetId, id);
  }
  Ref<ActiveAbility> GetActiveAbilityByType(ActiveAbilityType type) const override {
    return Find(m_active, &ActiveAbility::abilityType, type);
  }

 private:
  template <class T, class Member, class Wanted>
  static Ref<T> Find(const std::vector<Ref<T>>& abilities, Member T::*member, const Wanted& wanted) {
    for (const Ref<T>& ability : abilities) {
      if (ability && (*ability).*member == wanted) return ability;
    }
    CinderLog::LogError("There is no {0} {1}", NameOf<T>(), wanted);
    return nullptr;
  }

  // An ability that is missing in one of the server's lists stays unavailable, even if a later list has it.
  void UpdateAbilities() {
    const std::vector<CS_Ability>& models = m_serverList.Models;
    for (const Ref<ActiveAbility>& ability : m_active) {
      const auto model = std::ranges::find(models, ability->presetId, &CS_Ability::sid);
      if (model == models.end()) {
        ability->IsUnavailable = true;
      } else {
        ability->UpdateModel(*model);
      }
    }
  }

  std::vector<Ref<ArmorAbility>> m_armor;
  std::vector<Ref<ActiveAbility>> m_active;
  const AbilityList& m_serverList;
};

}  // namespace

void AbilitiesDataInit(IIoC& services) { services.Register<IAbilitiesData, AbilitiesData, IGameModel>(); }

}  // namespace game
