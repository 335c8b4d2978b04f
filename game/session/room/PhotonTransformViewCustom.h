#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "engine/net/NetObject.h"
#include "game/foundation/Game.h"

namespace game {

struct IMoveSync;
class PlayerStateController;

// Sends where a character stands and looks, and moves the copies of others smoothly. Other components turn the body.
class PhotonTransformViewCustom final : public Component, public NetState {
 public:
  float VerticalLookAngle = 0, HorizontalLookAngle = 0, HorizontalHeadAngle = 0;  // degrees
  void SetSyncEnabled(bool on);                                                   // owner only
  void SetInterpEnabled(bool on) { m_interpEnabled = on; }                        // off: copies jump
  void AppearAtNextState();                                                       // hides a copy until its next state
  bool IsPlaced() const { return m_view->IsMine() || m_appliedDirectly > 0; }     // this client knows where it is
  bool HasJustComeBack() const;                                                   // revived: others may not know yet
  void SetTargetSync(Ref<SceneObject> target) { m_targetSync = target; }          // whose yaw is sent; none: its own

  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;  // after all shots: those were aimed at the last picture
  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;

  static void Fields(auto&& field) {
    using T = PhotonTransformViewCustom;
    field(Names<&T::m_syncHeadAngle, &T::m_snapshotThreshold, &T::m_interpolationSpeedXZ, &T::m_interpolationSpeedY,
                &T::m_interpolationSpeedAngle, &T::m_changeDirectionSpeedFactor, &T::m_extrapolateTime,
                &T::m_animationInterpolationSpeed, &T::m_countSnapshots, &T::m_syncEnabled, &T::m_interpEnabled>);
  }

 private:
  struct SnapshotPlayer {
    Vec3 position{0};
    float rotation = 0, verticalAngle = 0, headAngle = 0;  // degrees
    float straightSpeed = 0, sideSpeed = 0;
    bool grounded = false;
    bool isReached = false;
    double arrived = 0;  // game time
    Vec3 velocity{0};    // metres a second, from the previous snapshot to this one
  };
  void Switch(bool on);
  SnapshotPlayer ReadSnapshot(ByteReader& from) const;
  void Apply(const SnapshotPlayer& snapshot);
  void Store(const SnapshotPlayer& snapshot);

  // Called in each frame, on the copies of other players' characters.
  std::size_t ChooseTarget() const;
  Vec3 Extrapolated(const SnapshotPlayer& target) const;
  float HorizontalShare(const SnapshotPlayer& target, Vec3 way) const;
  void MoveTo(Vec3 goal, float share);
  void Turn(const SnapshotPlayer& target);

  bool m_syncHeadAngle = false, m_syncEnabled = true, m_interpEnabled = true;
  float m_snapshotThreshold = 2;  // metres; a snapshot so near counts as reached
  // Per second, in shares of the way or turn that is left.
  float m_interpolationSpeedXZ = 3, m_interpolationSpeedY = 3, m_interpolationSpeedAngle = 3;
  float m_changeDirectionSpeedFactor = 0.5f;  // factor on m_interpolationSpeedXZ where the way turns back
  float m_extrapolateTime = 0.25f;            // seconds for which a copy goes on past the newest snapshot
  float m_animationInterpolationSpeed = 1;
  int m_countSnapshots = 30;

  Ref<NetObject> m_view;
  Ref<IMoveSync> m_move;
  Ref<PlayerStateController> m_state;
  Ref<SceneObject> m_targetSync;
  std::vector<SnapshotPlayer> m_snapshots;  // oldest first
  std::size_t m_current = 0;                // index of the snapshot that the copy moves to
  int m_appliedDirectly = 0;
  double m_cameBack = -1;  // game time of the last revival; -1: none yet
};

}  // namespace game
