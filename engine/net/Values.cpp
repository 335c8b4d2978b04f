#include "engine/net/Values.h"

#include <cmath>
#include <stdexcept>
#include <type_traits>

namespace engine {

namespace {

template <class T>
concept List = requires(T list) { list.resize(1); };

bool IsSound(float value) { return std::isfinite(value); }
bool IsSound(double value) { return std::isfinite(value); }
bool IsSound(Vec3 v) { return IsSound(v.x) && IsSound(v.y) && IsSound(v.z); }
bool IsSound(Quat q) { return IsSound(q.x) && IsSound(q.y) && IsSound(q.z) && IsSound(q.w); }
bool IsSound(std::integral auto) { return true; }

// Makes small numbers below zero small, too: 0, -1, 1, -2 ... become 0, 1, 2, 3 ...
std::uint32_t Folded(std::int32_t value) {
  return static_cast<std::uint32_t>(value) << 1 ^ static_cast<std::uint32_t>(value >> 31);
}
std::int32_t Unfolded(std::uint32_t folded) { return static_cast<std::int32_t>(folded >> 1 ^ (0 - (folded & 1))); }

struct Output {
  std::string& to;

  void operator()(std::monostate) {}
  void operator()(std::int32_t value) { AppendCount(Folded(value), to); }
  void operator()(Actor player) { (*this)(player.number); }
  template <List T> void operator()(const T& list) {
    AppendCount(static_cast<std::uint32_t>(list.size()), to);
    for (const auto& item : list) (*this)(item);
  }
  template <class T> void operator()(const T& value) {
    static_assert(std::is_trivially_copyable_v<T>);
    if (!IsSound(value)) throw std::domain_error("A number that isn't finite can't be sent");
    to.append(reinterpret_cast<const char*>(&value), sizeof value);
  }
};

struct Input {
  ByteReader from;

  void Take(std::monostate&) {}
  void Take(std::int32_t& value) { value = Unfolded(from.GetCount()); }
  void Take(Actor& player) { Take(player.number); }
  void Take(Quat& rotation) {
    for (int i = 0; i < 4; ++i) rotation[i] = from.Get<float>();
    const float length = glm::length(rotation);
    if (!(length > 0.01f && length < 100)) return from.Refuse();
    rotation /= length;
  }
  template <List T> void Take(T& list) {
    using Item = typename T::value_type;
    const std::uint32_t count = from.GetCount();
    if constexpr (sizeof(Item) == 1) {
      const auto bytes = from.Take(count);
      list.assign(bytes.begin(), bytes.end());
    } else {
      constexpr std::size_t Shortest = std::is_same_v<Item, std::int32_t> ? 1 : sizeof(Item);
      if (count > from.Left() / Shortest) return from.Refuse();
      list.resize(count);
      for (auto& item : list) Take(item);
    }
  }
  template <class T> void Take(T& value) { value = from.Get<T>(); }

  template <std::size_t Kind = 0> void Take(std::uint8_t kind, NetValue& value) {
    if constexpr (Kind == std::variant_size_v<NetValue>) {
      from.Refuse();
    } else {
      kind == Kind ? Take(value.emplace<Kind>()) : Take<Kind + 1>(kind, value);
    }
  }
};

}  // namespace

void Write(const NetValues& values, std::string& to) {
  Output output{to};
  for (const NetValue& value : values) {
    to.push_back(static_cast<char>(value.index()));
    std::visit(output, value);
  }
}

std::optional<NetValues> ReadValues(std::string_view bytes) {
  NetValues values;
  Input input{ByteReader(bytes)};
  while (input.from.Left() > 0) input.Take(input.from.Get<std::uint8_t>(), values.emplace_back());
  return input.from.Ok() ? std::optional(std::move(values)) : std::nullopt;
}

}  // namespace engine
