#include "engine/ui/Canvas.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Lets developers hide the battle's screen to make films. It still takes touches.
class ToggleBattleUI final : public Component {
 public:
  void OnCreate() override {
    SettingsModel::Instance().SettingsChanged += {this, &ToggleBattleUI::UpdateView};
    UpdateView();
  }
  static void Fields(auto&& field) { field(Names<&ToggleBattleUI::m_groups>); }

 private:
  void UpdateView() {
    const bool isShown = SettingsModel::Instance().CurrentConfig().BattleUIEnabled;
    for (const Ref<CanvasGroup>& group : m_groups) group->SetAlpha(isShown ? 1 : 0);
  }

  std::vector<Ref<CanvasGroup>> m_groups;
};
const Registered<ToggleBattleUI> registered;

}  // namespace
}  // namespace game
