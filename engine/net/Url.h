#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// scheme://host[:port][/target]; an IPv6 address stands in brackets.
struct Url {
  std::string scheme, host, port, target;  // `port` may be empty; `target` begins with "/"
};

std::optional<Url> SplitUrl(std::string_view url);

}  // namespace engine
