#pragma once
#include <memory>
#include <vector>

#include "engine/assets/Record.h"
#include "game/battle/BattleFinishedData.h"
#include "game/foundation/BaseGameObject.h"
#include "game/presentation/skin/ISkinAnimation.h"

namespace engine {
class Renderer;
}

namespace game {

class PlayerSkinController;

// One of the winners: dressed as the player was, with the weapon that it held last.
class EndBattleScreenPlayer final : public BaseGameObject, public ISkinAnimation {
 public:
  EndBattleScreenPlayer();
  ~EndBattleScreenPlayer() override;

  int PlayerDataIndex() const { return m_playerDataIndex; }  // the player's place among the winners
  void Init(const BattleFinishedPlayer& data);
  const BattleFinishedPlayer& Data() const { return m_data; }

  const std::vector<SkinAnimInfo>& AnimInfo() const override { return m_animInfo; }
  Ref<Animator> PlayerAnimator() const override;

  static void Fields(auto&& field) {
    using T = EndBattleScreenPlayer;
    field(Names<&T::m_playerDataIndex, &T::m_headBone, &T::m_weaponParent, &T::m_defaultWeaponIndex,
                &T::m_weaponIndexFromPlayerData, &T::m_fakeShadowMeshes, &T::m_animInfo>);
  }

 private:
  void Dress();
  void GetWeapon();
  void TakeWeapon(Ref<SceneObject> weapon, const std::string& name);

  int m_playerDataIndex = 0, m_defaultWeaponIndex = 1;
  bool m_weaponIndexFromPlayerData = false;
  Ref<SceneObject> m_headBone, m_weaponParent;
  std::vector<Ref<Renderer>> m_fakeShadowMeshes;  // by body type
  std::vector<SkinAnimInfo> m_animInfo;
  BattleFinishedPlayer m_data;
  std::unique_ptr<PlayerSkinController> m_skin;
};

// All winners, and the camera that looks at their middle.
class EndBattleScreenPlayerCollection final : public BaseGameObject {
 public:
  const std::vector<Ref<EndBattleScreenPlayer>>& Players() const { return m_players; }
  Event<EndBattleScreenPlayer&> PlayerInitialized;

  void OnCreate() override;
  void OnStart() override;
  void OnLateFrame() override;
  static void Fields(auto&& field) {
    using T = EndBattleScreenPlayerCollection;
    field(Names<&T::m_players, &T::m_cameraLookPositionOffset>);
  }

 private:
  std::vector<Ref<EndBattleScreenPlayer>> m_players;
  Vec3 m_cameraLookPositionOffset{0, 1.3f, 0};
  Vec3 m_cameraLookAtPosition{0, 0.65f, 0};  // the podium, until somebody stands on it
};

}  // namespace game
