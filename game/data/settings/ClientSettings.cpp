#include "engine/assets/Asset.h"
#include "engine/audio/Sounds.h"
#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "game/audio/AudioHelper.h"
#include "game/data/settings/ClientSettingsPreset.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/tools/Format.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/startup/ServiceTables.h"

namespace game {
namespace {

bool Stored(const std::string& key, bool otherwise) { return PlayerPrefsWrapper::GetBool(key, otherwise); }
float Stored(const std::string& key, float otherwise) { return PlayerPrefsWrapper::GetFloat(key, otherwise); }
std::string Stored(const std::string& key, const std::string& otherwise) {
  return PlayerPrefsWrapper::GetString(key, otherwise);
}
void Store(const std::string& key, bool value) { PlayerPrefsWrapper::SetBool(key, value); }
void Store(const std::string& key, float value) { PlayerPrefsWrapper::SetFloat(key, value); }
void Store(const std::string& key, const std::string& value) { PlayerPrefsWrapper::SetString(key, value); }

void OpenUrl(const std::string& url) { Device::Current().Open(url); }

// The preset of the build; without one, its defaults.
const ClientSettingsPreset& LoadPreset() {
  if (const auto preset = Resources::Load<ClientSettingsPreset>("Settings/ClientSettingsPreset")) return *preset;
  Log::Error("Settings/ClientSettingsPreset is missing");
  static Global<ClientSettingsPreset> defaults;
  return *defaults;
}

class ClientSettings final : public Tracked, public IClientSettings {
 public:
  ClientSettings() { CoroutineExtention::Run(ApplyVolumesOnceReady(this)); }

  ControlsGroup& Controls() override { return m_controls; }
  SoundGroup& Sound() override { return m_sound; }
  GraphicsGroup& Graphics() override { return m_graphics; }
  CommonGroup& Common() override { return m_common; }
  SocialGroup& Social() override { return m_social; }
  const ClientSettingsPreset& Container() const override { return m_preset; }

 private:
  static Routine ApplyVolumesOnceReady(Ref<ClientSettings> settings) {
    co_await until([settings] { return !settings || Sounds::AreReady(); });
    if (!settings) co_return;
    settings->ApplySoundLevel();
    settings->ApplyMusicLevel();
  }
  void ApplySoundLevel() { AudioHelper::ChangeBusVolume("SFX", m_sound.SoundLevel); }
  void ApplyMusicLevel() { AudioHelper::changeMusicVolume(m_sound.MusicLevel); }

  void OnSettingsChanged() {
    Changed.Raise();
    Broadcaster::Raise(SettingsChanged{});
  }
  void OnSoundLevelChanged() {
    ApplySoundLevel();
    OnSettingsChanged();
  }
  void OnMusicLevelChanged() {
    ApplyMusicLevel();
    OnSettingsChanged();
  }

  const ClientSettingsPreset& m_preset = LoadPreset();
  const Delegate<> m_changed{this, &ClientSettings::OnSettingsChanged};

  // The keys are on the players' devices, with their spelling.
  ControlsGroup m_controls{
      .LayoutConfiguration{"SETTINGS_LAYOUT_CONFIG", m_preset.layout, m_changed},
      .AutoShoot{"SETTINGS_AUTO_SHOOT", m_preset.autoShoot, m_changed},
      .AutoAim{"SETTINGS_AUTO_AIM", m_preset.autoAim, m_changed},
      .AutoChangeWeapon{"SETTINGS_AUTO_SWAP_WEAPONS", m_preset.autoChangeWeapon, m_changed},
      .DoNotAutoChangeToSniper{"SETTINGS_DO_NET_AUTO_CHANGE_TO_SNIPER", m_preset.doNotAutoChangeToSniper, m_changed},
      .ShowOtherKills{"SETTINGS_SHOW_OTHER_KILLS", m_preset.showOtherPlayerKills, m_changed},
      .Vibration{"SETTING_VIBRATION", m_preset.vibration, m_changed},
      .AutoKnife{"SETTING_AUTO_KNIFE", m_preset.autoKnife, m_changed},
      .CameraSens{"SETTINGS_CAMERA_SENS", m_preset.cameraSens, m_changed}};
  SoundGroup m_sound{
      .SoundLevel{"SETTINGS_SOUND_LEVEL", m_preset.soundLevel, {this, &ClientSettings::OnSoundLevelChanged}},
      .MusicLevel{"SETTINGS_MUSUC_LEVEL", m_preset.musicLevel, {this, &ClientSettings::OnMusicLevelChanged}}};
  GraphicsGroup m_graphics{.QualityLevel{"SETTINGS_QUALITY", "", m_changed},
                           .Use60FPS{"SETTINGS_USE_60FPS", false, m_changed}};
  CommonGroup m_common{.Notifications{"SETTINGS_PUSH_NOTIFY", m_preset.pushNotifications, m_changed},
                       .Language{"SETTINGS_LANG", "", m_changed},
                       .helpUrl = m_preset.supportURL};
  SocialGroup m_social{.fbUrl = m_preset.fbtURL, .vkUrl = m_preset.vkURL};
};

}  // namespace

template <class T> SettingValue<T>::SettingValue(std::string key, T defaultValue, Delegate<> settingsChanged)
    : m_key(std::move(key)), m_value(Stored(m_key, defaultValue)), m_settingsChanged(std::move(settingsChanged)) {}

template <class T> void SettingValue<T>::SetValue(T value) {
  if (value == m_value) return;
  m_value = value;
  Store(m_key, m_value);
  IClientSettings::OptionStored().Raise(m_key, ToText(m_value));
  m_settingsChanged();
  Changed.Raise(m_value);
}

template class SettingValue<bool>;
template class SettingValue<float>;
template class SettingValue<std::string>;

Event<std::string_view, std::string_view>& IClientSettings::OptionStored() {
  static Global<Event<std::string_view, std::string_view>> event;
  return *event;
}

void IClientSettings::CommonGroup::OpenHelpURL() const { OpenUrl(helpUrl); }
void IClientSettings::SocialGroup::OpenFbURL() const { OpenUrl(fbUrl); }
void IClientSettings::SocialGroup::OpenVkURL() const { OpenUrl(vkUrl); }

void ClientSettingsInit(IIoC& services) { services.Register<IClientSettings, ClientSettings>(); }

static const Registered<ClientSettingsPreset> registered;

}  // namespace game
