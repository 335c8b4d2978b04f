#pragma once
#include <string>

#include "game/gui/GuiController.h"

namespace engine {
class Text;
class Toggle;
}  // namespace engine

namespace game {

enum class ExtraWeaponType { Grenades = 1, RocketLauncher = 2 };

// A small window in which the player chooses ability and extra weapon, and sees statistics.
class ChangeExtraWeaponDialog final : public GuiController {
 public:
  Event<ExtraWeaponType> ExtraWeaponChanged;  // raised as the dialog closes

  void OnStart() override;
  void Close() override;

  void OnValueChanged();  // called by the toggles
  void OnLeftAbilityButtonPressed() { Step(-1); }
  void OnRightAbilityButtonPressed() { Step(1); }

  static void Fields(auto&& field) {
    using T = ChangeExtraWeaponDialog;
    GuiController::Fields(field);
    field(Names<&T::m_grenadesToggle, &T::m_grenadeLauncherToggle, &T::m_abilityNameText, &T::m_statisticsText,
                &T::OnValueChanged, &T::OnLeftAbilityButtonPressed, &T::OnRightAbilityButtonPressed>);
  }

 private:
  void Step(int by);  // chooses the next ability (1) or the previous one (-1); after the last comes the first
  void UpdateText();

  Ref<engine::Toggle> m_grenadesToggle, m_grenadeLauncherToggle;
  Ref<engine::Text> m_abilityNameText, m_statisticsText;
  ExtraWeaponType m_currentType = ExtraWeaponType::Grenades;
  int m_currentAbility = 0;  // index in the list of all abilities
};

}  // namespace game
