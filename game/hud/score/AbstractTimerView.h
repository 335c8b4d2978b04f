#pragma once
#include "engine/ui/Canvas.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/hud/IBattleWidget.h"

namespace game {

// How the battle stands, as far as its mode has to do with it. Otherwise there is nothing of it, as for developers.
class AbstractTimerView : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override;

 protected:
  virtual bool IsPlayed() const = 0;
  virtual void OnActive() {}               // once, if it is played
  virtual void OnPlayerInfoChanged() {}    // and right after that
  static constexpr float LastSeconds = 6;  // TimeToEndLabel counts them, where else the news stand
  IBattleModeController& Mode() const { return *m_mode; }
  IBattleSceneController& Battle() const { return *m_battle; }

 private:
  Ref<IBattleModeController> m_mode;
  Ref<IBattleSceneController> m_battle;
};

}  // namespace game
