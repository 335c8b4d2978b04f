#pragma once
#include <optional>
#include <vector>

#include "engine/net/NetObject.h"
#include "game/abilities/minefield/MinefieldData.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

class Landmine;
struct IGamePlayerController;

// Mines on the ground around it. Its owner finds out where they can lie; every client watches over its own player.
class Minefield final : public BaseGameObject, public NetCalls {
 public:
  void SpawnMines(const MinefieldAbilityContainer& preset, Vec3 eye);  // by its owner

  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;
  void ListCalls(Calls& calls) override;

  static void Fields(auto&& field) { field(Names<&Minefield::m_landmines, &Minefield::m_minePositions>); }

 private:
  Routine Lay(MinefieldSettings settings, float highest, Vec3 eye);
  std::optional<Vec3> FindPlace(Vec3 slot, float highest, Vec3 eye) const;
  void InitMinefield(const Bytes& serializedData, const Caller& caller);
  bool Correct(const IGamePlayerController& owner, const Caller& layer);
  Routine Appear(Caller layer, bool isNews);
  void AskForMines(const Caller& newcomer);
  void TellMines(const std::vector<std::int32_t>& lying) { m_lying = lying; }
  void Guard();
  void HurtLocalPlayer(const Landmine& mine) const;

  std::vector<Ref<Landmine>> m_landmines;
  std::vector<Vec3> m_minePositions;                 // the layout
  std::optional<MinefieldData> m_data;               // none: nobody has told where they lie
  std::optional<std::vector<std::int32_t>> m_lying;  // which of them, for who comes later
};

}  // namespace game
