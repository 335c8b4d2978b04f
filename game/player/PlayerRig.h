#pragma once
#include <string_view>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

struct IGamePlayerController;

// What others see of a player, and whether they see it.

void SetPlayerTag(IGamePlayerController& player, std::string_view tag);  // one of PlayerTags, on all that can be hit
void UpdatePlayerTeamState(IGamePlayerController& player);   // enemy or friend, as this client's player sees it
void ShowEnemyGlow(IGamePlayerController& player, bool on);  // only living enemies have one
void ShowLastHit(IGamePlayerController& player);

// Whether the player's head or body can be seen from `from`. Only what is on `layers` can hide them.
bool IsSeenFrom(const IGamePlayerController& player, Vec3 from, float distance, LayerMask layers);

}  // namespace game
