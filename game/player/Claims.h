#pragma once
#include <string>
#include <string_view>

#include "engine/net/Calls.h"
#include "game/data/abilities/ActiveAbility.h"
#include "game/meta/PlayerModel.h"
#include "game/player/IGamePlayerController.h"

// What another client says of its player is a claim, and is checked. The room service knows who the player is, and our
// own data tell what it can do. The client itself only says when and where, within limits.
namespace game {

struct PlayerKilledData;

constexpr double Late = 5;          // seconds that a bad connection may hold claims back, before they all come at once
constexpr float Displacement = 15;  // metres that a player may be from where others see it

Ref<IGamePlayerController> PlayerOf(Actor actor);           // null: that player isn't in the battle
Ref<IGamePlayerController> PlayerWith(std::int32_t netId);  // finds bots, too
// Whether the caller controls the player, or is on its side and carries an ability that heals others.
bool MayHelp(const Caller& caller, const IGamePlayerController& player);
bool IsNear(const IGamePlayerController& player, Vec3 place, float metres);

std::string ShownName(std::string_view name);  // the name on one line, cut to the length that players' names may have

// The player's ability if it is an `Ability`, else null.
template <class Ability> const Ability* AbilityOf(const Ref<const IGamePlayerController>& player) {
  const Ref<PlayerModel> model = player ? player->CurrentPlayerModel() : nullptr;
  const auto preset = model ? model->Weapons.ActiveAbility.Preset() : nullptr;
  return dynamic_cast<const Ability*>(preset.Get());
}
// The player's client claims that the player did something at `time` of the room's clock. True: that is possible, and
// the claim counts against those that follow. So call these once for each claim, as the last condition.
bool AdmitWay(const IGamePlayerController& player, double time, Vec3 place);  // the player came to `place`
// The player used its ability, and the use lasts for `seconds`.
bool AdmitUse(const IGamePlayerController& player, double time, double seconds = 0.5);
// The player has hit. Its weapon needs `pause` seconds between two hits on `victim`; `victim` 0: on anybody.
bool AdmitHit(const IGamePlayerController& player, WeaponSlotType, double time, double pause, std::int32_t victim = 0);
bool AdmitDeath(const IGamePlayerController& player, double time, double respawnSeconds);

void NoteKill(const PlayerKilledData& kill);  // from now on the kill's points may be claimed
int KillsOf(const IGamePlayerController& player);
// The player claims points for its team. True: its kills can have brought as many, if each is worth `mostForKill`.
bool AdmitPoints(const IGamePlayerController& player, int points, int mostForKill);

}  // namespace game
