#pragma once
#include <memory>

#include "engine/net/Link.h"
#include "engine/net/Url.h"

// The links to other processes. Each has a thread of its own, so long frames don't cut them. Only ENet's ends when the game
// has stood still for 20 seconds.
namespace engine {

std::unique_ptr<Link> OpenWebSocket(const Url& url);
std::unique_ptr<Link> OpenSecureWebSocket(const Url& url);
std::unique_ptr<Link> OpenEnet(const Url& url);

}  // namespace engine
