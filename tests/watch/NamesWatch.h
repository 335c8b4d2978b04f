#pragma once
#include <map>
#include <string>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "engine/ui/Text.h"
#include "game/abilities/IRadarInstance.h"
#include "game/hud/others/EnemyInfoController.h"
#include "game/player/PlayerTags.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: over people's heads one reads the names of friends, and of opponents whom one sees or has just seen in
// this life.
class NamesWatch final : public Watch {
  void Look() override {
    constexpr double Staying = 1.2, Patience = 0.3;  // seconds
    if (!LivingMe()) return m_seen.clear();
    const auto room = FindController<IBattleSceneController>();
    for (const Ref<PlayerModel>& player : room->OtherPlayerModels()) {
      if (!player->Controller) continue;
      const auto [seen, isNew] = m_seen.try_emplace(player->PlayerNickname, 0);
      const bool mayLieHere = isNew && !player->Controller->IsEnemy();  // a friend who fell just before this life began
      if (mayLieHere || MayBeRead(*player->Controller)) seen->second = Clock::Now();
    }
    m_eye = room->MainCamera()->Object().Position();
    m_aside = room->MainCamera()->Object().Right();
    for (const Ref<EnemyInfoController>& info : Scenes::FindAll<EnemyInfoController>()) {
      const std::string& name = info->Object().FindChild("info/labelName")->Find<Text>()->text;
      double& seen = m_seen[name];
      // While the game hides a player's name, that player counts as just seen. So the name may appear between two
      // looks: it is a fault only if it stays.
      if (!info->IsShown() || !info->Name()) seen = Clock::Now();
      if (Clock::Now() > seen + Staying) Tell(Patience, "one reads the name of {0}, whom one can't see", name);
    }
  }

  // Whether the game may show the player's name: a friend's always, an opponent's if marked by the radar or in sight.
  // The game decides that before this frame's movements. So an opponent also counts as in sight if visible from where
  // the camera was in the last frame, or from close beside that place.
  bool MayBeRead(const IGamePlayerController& player) const {
    constexpr float Edge = 0.15f;  // metres
    if (player.IsDead() || player.Object().tag == PlayerTags::DEAD) return false;
    const auto radar = player.Object().Find<IRadarInstance>();
    return !player.IsEnemy() || player.IsVisible() || player.IsVisible(m_eye) ||
           player.IsVisible(m_eye + m_aside * Edge) || player.IsVisible(m_eye - m_aside * Edge) ||
           (radar && radar->IsMarked());
  }

  std::map<std::string, double> m_seen;  // when each player was last seen in this life, by name
  Vec3 m_eye{0};                         // the camera's place in the last frame
  Vec3 m_aside{0};                       // the direction to the camera's right in the last frame
};

}  // namespace game
