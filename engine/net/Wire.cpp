#include "engine/net/Wire.h"

namespace engine {

Bytes Nest(const NetValues& values) {
  std::string bytes;
  Write(values, bytes);
  return {bytes.begin(), bytes.end()};
}

std::optional<NetValues> Unnest(const Bytes& bytes) {
  return ReadValues({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

Bytes NestProperties(const Properties& properties) {
  NetValues flat;
  for (const auto& [key, value] : properties) flat.insert(flat.end(), {key, value});
  return Nest(flat);
}

std::optional<Properties> UnnestProperties(const Bytes& bytes) {
  const auto flat = Unnest(bytes);
  if (!flat || flat->size() % 2 != 0) return std::nullopt;
  Properties properties;
  for (std::size_t i = 0; i < flat->size(); i += 2) {
    const auto* key = std::get_if<std::string>(&(*flat)[i]);
    if (!key) return std::nullopt;
    properties[*key] = (*flat)[i + 1];
  }
  return properties;
}

void Change(Properties& properties, const Properties& changed) {
  for (const auto& [key, value] : changed) {
    if (std::holds_alternative<std::monostate>(value)) {
      properties.erase(key);
    } else {
      properties[key] = value;
    }
  }
}

}  // namespace engine
