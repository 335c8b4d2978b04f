#include "game/presentation/ragdoll/RagdollSkinController.h"

#include "engine/animation/Animator.h"
#include "engine/render/Renderer.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/IGamePlayerController.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/skin/ISkinsSceneController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"

namespace game {

void RagdollSkinController::UpdateConfiguration(const IGamePlayerController& player) {
  const Ref<RuntimePlayerSkinController> living = player.SkinController();
  const PlayerAppearance* appearance = living ? living->Configuration() : nullptr;
  if (!appearance) return;
  if (!m_skinController) {
    const Ref<ISkinsSceneController> skins = FindController<ISkinsSceneController>();
    const SkinRoots roots{.tpvRoot = m_characterInfo->animatorTransform, .headBone = m_characterInfo->headBone};
    m_skinController = std::make_unique<PlayerSkinController>(*skins, appearance->Type, roots, this);
  }
  m_skinController->LoadConfiguration(*appearance);
  m_skinController->UpdateTPVSkins();
}

static const Registered<RagdollSkinController> registered;

}  // namespace game
