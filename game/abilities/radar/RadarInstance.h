#pragma once
#include "engine/net/NetObject.h"
#include "game/abilities/IRadarInstance.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

struct IGamePlayerController;

// Lets a player be marked: for a while opponents see it through walls. The client that controls the player counts the
// time and tells the others.
class RadarInstance final : public BaseGameObject, public IRadarInstance, public NetCalls, public NetState {
 public:
  bool IsMarked() const override { return m_timeLeft > 0; }
  bool IsOpponent() const;  // an opponent of the local player; false while the local player is dead

  bool SetVisibleRequest(float seconds);  // each request starts the time anew; false: the player isn't an opponent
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
  bool m_isInSight = false;  // this client's camera sees the player
};

}  // namespace game
