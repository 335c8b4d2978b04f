#include <algorithm>
#include <optional>

#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/gui/IInventoryScreen.h"
#include "game/gui/Presenters.h"
#include "game/lobby/LobbyFooter.h"
#include "game/screens/SocialSignIn.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

// A control that shows a setting and changes it.
template <class T> class SettingsValueObserver : public Component {
 public:
  void Init(SettingValue<T>& setting) {  // which outlives it
    m_setting = &setting;
    UpdateView(setting.Value());
  }

 protected:
  virtual void UpdateView(const T&) = 0;  // shows, and writes nothing
  void SetValue(T value) {
    if (m_setting) m_setting->SetValue(std::move(value));
  }

 private:
  SettingValue<T>* m_setting = nullptr;
};

class SettingsBoolObserver final : public SettingsValueObserver<bool> {
 public:
  void OnCreate() override {
    m_toggle->changed += {this, [this](bool on) { SetValue(on); }};
  }
  static void Fields(auto&& field) { field(Names<&SettingsBoolObserver::m_toggle>); }

 private:
  void UpdateView(const bool& value) override { m_toggle->SetQuietly(value); }
  Ref<Toggle> m_toggle;
};
const Registered<SettingsBoolObserver> registeredBool;

class SettingsFloatObserver final : public SettingsValueObserver<float> {
 public:
  void OnCreate() override {
    m_slider->SetRange(std::min(m_sliderMinValue, m_sliderMaxValue), m_sliderMaxValue);
    m_slider->changed += {this, [this](float value) { SetValue(value); }};
  }
  static void Fields(auto&& field) {
    using T = SettingsFloatObserver;
    field(Names<&T::m_slider, &T::m_sliderMinValue, &T::m_sliderMaxValue>);
  }

 private:
  void UpdateView(const float& value) override { m_slider->SetQuietly(value); }
  Ref<Slider> m_slider;
  float m_sliderMinValue = 0, m_sliderMaxValue = 10;
};
const Registered<SettingsFloatObserver> registeredFloat;

// One of several texts, each with a toggle.
class SettingsToggleGroupObserver final : public SettingsValueObserver<std::string> {
 public:
  void OnCreate() override {
    for (const ToggleStringPair& choice : m_toggles) {
      choice.toggle->changed += {this, [this, key = choice.key](bool on) {
                                   if (on) SetValue(key);
                                 }};
    }
  }
  static void Fields(auto&& field) { field(Names<&SettingsToggleGroupObserver::m_toggles>); }

 private:
  struct ToggleStringPair {
    std::string key;
    Ref<Toggle> toggle;
  };
  void UpdateView(const std::string& value) override {
    for (const ToggleStringPair& choice : m_toggles) {
      if (choice.key == value) choice.toggle->SetQuietly(true);
    }
  }
  std::vector<ToggleStringPair> m_toggles;
};
const Registered<SettingsToggleGroupObserver> registeredChoice;

// A page of the settings. Its canvas is enabled while it is seen.
class SettingsGroupBase : public Component {
 public:
  virtual void Init(IGuiManager& gui) = 0;  // once, as the screen opens
  void SetActive(bool active) { m_canvas->Enable(active); }

  static void Fields(auto&& field) { field(Names<&SettingsGroupBase::m_canvas>); }

 protected:
  IClientSettings& Settings() const { return *m_settings.instance(); }

 private:
  Ref<Canvas> m_canvas;
  LazyInjection<IClientSettings> m_settings;
};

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

// The player's settings, a tab for each group. A change is stored at once.
class NewSettingsScreen final : public InventoryScreen {
 public:
  void OnStart() override {
    for (const SettingGroups& group : m_groups) {
      group.controlGroup->Init(GuiManager());
      group.button->clicked += {this, [this, shown = group.controlGroup] { OnGroupSelected(*shown); }};
    }
    OnGroupSelected(*m_groups.front().controlGroup);
  }
  static void Fields(auto&& field) {
    InventoryScreen::Fields(field);
    field(Names<&NewSettingsScreen::m_groups>);
  }

 private:
  struct SettingGroups {
    Ref<Button> button;
    Ref<SettingsGroupBase> controlGroup;
  };
  void OnGroupSelected(const SettingsGroupBase& selected) {
    for (const SettingGroups& group : m_groups) group.controlGroup->SetActive(group.controlGroup.Get() == &selected);
  }

  std::vector<SettingGroups> m_groups;
};
const Registered<NewSettingsScreen> registered;

}  // namespace

// The bar gives the way back. In a battle there is none, so it comes and goes with the screen.
void ShowSettings() {
  IGuiManager& gui = Gui();
  Ref<LobbyFooter> footer = gui.TryGet<LobbyFooter>();
  const bool isBorrowed = bool(footer);
  if (!footer) {
    footer = gui.Show<LobbyFooter>(DisplayMode::Persistent);
    footer->Init();
  }
  footer->SetHeaderVisible(false);
  footer->SetActiveRightGroup(false);
  gui.Show<NewSettingsScreen>()->OnClosed += {footer.Get(), [footer, isBorrowed] {
                                                if (!isBorrowed) return footer->Close();
                                                footer->SetHeaderVisible(true);
                                                footer->SetActiveRightGroup(true);
                                              }};
}

}  // namespace game
