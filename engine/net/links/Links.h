#pragma once
#include <memory>

#include "engine/net/Link.h"
#include "engine/net/Url.h"

// The links to other processes. Each has a thread of its own, so that it survives even very long frames.
namespace engine {

std::unique_ptr<Link> OpenWebSocket(const Url& url);
std::unique_ptr<Link> OpenSecureWebSocket(const Url& url);
std::unique_ptr<Link> OpenEnet(const Url& url);

}  // namespace engine
