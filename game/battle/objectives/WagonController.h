#pragma once
#include "engine/net/NetObject.h"
#include "game/battle/objectives/WagonMotion.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// The payload: the blue team brings it to the end of its track, the red one stops it.
class WagonController final : public BaseGameObject, public IWagonController, public NetState {
 public:
  bool Captured() const override { return m_motion.Captured(); }
  WagonDirection CurrentWagonDiraction() const override { return m_motion.direction; }
  Vec3 RandomPosition() const override;
  Vec3 RandomCirclePosition() const override;
  Vec3 RandomBehindLinePosition() const override;
  Ref<SceneObject> Wagon() const override { return m_wagon; }
  float DistanceRatio() const override { return m_motion.distance / m_length; }
  float CaptureProgress() const override { return m_motion.captureProgress; }
  const ZoneCrowd& Contact() const override { return m_contact; }
  bool HasArrived() const { return DistanceRatio() >= 0.99f; }

  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;

  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;
  static void Fields(auto&& field) {
    field(Names<&WagonController::m_preset, &WagonController::m_wagon, &WagonController::m_track>);
  }

 private:
  void Place();

  Ref<WagonContainer> m_preset;
  Ref<SceneObject> m_wagon;
  Track m_track;
  float m_length = 1;
  WagonMotion m_motion;
  float m_receivedDistance = 0;  // the master's
  ZoneCrowd m_contact;
};

}  // namespace game
