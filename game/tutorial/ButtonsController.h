#pragma once
#include <string_view>
#include <vector>
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Material;
}

namespace game {

class SpecialButton;
class SpecialToggle;
struct HelpTooltip;

enum class ArrowTarget { Top, TopRight, Right, BottomRight, Bottom, BottomLeft, Left, TopLeft, None };
enum class TutorialButtonNameMatching { Exact, Contains };
enum class TutorialButtonOrderPriority { AlphabeticalLast, LastAdded };

struct AdditionalParams {
  bool inScene = false;  // the arrow is part of the button
  float scale = 1;
  bool consumable = true;  // for one button only
  TutorialButtonNameMatching buttonMatching = TutorialButtonNameMatching::Exact;
  TutorialButtonOrderPriority buttonPriority = TutorialButtonOrderPriority::LastAdded;
};

// Knows every special button, and leads the player to the right one. A wish for a button that isn't there yet waits for it.
class ButtonsController : public Tracked {
 public:
  static ButtonsController& Instance();
  void LockAllButtons(bool locked);

  void SetButtonEnabled(std::string_view name, bool enabled, const AdditionalParams& = {});
  void AddButtonArrow(std::string_view name, ArrowTarget, const AdditionalParams& = {});
  void AddButtonMaterial(std::string_view name, const AdditionalParams& = {});
  void AddButtonListener(std::string_view name, Delegate<>, const AdditionalParams& = {});
  void AddBeforeClickButtonListener(std::string_view name, Delegate<>, const AdditionalParams& = {});
  void RemoveButtonArrow(std::string_view name);  // of all whose name contains it, like the next
  void RemoveButtonMaterial(std::string_view name);
  void RemoveButtonListener(std::string_view name, const Delegate<>&);
  void RemoveBeforeClickButtonListener(std::string_view name, const Delegate<>&);
  void SetAllButtonsEnabled(bool);
  void SetArrowsVisibility(bool);
  void ClearCurrentSetups();

  // Called by the buttons.
  void RegisterButton(SpecialButton&);
  void UnregisterButton(SpecialButton&);
  void RegisterToggle(SpecialToggle&);
  void UnregisterToggle(SpecialToggle&);

 private:
  template <class Widget> void LockInBatch(Widget&, bool locked);

  std::vector<Ref<SpecialButton>> m_buttons;  // as they came; who comes twice is listed twice
  std::vector<Ref<SpecialToggle>> m_toggles;
  const Tracked m_batchLockToken;
};

}  // namespace game
