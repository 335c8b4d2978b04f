#pragma once
#include <string>
#include <string_view>

#include "engine/net/Calls.h"
#include "game/data/abilities/ActiveAbility.h"
#include "game/meta/PlayerModel.h"
#include "game/player/IGamePlayerController.h"

// What others say is a claim about themselves. Who they are the room service knows, and what they can do is in our own data;
// what is left to them is when and where, as far as that can be.
namespace game {

struct PlayerKilledData;

constexpr double Late = 5;  // seconds by which a bad connection may hold up what somebody says, to bring it all at once
constexpr float Displacement = 15;  // metres that a player may be from where others see him

Ref<IGamePlayerController> PlayerOf(Actor actor);           // none: he isn't in the battle yet, or no longer
Ref<IGamePlayerController> PlayerWith(std::int32_t netId);  // a bot, too
// Whoever controls the player, or is on its side and carries what heals others.
bool MayHelp(const Caller& caller, const IGamePlayerController& player);
bool IsNear(const IGamePlayerController& player, Vec3 place, float metres);

std::string ShownName(std::string_view name);  // on one line, and no longer than one can choose it

// What he carries, if it is of that kind.
template <class Ability> const Ability* AbilityOf(const Ref<const IGamePlayerController>& player) {
  const Ref<PlayerModel> model = player ? player->CurrentPlayerModel() : nullptr;
  const auto preset = model ? model->Weapons.ActiveAbility.Preset() : nullptr;
  return dynamic_cast<const Ability*>(preset.Get());
}
// His client claims that he has just done something, at that time of the room's clock. True: he can have, and the claim
// counts against those that follow. So call these once for each claim, as the last condition.
bool AdmitWay(const IGamePlayerController& player, double time, Vec3 place);            // comes to that place
bool AdmitUse(const IGamePlayerController& player, double time, double seconds = 0.5);  // uses his ability for so long
// Hits with that weapon, which needs a pause between two hits. With a victim, only hits on that one are counted.
bool AdmitHit(const IGamePlayerController& player, WeaponSlotType, double time, double pause, std::int32_t victim = 0);
bool AdmitDeath(const IGamePlayerController& player, double time, double respawnSeconds);

void NoteKill(const PlayerKilledData& kill);  // its points may be claimed from now on
int KillsOf(const IGamePlayerController& player);
bool TakeUnpaidKill(const IGamePlayerController& player);  // false: there is none

}  // namespace game
