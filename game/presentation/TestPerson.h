#pragma once
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/assets/Asset.h"
#include "engine/render/Renderer.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/presentation/skin/ISkinsSceneController.h"
#include "game/presentation/skin/PlayerSkinController.h"
#include "game/presentation/skin/Skeleton.h"

namespace game {

// For tests: somebody who can be dressed, made of the game's own content.
struct TestPerson : BaseGameObject, ISkinAnimation {
  const std::vector<SkinAnimInfo>& AnimInfo() const override { return animInfo; }
  Ref<Animator> PlayerAnimator() const override { return Object().FindInChildren<Animator>(); }

  Ref<SceneObject> Body() const { return Object().FindChild("Body"); }
  Ref<SceneObject> Bone(std::string_view name) const {
    for (const Ref<SceneObject>& bone : BranchOf(Object(), Which::All)) {
      if (bone->name == name) return bone;
    }
    return nullptr;
  }

  Ref<Renderer> Near(BodyPart part) const {
    const std::vector<Ref<Renderer>> levels = skin->GetThirdPersonRenderers(part);
    return levels.empty() ? nullptr : levels.front();
  }

  std::vector<SkinAnimInfo> animInfo;
  std::unique_ptr<PlayerSkinController> skin;
};

struct SkinTest : testing::Test {
  SkinTest() {
    ControllersManager::Init();
    TheGame::SetServices(ServiceInitializers);
    SceneObject::Copy(*Resources::Load<SceneObject>("InitServices/SkinsCollection"));
  }

  TestPerson& AddPerson(Vec3 at = Vec3(0), BodyType type = BodyType::HumanMale) {
    SceneObject& rig = SceneObject::Copy(*Resources::Load<SceneObject>("People/Character"), {.position = at});
    auto& person = rig.Add<TestPerson>();
    const auto motion = Resources::Load<AnimatorController>("Motion/Lobby");
    person.animInfo = {{BodyType::HumanMale, motion}, {BodyType::HumanFemale, motion}};
    const SkinRoots roots{.tpvRoot = person.Body(), .headBone = person.Bone("Head")};
    person.skin = std::make_unique<PlayerSkinController>(*FindController<ISkinsSceneController>(), type, roots, person);
    person.skin->UpdateTPVSkins();
    return person;
  }

  TestScene scene{"[]", "build/content"};
};

}  // namespace game
