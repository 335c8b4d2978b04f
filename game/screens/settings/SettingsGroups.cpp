#include "game/screens/settings/SettingsGroups.h"

#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/screens/SocialSignIn.h"
#include "game/screens/settings/SettingsObservers.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

class CommonGroup final : public SettingsGroupBase {
 public:
  void Init(IGuiManager&) override {
    m_language->Init(Settings().Common().Language);
    Settings().Common().Language.Changed += {this, &CommonGroup::OnLanguageChanged};
  }
  void OpenSupport() { Settings().Common().OpenHelpURL(); }
  static void Fields(auto&& field) {
    SettingsGroupBase::Fields(field);
    field(Names<&CommonGroup::m_language, &CommonGroup::OpenSupport>);
  }

 private:
  // All texts are loaded anew.
  void OnLanguageChanged(std::string) { FindController<IConnectionController>()->HardReconnect(false); }
  Ref<SettingsToggleGroupObserver> m_language;
};
const Registered<CommonGroup> registeredCommon;

class ControlGroup final : public SettingsGroupBase {
 public:
  void Init(IGuiManager& gui) override {
    m_gui = gui;
    IClientSettings::ControlsGroup& controls = Settings().Controls();
    m_autoShoot->Init(controls.AutoShoot);
    m_autoAim->Init(controls.AutoAim);
    m_autoChagneWeapon->Init(controls.AutoChangeWeapon);
    m_doNotChangeOnSniper->Init(controls.DoNotAutoChangeToSniper);
    m_showOtherKills->Init(controls.ShowOtherKills);
    m_vibration->Init(controls.Vibration);
    m_autoKnifeAttck->Init(controls.AutoKnife);
    m_camerSens->Init(controls.CameraSens);
  }
  void OpenLayout() { m_gui->Show("ButtonConfiguratorScreen"); }
  static void Fields(auto&& field) {
    SettingsGroupBase::Fields(field);
    using T = ControlGroup;
    field(Names<&T::m_autoShoot, &T::m_autoAim, &T::m_autoChagneWeapon, &T::m_doNotChangeOnSniper, &T::m_showOtherKills,
                &T::m_vibration, &T::m_autoKnifeAttck, &T::m_camerSens, &T::OpenLayout>);
  }

 private:
  Ref<SettingsBoolObserver> m_autoShoot, m_autoAim, m_autoChagneWeapon, m_doNotChangeOnSniper, m_showOtherKills;
  Ref<SettingsBoolObserver> m_vibration, m_autoKnifeAttck;
  Ref<SettingsFloatObserver> m_camerSens;
  Ref<IGuiManager> m_gui;
};
const Registered<ControlGroup> registeredControls;

class GraphicsGroup final : public SettingsGroupBase {
 public:
  void Init(IGuiManager&) override { m_quality->Init(Settings().Graphics().QualityLevel); }
  static void Fields(auto&& field) {
    SettingsGroupBase::Fields(field);
    field(Names<&GraphicsGroup::m_quality>);
  }

 private:
  Ref<SettingsToggleGroupObserver> m_quality;
};
const Registered<GraphicsGroup> registeredGraphics;

class SettingsSoundGroup final : public SettingsGroupBase {
 public:
  void Init(IGuiManager&) override {
    m_soundLevel->Init(Settings().Sound().SoundLevel);
    m_musicLevel->Init(Settings().Sound().MusicLevel);
  }
  static void Fields(auto&& field) {
    SettingsGroupBase::Fields(field);
    field(Names<&SettingsSoundGroup::m_soundLevel, &SettingsSoundGroup::m_musicLevel>);
  }

 private:
  Ref<SettingsFloatObserver> m_soundLevel, m_musicLevel;
};
const Registered<SettingsSoundGroup> registeredSound;

class SocialGroup final : public SettingsGroupBase {
 public:
  void Init(IGuiManager&) override { m_signIn.emplace(m_fbLoginButtonImage, m_fbLoginButtonText); }
  void OpenCommunity() { Settings().Social().OpenFbURL(); }
  void OpenNews() { Settings().Social().OpenVkURL(); }
  void LogInOrOut() { m_signIn->LogInOrOut(); }
  static void Fields(auto&& field) {
    SettingsGroupBase::Fields(field);
    using T = SocialGroup;
    field(Names<&T::m_fbLoginButtonImage, &T::m_fbLoginButtonText, &T::OpenCommunity, &T::OpenNews, &T::LogInOrOut>);
  }

 private:
  Ref<Image> m_fbLoginButtonImage;
  Ref<Text> m_fbLoginButtonText;
  std::optional<SocialSignIn> m_signIn;
};
const Registered<SocialGroup> registeredSocial;

}  // namespace
}  // namespace game
