#include "engine/render/Window.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/GuiController.h"
#include "game/hud/layout/ElementDataCollection.h"

namespace game {
namespace {

// The battle's controls, as ButtonConfiguratorScreen shows them.
class ElementConfigurator final : public Component {
 public:
  void OnCreate() override { Revert(); }
  void Revert() { ElementDataCollection::Stored().ApplyTo(m_elements); }
  void Save() {  // also copies the layout to the clipboard, so that players can send it to each other
    for (const Ref<ConfigurableElement>& element : m_elements) KeepInReach(*element);
    const std::string layout = ElementDataCollection::Of(m_elements).ToJson();
    m_settings->Controls().LayoutConfiguration.SetValue(layout);
    Window::Copy(layout);
  }
  static void Fields(auto&& field) { field(Names<&ElementConfigurator::m_elements>); }

 private:
  // Moves a control that is off the screen back onto it. The stick has to stay in the lower left quarter: elsewhere it
  // doesn't work.
  void KeepInReach(const ConfigurableElement& element) const {
    SceneObject& object = element.Object();
    Rect reach = RectOf(Object())->Area();
    if (element.Id() == "stick") reach.size *= 0.5f;
    const Rect own = RectOf(object)->Area();
    const Vec2 low = reach.min - own.min, high = low + reach.size - own.size;
    object.SetLocalPosition(Vec3(glm::clamp(Vec2(object.LocalPosition()), low, high), 0));
  }

  std::vector<Ref<ConfigurableElement>> m_elements;
  LazyInjection<IClientSettings> m_settings;
};
const Registered<ElementConfigurator> registeredConfigurator;

class ConfigurableElementController;

// An editor in which players arrange the controls of a battle.
class ButtonConfiguratorScreen final : public GuiController {
 public:
  void SetSelectedElement(Ref<ConfigurableElementController> element);
  void SlideValueChanged();
  void Back() {
    m_configurator->Revert();
    Close();
  }
  void Apply() {
    m_configurator->Save();
    Broadcaster::Raise(ButtonsConfigurationChanged{});
    Close();
  }
  bool OnAndroidBackButton() override {
    Back();
    return true;
  }
  void OnCreate() override {
    GuiController::OnCreate();
    SetSelectedElement(nullptr);
  }
  void Dispose() override {
    GuiController::Dispose();
    Broadcaster::Raise(ControllSettingsOpened{false});
  }

  static void Fields(auto&& field) {
    GuiController::Fields(field);
    using T = ButtonConfiguratorScreen;
    field(Names<&T::m_configurator, &T::m_sizeSlider, &T::SlideValueChanged, &T::Back, &T::Apply>);
  }

 private:
  Ref<ElementConfigurator> m_configurator;
  Ref<Slider> m_sizeSlider;
  Ref<ConfigurableElementController> m_currentSelectedController;
};

// On each control in the editor: a touch selects the control, a drag moves it.
class ConfigurableElementController final : public Component, public PointerDown, public PointerDrag {
 public:
  ConfigurableElement& Element() const { return *Object().Find<ConfigurableElement>(); }
  float MinScale() const { return m_minScale; }
  float MaxScale() const { return m_maxScale; }
  void SetColor(const Color& color) {
    constexpr float Seconds = 0.1f;
    for (const Ref<Graphic>& graphic : m_graphcs) graphic->FadeColor(color, Seconds, /*alphaToo=*/false);
  }

  void OnPointerDown(PointerEvent&) override {
    Object().FindInParents<ButtonConfiguratorScreen>()->SetSelectedElement(this);
  }
  void OnDrag(PointerEvent& pointer) override {
    if (m_moveable) Object().SetPosition(Object().Position() + Vec3(pointer.delta, 0));
  }

  static void Fields(auto&& field) {
    using T = ConfigurableElementController;
    field(Names<&T::m_minScale, &T::m_maxScale, &T::m_moveable, &T::m_graphcs>);
  }

 private:
  float m_minScale = 0.2f, m_maxScale = 2;
  bool m_moveable = true;
  std::vector<Ref<Graphic>> m_graphcs;
};
const Registered<ConfigurableElementController> registeredController;

void ButtonConfiguratorScreen::SetSelectedElement(Ref<ConfigurableElementController> element) {
  constexpr Color Selected{0.56f, 0.81f, 0.44f, 1};
  // Deselects first: SetRange may change the slider's value, which would resize the control that was selected before.
  if (const auto last = std::exchange(m_currentSelectedController, nullptr)) last->SetColor(Color());
  m_sizeSlider->Object().SetActive(bool(element));
  if (element) {
    element->SetColor(Selected);
    m_sizeSlider->SetRange(element->MinScale(), element->MaxScale());
    m_sizeSlider->SetQuietly(element->Element().Scale());
  }
  m_currentSelectedController = element;
  Broadcaster::Raise(ControllSettingsOpened{true});
}

void ButtonConfiguratorScreen::SlideValueChanged() {
  if (m_currentSelectedController) m_currentSelectedController->Element().SetScale(m_sizeSlider->Value());
}

const Registered<ButtonConfiguratorScreen> registered;

}  // namespace
}  // namespace game
