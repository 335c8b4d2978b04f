#pragma once
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"

namespace game {

class CharacterInfoModel;
class RagdollSkeleton;
struct RagdollContainer;

enum class BodyPoints { Head = 1, Body = 2 };

// The body of a player who has died. It exists from the player's creation on, so that no death has to make one.
class RagdollController final : public BaseGameObject {
 public:
  void Init(IGamePlayerController& player, const PlayerCreationData& creationData);
  Ref<RagdollContainer> Preset() const { return m_ragdollContainer; }
  Ref<CharacterInfoModel> Info() const { return m_characterInfo; }  // the body that one sees

  void Sync();  // takes the pose that the player has now
  void SetActiveRagdoll(bool falls);
  void SetDefault();
  void AddForce(BodyPoints point, Vec3 impulse);  // pushes the body in the next physics step

  void OnLateFrame() override;
  static void Fields(auto&& field) {
    using T = RagdollController;
    field(Names<&T::m_ragdollContainer, &T::m_maleRagdoll, &T::m_femaleRagdoll, &T::m_characterInfo>);
  }

 private:
  Routine Push(BodyPoints point, Vec3 impulse);
  void FollowSkeleton();

  Ref<RagdollContainer> m_ragdollContainer;
  Ref<RagdollSkeleton> m_maleRagdoll, m_femaleRagdoll;
  Ref<CharacterInfoModel> m_characterInfo;
  Ref<IGamePlayerController> m_playerController;
  Ref<RagdollSkeleton> m_skeleton;
  bool m_isActivated = false;
};

}  // namespace game
