#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Bus.h"
#include "game/hud/layout/ConfigurableElement.h"
#include "game/hud/layout/ControlsLayout.h"
#include "game/input/IInputController.h"

namespace game {
namespace {

// Keeps the controls of the running battle where the player wants them. Who plays by keys sees a row of small signs
// with their keys instead, and none for what the mouse does.
class PanelBattleControlls final : public Component {
 public:
  void OnCreate() override {
    Bus::On<LayoutChanged>() += {this, &PanelBattleControlls::RefreshLayout};
    RefreshLayout();
  }
  void OnStart() override {
    if (const auto input = FindController<IInputController>())
      input->PlayedByKeys += {this, &PanelBattleControlls::ShowKeys};
  }
  static void Fields(auto&& field) { field("_elements", &PanelBattleControlls::m_elements); }

 private:
  void RefreshLayout() {
    if (!m_showsKeys) ControlsLayout::Stored().ApplyTo(m_elements);
  }

  void ShowKeys(bool on) {
    constexpr float Size = 0.62f, Step = 104;
    m_showsKeys = on;
    Vec2 place{-72, 78};
    for (const Ref<ConfigurableElement>& element : m_elements) {
      SceneObject& pad = element->Object();
      const Ref<SceneObject> key = pad.FindChild("key");
      const bool hasKey = key && !key->Find<Text>()->text.empty();
      pad.SetLocalScale(Vec3(on && !hasKey ? 0 : 1));
      if (!hasKey) continue;
      key->SetActive(on);
      pad.Find<Graphic>()->Enable(!on);
      if (on) element->Restore({.Scale = Size, .AnchoredPosition = place});
      place.x -= Step;
    }
    RefreshLayout();
  }

  std::vector<Ref<ConfigurableElement>> m_elements;
  bool m_showsKeys = false;
};
const Registered<PanelBattleControlls> registered;

// What only who plays by fingers needs to see or touch.
class ForFingers final : public Component {
 public:
  void OnStart() override {
    if (const auto input = FindController<IInputController>())
      input->PlayedByKeys += {this, [this](bool byKeys) { Object().SetLocalScale(Vec3(byKeys ? 0 : 1)); }};
  }
  static void Fields(auto&&) {}
};
const Registered<ForFingers> registeredForFingers;

}  // namespace
}  // namespace game
