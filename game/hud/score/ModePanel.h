#pragma once
#include <vector>

#include "engine/ui/Canvas.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/hud/IBattleWidget.h"

namespace game {

// How the battle stands, for some game modes. In the others there is nothing of it.
class ModePanel : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override;
  static void Fields(auto&& field) { field("_gameModes", &ModePanel::m_gameModes); }

 protected:
  virtual void OnActive() {}             // once, if its mode is played
  virtual void OnPlayerInfoChanged() {}  // and right after that
  IBattleModeController& Mode() const { return *m_mode; }
  IBattleSceneController& Battle() const { return *m_battle; }

 private:
  std::vector<GameModeType> m_gameModes;
  Ref<IBattleModeController> m_mode;
  Ref<IBattleSceneController> m_battle;
};

}  // namespace game
