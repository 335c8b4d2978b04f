#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "game/data/settings/ClientSettingsPreset.h"
#include "game/foundation/Game.h"

namespace game {

// One setting of the player: a bool, a float or a text. A change is stored at once, then told.
template <class T> class SettingValue {
 public:
  // Players' devices store the value under this key, so its spelling never changes.
  explicit SettingValue(std::string_view key, T defaultValue = {});
  SettingValue(std::string_view key, T ClientSettingsPreset::*defaultValue);
  SettingValue(const SettingValue&) = delete;
  ~SettingValue();

  const T& Value() const { return m_value; }
  operator const T&() const { return m_value; }
  void SetValue(T value);  // does nothing if the value is the same

  Event<T> Changed;

 private:
  friend struct IClientSettings;
  static std::vector<SettingValue*>& All();

  const std::string m_key;
  T m_value;
};

struct SettingsChanged {};  // raised on the broadcaster with any change

// The player's settings, each with its key and default. The controls in NewSettingsScreen.ui name these keys.
struct IClientSettings {
  struct ControlsGroup {
    SettingValue<std::string> LayoutConfiguration{"SETTINGS_LAYOUT_CONFIG"};  // JSON; empty: as the preset has it
    SettingValue<bool> AutoShoot{"SETTINGS_AUTO_SHOOT", &ClientSettingsPreset::autoShoot};
    SettingValue<bool> AutoAim{"SETTINGS_AUTO_AIM", &ClientSettingsPreset::autoAim};
    SettingValue<bool> AutoChangeWeapon{"SETTINGS_AUTO_SWAP_WEAPONS", &ClientSettingsPreset::autoChangeWeapon};
    SettingValue<bool> DoNotAutoChangeToSniper{"SETTINGS_DO_NET_AUTO_CHANGE_TO_SNIPER",
                                               &ClientSettingsPreset::doNotAutoChangeToSniper};
    SettingValue<bool> ShowOtherKills{"SETTINGS_SHOW_OTHER_KILLS", &ClientSettingsPreset::showOtherPlayerKills};
    SettingValue<bool> Vibration{"SETTING_VIBRATION", &ClientSettingsPreset::vibration};
    SettingValue<bool> AutoKnife{"SETTING_AUTO_KNIFE", &ClientSettingsPreset::autoKnife};
    SettingValue<float> CameraSens{"SETTINGS_CAMERA_SENS", &ClientSettingsPreset::cameraSens};
  };
  struct SoundGroup {
    SettingValue<float> SoundLevel{"SETTINGS_SOUND_LEVEL", &ClientSettingsPreset::soundLevel};  // 0..1
    SettingValue<float> MusicLevel{"SETTINGS_MUSUC_LEVEL", &ClientSettingsPreset::musicLevel};
  };
  struct GraphicsGroup {
    SettingValue<std::string> QualityLevel{"SETTINGS_QUALITY"};  // name of a preset; empty: not chosen yet
    SettingValue<bool> Use60FPS{"SETTINGS_USE_60FPS", false};
  };
  struct CommonGroup {
    SettingValue<bool> Notifications{"SETTINGS_PUSH_NOTIFY", &ClientSettingsPreset::pushNotifications};
    SettingValue<std::string> Language{"SETTINGS_LANG"};  // "en"; empty: the device's
    std::string helpUrl;
    void OpenHelpURL() const;
  };
  struct SocialGroup {
    std::string fbUrl, vkUrl;
    void OpenFbURL() const;
    void OpenVkURL() const;
  };

  virtual ~IClientSettings() = default;
  virtual ControlsGroup& Controls() = 0;
  virtual SoundGroup& Sound() = 0;
  virtual GraphicsGroup& Graphics() = 0;
  virtual CommonGroup& Common() = 0;
  virtual SocialGroup& Social() = 0;
  virtual const ClientSettingsPreset& Container() const = 0;
  Event<> Changed;

  // Finds a setting by its key; null: there is none with that key and type.
  template <class T> SettingValue<T>* Find(std::string_view key) const;

  // For analytics: a setting's key and new value, as soon as it is stored.
  static Event<std::string_view, std::string_view>& OptionStored();
};

}  // namespace game
