#pragma once
#include <string>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

// What a new player's settings are. "Settings/ClientSettingsPreset".
struct ClientSettingsPreset : Asset {
  std::string layout;
  bool autoShoot = true, autoAim = true, autoChangeWeapon = true, doNotAutoChangeToSniper = true;
  bool showOtherPlayerKills = true, vibration = true, autoKnife = false;
  float cameraSens = 7, soundLevel = 1, musicLevel = 1;
  bool pushNotifications = true;
  std::string supportURL, fbtURL, vkURL;  // pages that the settings screen opens

  static void Fields(auto&& field) {
    using T = ClientSettingsPreset;
    field(Names<&T::layout, &T::autoShoot, &T::autoAim, &T::autoChangeWeapon, &T::doNotAutoChangeToSniper,
                &T::showOtherPlayerKills, &T::vibration, &T::autoKnife, &T::cameraSens, &T::soundLevel, &T::musicLevel,
                &T::pushNotifications, &T::supportURL, &T::fbtURL, &T::vkURL>);
  }
};

}  // namespace game
