#include "engine/net/Url.h"

#include <algorithm>

namespace engine {

std::optional<Url> SplitUrl(std::string_view url) {
  const auto schemeEnd = url.find("://");
  if (schemeEnd == url.npos) return std::nullopt;
  const auto rest = url.substr(schemeEnd + 3);
  const auto pathStart = std::min(rest.find_first_of("/?#"), rest.size());
  const auto place = rest.substr(0, pathStart);
  const auto target = rest.substr(pathStart);

  const bool isBracketed = place.starts_with('[');
  const auto hostEnd = isBracketed ? place.find(']') : std::min(place.rfind(':'), place.size());
  if (hostEnd == place.npos) return std::nullopt;
  const auto host = isBracketed ? place.substr(1, hostEnd - 1) : place.substr(0, hostEnd);
  auto port = place.substr(isBracketed ? hostEnd + 1 : hostEnd);
  if (port.starts_with(':')) port.remove_prefix(1);
  if (host.empty() || !std::ranges::all_of(port, [](char c) { return c >= '0' && c <= '9'; })) return std::nullopt;

  return Url{std::string(url.substr(0, schemeEnd)), std::string(host), std::string(port),
             (target.starts_with('/') ? "" : "/") + std::string(target)};
}

}  // namespace engine
