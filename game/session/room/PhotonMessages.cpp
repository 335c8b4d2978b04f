#include "game/session/room/PhotonMessages.h"

#include <algorithm>

#include "game/foundation/Broadcaster.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

// Anything more would arrive as its opposite: damage that heals.
std::int16_t Amount(int points) { return static_cast<std::int16_t>(std::clamp(points, 0, 32767)); }

}  // namespace

void PhotonMessages::SendDamageMessage(NetObject& view, To to, const DamageMessage& message) {
  if (!message.silent) {
    ControllersManager::Instance().Broadcaster().Invoke(BroadcasterEventCodes::LocalDamageMessageSended,
                                                        {message.damage, message.isCritical, message.slot});
  }
  const Actor sender = message.sender == Actor() ? Room::Current().Me().actor : message.sender;
  view.Call("AddDamageRPC", to, Amount(message.damage), message.from.x, message.from.y, message.from.z, message.slot,
            message.isCritical, message.type, sender, message.botId);
}

void PhotonMessages::SendHealMessage(NetObject& view, To to, int hp, int armor) {
  view.Call("ApplyHeal", to, Amount(hp), Amount(armor));
}

void PhotonMessages::SendReloadMessage(NetObject& view, To to) { view.Call("ReloadRPC", to); }

void PhotonMessages::SendAddBuffMessage(NetObject& view, To to, BuffType type, const Bytes& buffData) {
  view.Call("AddBuff", to, type, buffData);
}

}  // namespace game
