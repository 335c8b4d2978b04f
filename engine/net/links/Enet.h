#pragma once
#include <enet/enet.h>

#include "engine/net/Link.h"

// What both ends of an ENet connection must agree on.
namespace engine {

constexpr std::size_t EnetChannels = 2;  // one for each `Channel`
constexpr int EnetSilenceMs = 4500;      // after so long without a packet the other side counts as gone

void StartEnet();  // before any use; more calls do no harm
// Call it each time before ENet works. ENet reads the system's clock: when somebody sets that, it would take the other
// side for silent, and hang up.
void KeepTime();
ENetHost* CreateEnetHost(const ENetAddress* listenAt, std::size_t peers);
// `unread` counts the bytes that are still on their way to the peer. It must outlive the host.
void SendOverEnet(ENetPeer* peer, const Packet& packet, std::size_t* unread = nullptr);
Packet TakeFromEnet(ENetEvent& event);  // destroys the ENet packet

// Makes ENet send all states, also where many packets are lost; by itself it would leave some out on purpose. Call it
// only once the peer is connected: earlier, the other side would hang up.
void KeepFullRate(ENetPeer* peer);

// Call it all the time. ENet doubles the pause after each unanswered try to send a packet; this keeps the pauses short.
// Else, after three seconds of silence, the next try would come only when the other side has already given up.
void KeepTrying(ENetPeer* peer);

}  // namespace engine
