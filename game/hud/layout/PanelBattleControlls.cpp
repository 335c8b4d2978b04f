#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/hud/layout/ElementDataCollection.h"
#include "game/input/IInputController.h"

namespace game {
namespace {

// Calls `show` now, and whenever the player changes between keys (true) and fingers (false).
void FollowHands(Delegate<bool> show) {
  const auto input = FindController<IInputController>();
  if (!input) return;
  show(input->IsPlayedByKeys());
  input->PlayedByKeys += std::move(show);
}

// Keeps the controls of the running battle where the player has put them. Who plays by keys sees two rows of small
// signs with their keys instead, and none for what the mouse does.
class PanelBattleControlls final : public Component {
 public:
  void OnCreate() override {
    Broadcaster::On<ButtonsConfigurationChanged>() += {this, &PanelBattleControlls::RefreshLayout};
    RefreshLayout();
  }
  void OnStart() override { FollowHands({this, &PanelBattleControlls::ShowKeys}); }
  static void Fields(auto&& field) { field(Names<&PanelBattleControlls::m_elements>); }

 private:
  void RefreshLayout() {
    if (!m_showsKeys) ElementDataCollection::Stored().ApplyTo(m_elements);
  }

  void ShowKeys(bool on) {
    constexpr float Size = 0.62f;
    constexpr Vec2 First{-72, 78}, Step{-96, 120};
    constexpr int InRow = 3;  // a fourth sign would cover the player's hands
    m_showsKeys = on;
    int shown = 0;
    for (const Ref<ConfigurableElement>& element : m_elements) {
      SceneObject& pad = element->Object();
      const Ref<SceneObject> key = pad.FindChild("key");
      const bool hasKey = key && !key->Find<Text>()->text.empty();
      pad.SetLocalScale(Vec3(on && !hasKey ? 0 : 1));
      if (!hasKey) continue;
      key->SetActive(on);
      pad.Find<Graphic>()->Enable(!on);
      const Vec2 place = First + Step * Vec2(shown % InRow, shown / InRow);
      if (on) element->Restore({.Scale = Size, .AnchoredPosition = place});
      ++shown;
    }
    RefreshLayout();
  }

  std::vector<Ref<ConfigurableElement>> m_elements;
  bool m_showsKeys = false;
};
const Registered<PanelBattleControlls> registered;

// Shows its object only to players who use fingers, or only to those who use keys.
class ShownFor final : public Component {
 public:
  void OnStart() override {
    Show(false);
    FollowHands({this, &ShownFor::Show});
  }
  static void Fields(auto&& field) { field(Names<&ShownFor::m_keys>); }

 private:
  void Show(bool byKeys) { Object().SetLocalScale(Vec3(byKeys == m_keys ? 1 : 0)); }

  bool m_keys = false;
};
const Registered<ShownFor> registeredShownFor;

// For players who use keys, moves its object from the bottom's middle into the left corner: there it hides no hands.
class AsideForKeys final : public Component {
 public:
  void OnStart() override { FollowHands({this, &AsideForKeys::Move}); }
  static void Fields(auto&&) {}

 private:
  void Move(bool byKeys) {
    constexpr float Margin = 24;
    UiRect& rect = *RectOf(Object());
    const float side = byKeys ? 0 : 0.5f;
    rect.SetAnchors({side, 0}, {side, 0});
    rect.SetPivot({side, 0});
    rect.SetAnchoredPosition({byKeys ? Margin : 0, rect.AnchoredPosition().y});
  }
};
const Registered<AsideForKeys> registeredAsideForKeys;

}  // namespace
}  // namespace game
