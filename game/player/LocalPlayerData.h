#pragma once
#include <optional>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

struct IGamePlayerController;

// How the local player stood when the connection broke, kept on the device until the match is joined again.
struct LocalPlayerSnapshot {
  struct PlayerWeaponInfo {
    int CurrentClipAmmo = 0, CurrentAmmo = 0;

    static void Fields(auto&& field) {
      using T = PlayerWeaponInfo;
      field("CurrentClipAmmo", &T::CurrentClipAmmo);
      field("CurrentAmmo", &T::CurrentAmmo);
    }
  };
  Vec3 Position{0};
  float Rotation = 0;  // yaw, degrees
  int Health = 0, Armor = 0, Kills = 0, Score = 0, Assists = 0, Deaths = 0;
  int CurrentMainWeaponIndex = 0;
  std::vector<PlayerWeaponInfo> CurrentWeaponAmmo;
  float AbilityPoints = 0;
  int Team = 0;

  static void Fields(auto&& field) {
    using T = LocalPlayerSnapshot;
    field("Position", &T::Position);
    field("Rotation", &T::Rotation);
    field("Health", &T::Health);
    field("Armor", &T::Armor);
    field("Kills", &T::Kills);
    field("Score", &T::Score);
    field("Assists", &T::Assists);
    field("Deaths", &T::Deaths);
    field("CurrentMainWeaponIndex", &T::CurrentMainWeaponIndex);
    field("CurrentWeaponAmmo", &T::CurrentWeaponAmmo);
    field("AbilityPoints", &T::AbilityPoints);
    field("Team", &T::Team);
  }
};

struct ISnapshotRestoreable {  // a component of the player that takes its part back
  virtual ~ISnapshotRestoreable() = default;
  virtual void Restore(const LocalPlayerSnapshot&) = 0;
};

struct LocalPlayerData {
  static void SavePlayerSnapshot(const IGamePlayerController&);
  static std::optional<LocalPlayerSnapshot> GetLocalPlayerSnapshot();
  static void RestoreFromCurrnetSnapshot(IGamePlayerController&, bool deleteSnapshot);
  static void DeleteSnapshot();
};

}  // namespace game
