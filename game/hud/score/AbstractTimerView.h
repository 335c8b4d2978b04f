#pragma once
#include "engine/ui/Canvas.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/hud/IBattleWidget.h"

namespace game {

// Base of signs that tell how the battle stands. Each is only there in modes that it is for, and never for developers.
class AbstractTimerView : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override;

 protected:
  virtual bool IsPlayed() const = 0;
  virtual void OnActive() {}               // called once, if this mode has the sign
  virtual void OnPlayerInfoChanged() {}    // called right after that, and with every change
  static constexpr float LastSeconds = 6;  // in these seconds TimeToEndLabel takes the place of messages
  IBattleModeController& Mode() const { return *m_mode; }
  IBattleSceneController& Battle() const { return *m_battle; }

 private:
  Ref<IBattleModeController> m_mode;
  Ref<IBattleSceneController> m_battle;
};

}  // namespace game
