#pragma once
#include "engine/net/NetObject.h"
#include "game/abilities/IRadarInstance.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

struct IGamePlayerController;

// Lets a player be marked: opponents then see it through walls for a while. The client that controls it counts the time
// and tells the others.
class RadarInstance final : public BaseGameObject, public IRadarInstance, public NetCalls, public NetState {
 public:
  bool IsMarked() const override { return m_timeLeft > 0; }
  bool IsOpponent() const;  // of this client's player, who must be alive

  bool SetVisibleRequest(float seconds);  // starts anew with each request; false: it isn't an opponent
  void SetInvisibleRequest();

  void OnCreate() override;
  void OnFrame() override;
  void ListCalls(Calls& calls) override;
  void WriteState(ByteWriter& to) override { to.Put(IsMarked()); }
  void ReadState(ByteReader& from) override;

 private:
  void SetVisibleRequestRPC(std::int32_t senderId, float seconds, const Caller& caller);
  void SetInvisibleRequestRPC(const Caller& caller);
  void Mark(float seconds);
  void UpdateRenderers() const;

  Ref<IGamePlayerController> m_player;
  float m_timeLeft = 0;
  bool m_isInSight = false;  // of this client's camera
};

}  // namespace game
