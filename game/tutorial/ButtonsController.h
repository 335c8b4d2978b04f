#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

class SpecialButton;

// On which side of its button an arrow stands.
enum class ArrowTarget { Top, Left };

// Leads the player to buttons by their names: to the visible one that came last, and to those that come later.
class ButtonsController : public Tracked {
 public:
  static ButtonsController& Instance();

  void AddButtonArrow(std::string_view name, ArrowTarget target);
  void AddButtonListener(std::string_view name, Delegate<> onClick);
  void ClearCurrentSetups();  // listeners that buttons have stay

  // Called by the buttons.
  void RegisterButton(SpecialButton& button);
  void UnregisterButton(SpecialButton& button);

 private:
  struct SetupButton {
    std::string name;
    std::function<void(SpecialButton&)> apply;
  };
  void Add(SetupButton setup);
  void PlaceArrow(SpecialButton& button, ArrowTarget target);

  std::vector<Ref<SpecialButton>> m_buttons;  // as they came
  std::vector<SetupButton> m_setupButtons;
  std::map<std::uint32_t, Ref<SceneObject>> m_arrows;  // by button
};

}  // namespace game
