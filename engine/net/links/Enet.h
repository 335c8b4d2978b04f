#pragma once
#include <enet/enet.h>

#include "engine/net/Link.h"

// What both ends of an ENet connection must agree on.
namespace engine {

constexpr std::size_t EnetChannels = 2;  // by `Channel`
constexpr int EnetSilenceMs = 4500;      // after so long without a packet the other side counts as gone

void StartEnet();  // before any use; more calls do no harm
ENetHost* CreateEnetHost(const ENetAddress* listenAt, std::size_t peers);
// `unread` counts the bytes that are still on their way. It must outlive the host.
void SendOverEnet(ENetPeer* peer, const Packet& packet, std::size_t* unread = nullptr);
Packet TakeFromEnet(ENetEvent& event);  // ends the ENet packet

// Makes ENet send all states, also where many packets are lost; by itself it would leave some out on purpose. Call it
// only once the peer is connected: earlier, the other side would hang up.
void KeepFullRate(ENetPeer* peer);

// Call it all the time. ENet waits twice as long before each further try: after three seconds in which nothing came
// through, the next one would come too late for the other side's patience.
void KeepTrying(ENetPeer* peer);

}  // namespace engine
