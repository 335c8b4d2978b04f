#include "engine/net/links/Enet.h"

#include <enet/time.h>

#include <algorithm>
#include <ctime>
#include <stdexcept>

#include "engine/net/Wire.h"

namespace engine {

namespace {

constexpr enet_uint32 LongestWaitMs = 400;  // between two tries to send a packet

}  // namespace

void KeepTime() {
  constexpr enet_uint32 LargestDrift = 500;  // ms
  timespec up;
  clock_gettime(CLOCK_BOOTTIME, &up);  // nobody sets it, and it goes on while the machine sleeps
  const auto now = static_cast<enet_uint32>(up.tv_sec * 1000 + up.tv_nsec / 1'000'000);
  if (ENET_TIME_DIFFERENCE(enet_time_get(), now) > LargestDrift) enet_time_set(now);
}

void StartEnet() {
  static const bool isStarted = enet_initialize() == 0;
  if (!isStarted) throw std::runtime_error("ENet can't be started");
}

ENetHost* CreateEnetHost(const ENetAddress* listenAt, std::size_t peers) {
  ENetHost* host = enet_host_create(listenAt, peers, EnetChannels, 0, 0);
  if (!host) return nullptr;
  host->maximumPacketSize = LargestPacket;
  host->maximumWaitingData = 4 * LargestPacket;  // bytes of one peer that wait behind a missing packet
  enet_host_compress_with_range_coder(host);     // pays off: players send nearly the same again and again
  return host;
}

void SendOverEnet(ENetPeer* peer, const Packet& packet, std::size_t* unread) {
  const enet_uint32 flags = packet.channel == Channel::Ordered
                                ? ENET_PACKET_FLAG_RELIABLE
                                : ENET_PACKET_FLAG_UNSEQUENCED | ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT;
  ENetPacket* copy = enet_packet_create(packet.bytes.data(), packet.bytes.size(), flags);
  if (unread) {
    *unread += copy->dataLength;
    copy->userData = unread;
    copy->freeCallback = [](ENetPacket* sent) { *static_cast<std::size_t*>(sent->userData) -= sent->dataLength; };
  }
  if (enet_peer_send(peer, static_cast<enet_uint8>(packet.channel), copy) != 0) enet_packet_destroy(copy);
}

Packet TakeFromEnet(ENetEvent& event) {
  const auto* bytes = reinterpret_cast<const char*>(event.packet->data);
  Packet packet{event.channelID == 0 ? Channel::Ordered : Channel::Newest, {bytes, event.packet->dataLength}};
  enet_packet_destroy(event.packet);
  return packet;
}

void KeepFullRate(ENetPeer* peer) {
  enet_peer_throttle_configure(peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, ENET_PEER_PACKET_THROTTLE_ACCELERATION, 0);
}

void KeepTrying(ENetPeer* peer) {
  const enet_uint32 longest = std::max<enet_uint32>(LongestWaitMs, 2 * peer->roundTripTime);
  ENetList& unanswered = peer->sentReliableCommands;
  for (auto at = enet_list_begin(&unanswered); at != enet_list_end(&unanswered); at = enet_list_next(at)) {
    auto* command = reinterpret_cast<ENetOutgoingCommand*>(at);
    if (command->roundTripTimeout <= longest) continue;
    command->roundTripTimeout = longest;
    const enet_uint32 next = command->sentTime + longest;
    if (ENET_TIME_LESS(next, peer->nextTimeout)) peer->nextTimeout = next;
  }
}

}  // namespace engine
