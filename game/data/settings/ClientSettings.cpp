#include "engine/assets/Asset.h"
#include "engine/audio/Sounds.h"
#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "game/audio/AudioHelper.h"
#include "game/data/settings/ClientSettingsPreset.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/tools/Format.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"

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

// The build's preset, or default values if it is missing.
const ClientSettingsPreset& LoadPreset() {
  if (const auto preset = Resources::Load<ClientSettingsPreset>("Settings/ClientSettingsPreset")) return *preset;
  static Global<std::optional<ClientSettingsPreset>> defaults;
  if (!*defaults) Log::Error("Settings/ClientSettingsPreset is missing");
  return *defaults ? **defaults : defaults->emplace();
}

class ClientSettings final : public Tracked, public IClientSettings {
 public:
  ClientSettings() {
    Changed += {this, &ClientSettings::ApplyVolumes};
    CoroutineExtention::Run(ApplyVolumesOnceReady(this));
  }

  ControlsGroup& Controls() override { return m_controls; }
  SoundGroup& Sound() override { return m_sound; }
  GraphicsGroup& Graphics() override { return m_graphics; }
  CommonGroup& Common() override { return m_common; }
  SocialGroup& Social() override { return m_social; }
  const ClientSettingsPreset& Container() const override { return m_preset; }

 private:
  static Routine ApplyVolumesOnceReady(Ref<ClientSettings> settings) {
    co_await until([settings] { return !settings || Sounds::AreReady(); });
    if (settings) settings->ApplyVolumes();
  }
  void ApplyVolumes() {
    AudioHelper::ChangeBusVolume("SFX", m_sound.SoundLevel);
    AudioHelper::changeMusicVolume(m_sound.MusicLevel);
  }

  const ClientSettingsPreset& m_preset = LoadPreset();
  ControlsGroup m_controls;
  SoundGroup m_sound;
  GraphicsGroup m_graphics;
  CommonGroup m_common{.helpUrl = m_preset.supportURL};
  SocialGroup m_social{.fbUrl = m_preset.fbtURL, .vkUrl = m_preset.vkURL};
};

}  // namespace

template <class T> std::vector<SettingValue<T>*>& SettingValue<T>::All() {
  static std::vector<SettingValue*> all;
  return all;
}

template <class T> SettingValue<T>::SettingValue(std::string_view key, T defaultValue)
    : m_key(key), m_value(Stored(m_key, defaultValue)) {
  All().push_back(this);
}
template <class T> SettingValue<T>::SettingValue(std::string_view key, T ClientSettingsPreset::*defaultValue)
    : SettingValue(key, LoadPreset().*defaultValue) {}
template <class T> SettingValue<T>::~SettingValue() { std::erase(All(), this); }

template <class T> void SettingValue<T>::SetValue(T value) {
  if (value == m_value) return;
  m_value = value;
  Store(m_key, m_value);
  IClientSettings::OptionStored().Raise(m_key, ToText(m_value));
  TheGame::ioc().getClass<IClientSettings>()->Changed.Raise();
  Broadcaster::Raise(SettingsChanged{});
  Changed.Raise(m_value);
}

template <class T> SettingValue<T>* IClientSettings::Find(std::string_view key) const {
  const auto found = FindBy(SettingValue<T>::All(), key, &SettingValue<T>::m_key);
  return found ? *found : nullptr;
}

template class SettingValue<bool>;
template class SettingValue<float>;
template class SettingValue<std::string>;
template SettingValue<bool>* IClientSettings::Find(std::string_view) const;
template SettingValue<float>* IClientSettings::Find(std::string_view) const;
template SettingValue<std::string>* IClientSettings::Find(std::string_view) const;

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
