#include "game/screens/abilities/ChangeExtraWeaponDialog.h"

#include <algorithm>

#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/settings/SettingsModel.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/tools/Collections.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/weapons/IPlayerEquipment.h"

namespace game {
namespace {

const std::vector<Ref<ActiveAbility>>& Abilities() {
  return TheGame::ioc().getClass<IAbilitiesData>()->AllActiveAbilities();
}

std::string Describe(const PlayerRating& rating) {
  return Format("Total battle Win: {0} | Total battle Defeat: {1}\n", rating.Win, rating.Defeat) +
         Format("Medal top kills: {0} | Medal top score: {1} | Medal top assists: {2} | Medal min death: {3}\n",
                rating.TopKill, rating.TopScore, rating.TopAssists, rating.MinDeath) +
         Format("Total kill: {0} | Total death: {1} | Total score: {2} | Total assists: {3}", rating.TotalKill,
                rating.TotalDeath, rating.TotalScore, rating.TotalAssists);
}

}  // namespace

void ChangeExtraWeaponDialog::OnStart() {
  const bool hasLauncher =
      SettingsModel::Instance().CurrentConfig().ExtraWeapon == static_cast<int>(ExtraWeaponType::RocketLauncher);
  (hasLauncher ? m_grenadeLauncherToggle : m_grenadesToggle)->Set(true);
  const std::string active = Profile().ActiveAbility();
  m_currentAbility = FirstIndexOf(
      Abilities(), [&](const Ref<ActiveAbility>& ability) { return ability->presetId == active; }, m_currentAbility);
  m_statisticsText->text = Describe(Profile().PlayerRating());
  UpdateText();
}

void ChangeExtraWeaponDialog::OnValueChanged() {
  m_currentType = m_grenadesToggle->IsOn() ? ExtraWeaponType::Grenades : ExtraWeaponType::RocketLauncher;
}

void ChangeExtraWeaponDialog::Step(int by) {
  const int count = static_cast<int>(Abilities().size());
  m_currentAbility = (m_currentAbility + by + count) % count;
  UpdateText();
}

void ChangeExtraWeaponDialog::UpdateText() {
  m_abilityNameText->text = Locale::TryGet(Abilities().at(static_cast<std::size_t>(m_currentAbility))->displayName);
}

void ChangeExtraWeaponDialog::Close() {
  const std::string& ability = Abilities().at(static_cast<std::size_t>(m_currentAbility))->presetId;
  Equipment().TryEquipAbility(ability);
  SettingsData settings = SettingsModel::Instance().CurrentConfig();
  settings.ExtraWeapon = static_cast<int>(m_currentType);
  SettingsModel::Instance().OverwriteConfig(settings);
  ExtraWeaponChanged.Raise(m_currentType);
  GuiController::Close();
}

static const Registered<ChangeExtraWeaponDialog> registered;

}  // namespace game
