#include <algorithm>
#include <optional>
#include <vector>

#include "engine/core/Device.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/IInventoryScreen.h"
#include "game/gui/Presenters.h"
#include "game/lobby/LobbyFooter.h"
#include "game/screens/SocialSignIn.h"
#include "game/session/IConnectionController.h"
#include "game/session/match/IMatchController.h"

namespace game {
namespace {

// A control that shows and changes the setting with the key m_setting.
template <class T> class SettingsValueObserver : public Component {
 public:
  void OnCreate() override {
    m_value = TheGame::ioc().getClass<IClientSettings>()->Find<T>(m_setting);
    if (!m_value) return CinderLog::LogError("There is no setting {0}", m_setting);
    UpdateView(m_value->Value());
  }
  static void Fields(auto&& field) { field(Names<&SettingsValueObserver::m_setting>); }

 protected:
  virtual void UpdateView(const T&) = 0;  // shows the value, and must not store it
  void SetValue(T value) {
    if (m_value) m_value->SetValue(std::move(value));
  }

 private:
  std::string m_setting;
  SettingValue<T>* m_value = nullptr;  // lives longer than this control
};

class SettingsBoolObserver final : public SettingsValueObserver<bool> {
 public:
  void OnCreate() override {
    SettingsValueObserver::OnCreate();
    m_toggle->changed += {this, [this](bool on) { SetValue(on); }};
  }
  static void Fields(auto&& field) {
    SettingsValueObserver::Fields(field);
    field(Names<&SettingsBoolObserver::m_toggle>);
  }

 private:
  void UpdateView(const bool& value) override { m_toggle->SetQuietly(value); }
  Ref<Toggle> m_toggle;
};
const Registered<SettingsBoolObserver> registeredBool;

class SettingsFloatObserver final : public SettingsValueObserver<float> {
 public:
  void OnCreate() override {
    m_slider->SetRange(std::min(m_sliderMinValue, m_sliderMaxValue), m_sliderMaxValue);
    SettingsValueObserver::OnCreate();
    m_slider->changed += {this, [this](float value) { SetValue(value); }};
  }
  static void Fields(auto&& field) {
    using T = SettingsFloatObserver;
    SettingsValueObserver::Fields(field);
    field(Names<&T::m_slider, &T::m_sliderMinValue, &T::m_sliderMaxValue>);
  }

 private:
  void UpdateView(const float& value) override { m_slider->SetQuietly(value); }
  Ref<Slider> m_slider;
  float m_sliderMinValue = 0, m_sliderMaxValue = 10;
};
const Registered<SettingsFloatObserver> registeredFloat;

// Shows a setting whose value is the name of one of the toggles below this object.
class SettingsToggleGroupObserver final : public SettingsValueObserver<std::string> {
 public:
  void OnCreate() override {
    m_toggles = Object().FindAllInChildren<Toggle>(Which::All);
    SettingsValueObserver::OnCreate();
    for (const Ref<Toggle>& toggle : m_toggles) {
      toggle->changed += By(this, [this, toggle](bool on) {
        if (on) SetValue(toggle->Object().name);
      });
    }
  }

 private:
  void UpdateView(const std::string& value) override {
    for (const Ref<Toggle>& toggle : m_toggles) {
      if (toggle->Object().name == value) toggle->SetQuietly(true);
    }
  }
  std::vector<Ref<Toggle>> m_toggles;
};
const Registered<SettingsToggleGroupObserver> registeredChoice;

// The language, which can't be changed while there is a battle, and the way to the game's support.
class CommonGroup final : public Component {
 public:
  void OnStart() override {
    m_settings->Common().Language.Changed += {this, &CommonGroup::OnLanguageChanged};
    const auto connection = FindController<IConnectionController>();
    const bool hasBattle = Matches().Matching() || (connection && connection->CurrentRoomType() == RoomType::Game);
    m_language->interactable = !hasBattle;
    m_language->SetAlpha(hasBattle ? 0.4f : 1);
    m_onlyInLobby->SetActive(hasBattle);
  }
  void OpenSupport() { m_settings->Common().OpenHelpURL(); }
  static void Fields(auto&& field) {
    field(Names<&CommonGroup::m_language, &CommonGroup::m_onlyInLobby, &CommonGroup::OpenSupport>);
  }

 private:
  // Loads the game anew, with all texts. That would end a battle, so OnStart locks the language while there is one.
  void OnLanguageChanged(std::string) { FindController<IConnectionController>()->HardReconnect(false); }
  Ref<CanvasGroup> m_language;
  Ref<SceneObject> m_onlyInLobby;
  LazyInjection<IClientSettings> m_settings;
};
const Registered<CommonGroup> registeredCommon;

class ControlGroup final : public Component {
 public:
  void OnStart() override {
    for (const Ref<SceneObject>& row : m_forFingers) row->SetActive(Device::Current().hasTouchScreen);
    for (const Ref<SceneObject>& row : m_forKeys) row->SetActive(Device::Current().hasKeyboard);
  }
  void OpenLayout() { Gui().Show("ButtonConfiguratorScreen"); }
  static void Fields(auto&& field) {
    field(Names<&ControlGroup::m_forFingers, &ControlGroup::m_forKeys, &ControlGroup::OpenLayout>);
  }

 private:
  std::vector<Ref<SceneObject>> m_forFingers, m_forKeys;
};
const Registered<ControlGroup> registeredControls;

class SocialGroup final : public Component {
 public:
  void OnStart() override { m_signIn.emplace(m_fbLoginButtonImage, m_fbLoginButtonText); }
  void OpenCommunity() { m_settings->Social().OpenFbURL(); }
  void OpenNews() { m_settings->Social().OpenVkURL(); }
  void LogInOrOut() { m_signIn->LogInOrOut(); }
  static void Fields(auto&& field) {
    using T = SocialGroup;
    field(Names<&T::m_fbLoginButtonImage, &T::m_fbLoginButtonText, &T::OpenCommunity, &T::OpenNews, &T::LogInOrOut>);
  }

 private:
  Ref<Image> m_fbLoginButtonImage;
  Ref<Text> m_fbLoginButtonText;
  std::optional<SocialSignIn> m_signIn;
  LazyInjection<IClientSettings> m_settings;
};
const Registered<SocialGroup> registeredSocial;

// The player's settings, a page for each tab. A change is stored at once.
class NewSettingsScreen final : public InventoryScreen {
 public:
  void OnStart() override {
    for (const SettingGroups& group : m_groups)
      group.button->clicked += {this, [this, page = group.page] { OnGroupSelected(page); }};
    OnGroupSelected(m_groups.front().page);
  }
  static void Fields(auto&& field) {
    InventoryScreen::Fields(field);
    field(Names<&NewSettingsScreen::m_groups>);
  }

 private:
  struct SettingGroups {
    Ref<Button> button;
    Ref<Canvas> page;
  };
  void OnGroupSelected(Ref<Canvas> selected) {
    for (const SettingGroups& group : m_groups) group.page->Enable(group.page == selected);
  }

  std::vector<SettingGroups> m_groups;
};
const Registered<NewSettingsScreen> registered;

}  // namespace

// The way back from the settings is a button in the lobby's bar. In a battle that bar opens and closes with them.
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
  gui.Show<NewSettingsScreen>()->OnClosed += By(footer.Get(), [footer, isBorrowed] {
    if (!isBorrowed) return footer->Close();
    footer->SetHeaderVisible(true);
    footer->SetActiveRightGroup(true);
  });
}

}  // namespace game
