#pragma once
#include <memory>

#include "game/foundation/BaseGameObject.h"
#include "game/presentation/skin/PlayerSkinController.h"

namespace game {

struct IGamePlayerController;
class CharacterInfoModel;

// Dresses a ragdoll as its player is dressed.
class RagdollSkinController final : public BaseGameObject, public ISkinAnimation {
 public:
  void UpdateConfiguration(const IGamePlayerController& player);  // does nothing if the player isn't dressed yet

  const std::vector<SkinAnimInfo>& AnimInfo() const override { return m_animInfo; }
  Ref<Animator> PlayerAnimator() const override { return m_playerAnimator; }

  static void Fields(auto&& field) {
    using T = RagdollSkinController;
    field(Names<&T::m_characterInfo, &T::m_animInfo, &T::m_playerAnimator>);
  }

 private:
  Ref<CharacterInfoModel> m_characterInfo;
  std::vector<SkinAnimInfo> m_animInfo;
  Ref<Animator> m_playerAnimator;
  std::unique_ptr<PlayerSkinController> m_skinController;
};

}  // namespace game
