#pragma once
#include "engine/ui/Canvas.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/hud/IBattleWidget.h"

namespace game {

// Base of signs that tell how the battle stands. Each is only shown in its modes (IsPlayed), and never in
// developers' modes.
class AbstractTimerView : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override;

 protected:
  virtual bool IsPlayed() const = 0;
  virtual void OnActive() {}               // called once, if IsPlayed()
  virtual void OnPlayerInfoChanged() {}    // called right after OnActive, and whenever PlayerInfoChanged is raised
  static constexpr float LastSeconds = 6;  // in these last seconds of a battle TimeToEndLabel replaces messages
  IBattleModeController& Mode() const { return *m_mode; }
  IBattleSceneController& Battle() const { return *m_battle; }

 private:
  Ref<IBattleModeController> m_mode;
  Ref<IBattleSceneController> m_battle;
};

}  // namespace game
