#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "game/lobby/interaction/Interaction.h"

namespace engine {
class Collider;
struct Sprite;
}  // namespace engine

namespace game {

class InteractableObject;
class InteractionButton;
class InteractionMenu;
class InteractionView;
class LobbyPlayerController;
class NestedInteractionView;
class SnapableScrollView;

// The button that appears near a thing or person that the player can do something with, and the menu behind it.
class InteractionPanel final : public Component {
 public:
  static Ref<InteractionPanel> Instance();
  Event<bool> InteractionButtonStateChanged;  // true: the button is visible now
  Event<bool> InteractionMenuStateChanged;    // true: the menu is open now

  bool CloseMenu();  // false: it wasn't open

  void OnCreate() override;
  void OnLateFrame() override;

  static void Fields(auto&& field) {
    using T = InteractionPanel;
    field(Names<&T::m_interactionButton, &T::m_interactionMenu, &T::m_scrollView, &T::m_rootInteractions,
                &T::m_nestedInteractions, &T::m_backInteractionIcon, &T::m_defaultObjectIcon,
                &T::m_defaultInteractionIcon, &T::m_interactionAngle, &T::m_rebuildIfInteractionCountChanged>);
  }

 private:
  void OnPlayer(Ref<LobbyPlayerController> player);
  void OnTriggerEntered(Collider& other);
  void OnTriggerExited(Collider& other);
  bool IsValid(const InteractableObject& object) const;  // whether the camera looks towards it

  void OnMainButton();
  void TryHide();
  void OnRangeChanged();
  void RebuildRoots();
  std::vector<Interaction> Roots() const;

  void OnRootChosen(const Interaction& root);
  void ShowIconOf(const Interaction& root);  // on the button
  void OnEntryChosen(const Interaction& entry);
  void Open(const Interaction& list);
  void AnimateIcons(bool isUp);

  Ref<InteractionButton> m_interactionButton;
  Ref<InteractionMenu> m_interactionMenu;
  Ref<SnapableScrollView> m_scrollView;
  std::vector<Ref<InteractionView>> m_rootInteractions;
  std::vector<Ref<NestedInteractionView>> m_nestedInteractions;
  Ref<Sprite> m_backInteractionIcon, m_defaultObjectIcon, m_defaultInteractionIcon;
  float m_interactionAngle = 40;  // degrees to either side of where the camera looks
  bool m_rebuildIfInteractionCountChanged = false;

  Ref<LobbyPlayerController> m_player;
  std::vector<Ref<InteractableObject>> m_interactions;  // in range
  std::vector<Interaction> m_interactionStack;          // the opened lists; the last one is shown
};

}  // namespace game
