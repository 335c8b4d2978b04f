#pragma once
#include <algorithm>
#include <string_view>
#include <utility>

#include "game/foundation/Game.h"

namespace game {

// Why the game lost its servers. The player reads the name. The first group has the room service's own numbers, the
// second is about the meta server.
enum class DisconnectCause : int {
  SecurityExceptionOnConnect = 1022,
  ExceptionOnConnect = 1023,
  Exception = 1026,
  InternalReceiveException = 1039,
  DisconnectByClientTimeout = 1040,  // also after too long in the background
  DisconnectByServerTimeout = 1041,
  DisconnectByServerUserLimit = 1042,
  DisconnectByServerLogic = 1043,
  AuthenticationTicketExpired = 32753,
  InvalidRegion = 32756,
  MaxCcuReached = 32757,
  InvalidAuthentication = 32767,

  UnknownMetaServerError = 2000,
  MetaServerError = 2001,
  MetaServerStatusExceptionOnConnect = 2002,  // the server's status page can't be read
  DisconnectedByMetaServer = 2003,
  ClientSocketError = 2004,
  ClientSocketClose = 2005,
  ServerStatusReseiveError = 2006  // the server was silent for 15 seconds
};

inline constexpr std::pair<DisconnectCause, std::string_view> DisconnectCauseNames[] = {
    {DisconnectCause::SecurityExceptionOnConnect, "SecurityExceptionOnConnect"},
    {DisconnectCause::ExceptionOnConnect, "ExceptionOnConnect"},
    {DisconnectCause::Exception, "Exception"},
    {DisconnectCause::InternalReceiveException, "InternalReceiveException"},
    {DisconnectCause::DisconnectByClientTimeout, "DisconnectByClientTimeout"},
    {DisconnectCause::DisconnectByServerTimeout, "DisconnectByServerTimeout"},
    {DisconnectCause::DisconnectByServerUserLimit, "DisconnectByServerUserLimit"},
    {DisconnectCause::DisconnectByServerLogic, "DisconnectByServerLogic"},
    {DisconnectCause::AuthenticationTicketExpired, "AuthenticationTicketExpired"},
    {DisconnectCause::InvalidRegion, "InvalidRegion"},
    {DisconnectCause::MaxCcuReached, "MaxCcuReached"},
    {DisconnectCause::InvalidAuthentication, "InvalidAuthentication"},
    {DisconnectCause::UnknownMetaServerError, "UnknownMetaServerError"},
    {DisconnectCause::MetaServerError, "MetaServerError"},
    {DisconnectCause::MetaServerStatusExceptionOnConnect, "MetaServerStatusExceptionOnConnect"},
    {DisconnectCause::DisconnectedByMetaServer, "DisconnectedByMetaServer"},
    {DisconnectCause::ClientSocketError, "ClientSocketError"},
    {DisconnectCause::ClientSocketClose, "ClientSocketClose"},
    {DisconnectCause::ServerStatusReseiveError, "ServerStatusReseiveError"},
};
constexpr std::string_view ToName(DisconnectCause cause) {
  const auto* found =
      std::ranges::find(DisconnectCauseNames, cause, &std::pair<DisconnectCause, std::string_view>::first);
  return found == std::end(DisconnectCauseNames) ? "Unknown" : found->second;
}

}  // namespace game
