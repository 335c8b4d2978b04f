#pragma once
#include <enet/enet.h>

#include "engine/net/Link.h"

// What both ends of an ENet connection must agree on.
namespace engine {

constexpr std::size_t EnetChannels = 2;  // by `Channel`
constexpr int EnetSilenceMs = 4500;      // then the other side counts as gone

void StartEnet();  // before any use; again and again if need be
ENetHost* CreateEnetHost(const ENetAddress* listenAt, std::size_t peers);
// `unread` counts the bytes on the way. It must outlive the host.
void SendOverEnet(ENetPeer* peer, const Packet& packet, std::size_t* unread = nullptr);
Packet TakeFromEnet(ENetEvent& event);  // ends the ENet packet

// Lets ENet send states at full rate however bad the way is, instead of throwing some away on purpose. Only once the
// peer is connected: earlier, the other side would hang up.
void KeepFullRate(ENetPeer* peer);

// ENet waits twice as long before each further try. After three seconds in which nothing came through, the next one
// would come too late for the other side's patience. To be called all the time.
void KeepTrying(ENetPeer* peer);

}  // namespace engine
