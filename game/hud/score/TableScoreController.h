#pragma once
#include <span>
#include <vector>

#include "engine/ui/UiRect.h"
#include "game/gui/GuiController.h"

namespace game {

struct IGamePlayerController;
struct StatPlayer;
class TableScorePlayerSlot;

// All players of the battle, the best first; in a team battle one's own team is on the left. Closes on respawn.
class TableScoreController final : public GuiController {
 public:
  void SetKiller(Ref<IGamePlayerController> player);                   // marks that player's row; null: none
  Ref<engine::UiRect> ButtonParent() const { return m_buttonParent; }  // where PanelDeathScreen puts its own button

  void OnCreate() override;
  void OnStart() override;
  static void Fields(auto&& field) {
    using T = TableScoreController;
    GuiController::Fields(field);
    field(Names<&T::m_dmTable, &T::m_tdmTable, &T::m_slots, &T::m_buttonParent, &T::m_myInfoBar, &T::m_killerInfoBar>);
  }

 private:
  using Players = std::vector<Ref<StatPlayer>>;
  void OnUpdate();
  bool IsKiller(const StatPlayer& row) const;
  void Fill(std::span<const Ref<TableScorePlayerSlot>> slots, const Players& players);

  Ref<CanvasGroup> m_dmTable, m_tdmTable;
  std::vector<Ref<TableScorePlayerSlot>> m_slots;  // in a team battle the second half is for enemies
  Ref<engine::UiRect> m_buttonParent;
  Ref<SceneObject> m_myInfoBar, m_killerInfoBar;
  Ref<IGamePlayerController> m_killerPlayer;
};

}  // namespace game
