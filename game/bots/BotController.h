#pragma once
#include <memory>

#include "engine/net/NetObject.h"
#include "game/bots/BotMoveController.h"
#include "game/bots/BotWeaponController.h"
#include "game/data/players/BotContainers.h"
#include "game/meta/BotModels.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerComponent.h"
#include "game/weapons/IBotController.h"

namespace game {

class AbstractBehaviourTree;

// Makes a player's body a bot. The master's copy decides what the bot does; a new master's copy goes on from there.
class BotController final : public PlayerComponent, public IBotController, public NetCreated {
 public:
  BotController();
  ~BotController() override;

  IGamePlayerController& Player() const { return *m_player; }
  BotMoveController& Feet() const { return *m_feet; }
  BotWeaponController& Hands() const { return *m_hands; }
  const BotConfigModel& Config() const { return m_config; }
  const BotSettingsContainer& CurrentBotPreset() const { return m_settings; }

  Ref<IGamePlayerController> Attacker() const;  // who hurt the bot; null once it no longer sees them
  bool WasHurt() const;                         // true for two seconds after a hit
  bool HasHealthAbove(int percent) const;

  BotShot DrawShot() override;

  Routine InitializationImpl() override;
  void OnPlayerInitialized() override;
  void OnPlayerUnInitialized() override;
  void OnNetCreated(const NetValues& data) override;
  void OnFrame() override;

 private:
  struct Life {
    Ref<IGamePlayerController> attacker;
    double hurtUntil = 0, nextLook = 0;
    float deadFor = 0;
  };

  void OnHurt(const PlayerDamageEventData& damage);
  void StartLife(IGamePlayerController&);
  void WaitForNextLife();
  void ForgetHiddenAttacker();

  Ref<IGamePlayerController> m_player;
  Ref<BotMoveController> m_feet;
  Ref<BotWeaponController> m_hands;
  BotConfigModel m_config;
  BotSettingsContainer m_settings;
  std::unique_ptr<AbstractBehaviourTree> m_tree;
  Life m_life;
};

}  // namespace game
