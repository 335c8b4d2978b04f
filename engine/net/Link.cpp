#include "engine/net/Link.h"

#include "engine/core/Engine.h"
#include "engine/net/Network.h"
#include "engine/net/Url.h"
#include "engine/net/links/Links.h"

namespace engine {

namespace {

class BrokenLink final : public Link {
  State Now() const override { return State::Broken; }
  void Send(Packet) override {}
  std::optional<Packet> Receive() override { return std::nullopt; }
};

class LocalLink final : public Link {
 public:
  explicit LocalLink(std::shared_ptr<Line> line) : m_line(std::move(line)) {}
  ~LocalLink() override { m_line->clientLeftAt = Clock::RealNow(); }

  State Now() const override {
    if (m_line->hasServerLeft && m_line->toClient.IsEmpty()) return State::Ended;
    return m_line->isOpen ? State::Open : State::Opening;
  }
  void Send(Packet packet) override { m_line->toServer.Send(std::move(packet), Clock::RealNow()); }
  std::optional<Packet> Receive() override { return m_line->toClient.Next(Clock::RealNow()); }

 private:
  const std::shared_ptr<Line> m_line;
};

}  // namespace

std::unique_ptr<Link> Link::Open(const std::string& address) {
  const auto place = Network::Current().servers.Find(address);
  if (place && place->here) return std::make_unique<LocalLink>(place->here->Connect());
  const auto url = place ? SplitUrl(place->address) : std::nullopt;
  if (!url) return std::make_unique<BrokenLink>();
  if (url->scheme == "ws" || url->scheme == "http") return OpenWebSocket(*url);
  if (url->scheme == "wss" || url->scheme == "https") return OpenSecureWebSocket(*url);
  if (url->scheme == "enet") return OpenEnet(*url);
  return std::make_unique<BrokenLink>();
}

void Servers::Set(std::string name, std::shared_ptr<Server> here) {
  Network::Current().servers.Set(std::move(name), here ? std::make_shared<ServerHere>(std::move(here)) : nullptr);
}
void Servers::Set(std::string name, std::string address) {
  Network::Current().servers.Set(std::move(name), std::move(address));
}
Weather& Servers::Between() { return Network::Current().servers.weather; }

}  // namespace engine
