#pragma once
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// One setting of the player: a bool, a float or a text. A change is stored at once, then told.
template <class T> class SettingValue {
 public:
  SettingValue(std::string key, T defaultValue, Delegate<> settingsChanged);

  const T& Value() const { return m_value; }
  operator const T&() const { return m_value; }
  void SetValue(T value);  // the same value: nothing

  Event<T> Changed;

 private:
  std::string m_key;
  T m_value;
  Delegate<> m_settingsChanged;  // before the others
};

struct ClientSettingsPreset;

struct SettingsChanged {};  // raised on the broadcaster with any change

// The player's settings.
struct IClientSettings {
  struct ControlsGroup {
    SettingValue<std::string> LayoutConfiguration;  // where the buttons of the battle stand, as JSON
    SettingValue<bool> AutoShoot, AutoAim, AutoChangeWeapon, DoNotAutoChangeToSniper, ShowOtherKills, Vibration,
        AutoKnife;
    SettingValue<float> CameraSens;
  };
  struct SoundGroup {
    SettingValue<float> SoundLevel, MusicLevel;  // 0..1
  };
  struct GraphicsGroup {
    SettingValue<std::string> QualityLevel;  // name of a preset; empty: not chosen yet
    SettingValue<bool> Use60FPS;
  };
  struct CommonGroup {
    SettingValue<bool> Notifications;
    SettingValue<std::string> Language;  // "en"; empty: the device's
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

  // For analytics: a setting's key and new value, as soon as it is stored.
  static Event<std::string_view, std::string_view>& OptionStored();
};

}  // namespace game
