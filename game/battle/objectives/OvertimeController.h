#pragma once
#include "engine/assets/Record.h"
#include "engine/net/NetObject.h"
#include "game/battle/Objectives.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// Whenever the attackers leave the payload they have some seconds to come back; the longer it lasts, the fewer.
class OvertimeController final : public BaseGameObject, public IOvertimeController, public NetState {
 public:
  bool IsOvertime() const override { return m_isOvertime; }
  float OvertimeRatio() const override { return m_ratio; }
  void StartOvertime();  // by the master; again: nothing
  bool OvertimeWasUped() const { return m_ratio <= 0; }

  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;

  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;

 private:
  float Grace() const;

  bool m_isOvertime = false;
  float m_ratio = 1, m_contactSeconds = 0;
};

}  // namespace game
