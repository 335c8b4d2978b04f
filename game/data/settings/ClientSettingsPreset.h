#pragma once
#include <string>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

// What designers decide about the player's settings. The asset is "Settings/ClientSettingsPreset".
struct ClientSettingsPreset : Asset {
  // The values of settings that the player hasn't changed.
  bool autoShoot = true, autoAim = true, autoChangeWeapon = true, doNotAutoChangeToSniper = true;
  bool showOtherPlayerKills = true, vibration = true, autoKnife = false, pushNotifications = true;
  float cameraSens = 7, soundLevel = 1, musicLevel = 1;
  std::string layout;                     // where the battle's buttons stand unless the player has moved them, as JSON
  std::string supportURL, fbtURL, vkURL;  // pages that the settings screen opens

  static void Fields(auto&& field) {
    using T = ClientSettingsPreset;
    field(Names<&T::autoShoot, &T::autoAim, &T::autoChangeWeapon, &T::doNotAutoChangeToSniper, &T::showOtherPlayerKills,
                &T::vibration, &T::autoKnife, &T::pushNotifications, &T::cameraSens, &T::soundLevel, &T::musicLevel>);
    field(Names<&T::layout, &T::supportURL, &T::fbtURL, &T::vkURL>);
  }
};

}  // namespace game
