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

// Whether he can have come there since he was told to be somewhere the last time.
bool CanHaveCome(const IGamePlayerController& player, double time, Vec3 place);
std::string ShownName(std::string_view name);  // on one line, and no longer than one can choose it

// What he carries, if it is of that kind.
template <class Ability> const Ability* AbilityOf(const Ref<const IGamePlayerController>& player) {
  const Ref<PlayerModel> model = player ? player->CurrentPlayerModel() : nullptr;
  const auto preset = model ? model->Weapons.ActiveAbility.Preset() : nullptr;
  return dynamic_cast<const Ability*>(preset.Get());
}
// Whether it can have been charged again since he used it last. What follows within `seconds` belongs to the same use.
bool IsUsing(const IGamePlayerController& player, double time, double seconds = 0.5);

// Whether his weapon, which takes so many seconds for a hit, can have hit once more: it counts whomever it has hit before.
// victim: only the hits on that one count.
bool CanHit(const IGamePlayerController& player, WeaponSlotType slot, double time, double seconds,
            std::int32_t victim = 0);

// Whether he can have come back and died again.
bool CanDie(const IGamePlayerController& player, double time, double respawnSeconds);
// Whoever did it, or helped, has points to come, and his team too.
void Credit(const PlayerKilledData& kill);
int KillsOf(const IGamePlayerController& player);
bool TakeUnpaidKill(const IGamePlayerController& player);  // false: there is none

}  // namespace game
