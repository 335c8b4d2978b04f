#pragma once

namespace game {

enum class PageType {
  None,
  Lobby,
  Settings,
  Armory,
  EndBattle,
  LayoutConfig,
  CharacterEditor,
  BattleControls,
  DeathScreen,
  WeaponSelection
};

}  // namespace game
