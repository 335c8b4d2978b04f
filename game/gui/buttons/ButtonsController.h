#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/gui/buttons/AdditionalParams.h"

namespace engine {
class Material;
}

namespace game {

class SpecialButton;
class SpecialToggle;
class TopCanvas;

enum class ArrowTarget { Top, TopRight, Right, BottomRight, Bottom, BottomLeft, Left, TopLeft, None };

// Knows every special button, and leads the player to the right one. What is set up for a button that doesn't exist yet
// waits until that button registers.
class ButtonsController : public Tracked {
 public:
  static ButtonsController& Instance();
  void LockAllButtons(bool locked);

  // These set up the button with that name, now or as soon as it registers.
  void SetButtonEnabled(std::string_view name, bool enabled, const AdditionalParams& params = {});
  void AddButtonArrow(std::string_view name, ArrowTarget target, const AdditionalParams& params = {});
  void AddButtonMaterial(std::string_view name, const AdditionalParams& params = {});
  void AddButtonListener(std::string_view name, Delegate<> onClick, const AdditionalParams& params = {});
  void AddBeforeClickButtonListener(std::string_view name, Delegate<> beforeClick, const AdditionalParams& params = {});

  // These undo setups of all visible buttons whose name contains `name`. Setups that still wait for a button stay.
  void RemoveButtonArrow(std::string_view name);
  void RemoveButtonMaterial(std::string_view name);
  void RemoveButtonListener(std::string_view name, const Delegate<>& onClick);
  // Removes the listener from hidden buttons, too.
  void RemoveBeforeClickButtonListener(std::string_view name, const Delegate<>& beforeClick);

  void SetAllButtonsEnabled(bool enabled);
  void SetNewButtonEnableStatus(std::optional<bool> enabled) { m_newButtonEnableStatus = enabled; }
  void RenameButtons(std::string_view oldName, std::string_view newName);
  void ClearCurrentSetups();
  void Disable();  // forgets all buttons, and new ones aren't taken until Enable
  void Enable() { m_enabled = true; }

  // How arrows and highlights look; set it before the first one is added.
  void SetArrowPrefab(const SceneObject& arrow, float startRotation);  // startRotation: degrees that make it point down
  void SetArrowContainer(TopCanvas& canvas);
  void SetSelectedButtonMaterial(Ref<engine::Material> material) { m_selectedButtonMaterial = material; }
  void SetArrowsVisibility(bool visible);

  // Called by the buttons.
  void RegisterButton(SpecialButton& button);
  void UnregisterButton(SpecialButton& button);
  void RegisterToggle(SpecialToggle& toggle);
  void UnregisterToggle(SpecialToggle& toggle);
  void DropButtonEffects(SpecialButton& button);

 private:
  struct SetupButton {
    std::string name;
    AdditionalParams params;
    std::function<void(SpecialButton&)> apply;
    bool Fits(const SpecialButton& button) const;
  };
  using Setup = std::shared_ptr<const SetupButton>;

  template <class Widget> void LockInBatch(Widget& widget, bool locked);
  std::vector<Ref<SpecialButton>> FindNamed(std::string_view part) const;
  std::vector<Ref<SpecialButton>> FindVisible(std::string_view part) const;
  void Add(SetupButton setup);
  Ref<SpecialButton> Choose(const SetupButton& setup) const;
  void TryApplySetupToButton(SpecialButton& button);
  void PlaceArrow(SpecialButton& button, ArrowTarget target, const AdditionalParams& params);
  void Highlight(SpecialButton& button);
  void RemoveArrow(std::uint32_t button);
  void RemoveHighlight(std::uint32_t button);

  std::vector<Ref<SpecialButton>> m_buttons;  // in order of registration; listed twice if registered twice
  std::vector<Ref<SpecialToggle>> m_toggles;
  bool m_enabled = true;
  const Tracked m_batchLockToken, m_tutorialLockToken, m_tutorialMaterialToken;

  std::set<std::uint32_t> m_namedButtons;  // ids of buttons that had a name when they registered
  std::vector<Setup> m_setupButtons;       // setups for buttons that register later
  std::optional<bool> m_newButtonEnableStatus;
  Ref<const SceneObject> m_arrowPrefab;
  float m_arrowStartRotation = 0;
  Ref<TopCanvas> m_arrowsContainer;
  Ref<engine::Material> m_selectedButtonMaterial;
  std::map<std::uint32_t, Ref<SceneObject>> m_arrows, m_imagesWithMaterials;  // by the button's id
};

}  // namespace game
