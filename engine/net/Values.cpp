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

// Small numbers stay small when they are below zero: 0, -1, 1, -2 ...
std::uint32_t Folded(std::int32_t value) {
  return static_cast<std::uint32_t>(value) << 1 ^ static_cast<std::uint32_t>(value >> 31);
}
std::int32_t Unfolded(std::uint32_t folded) { return static_cast<std::int32_t>(folded >> 1 ^ (0 - (folded & 1))); }

class Output {
 public:
  explicit Output(std::string& to) : m_to(to) {}

  void operator()(std::monostate) {}
  void operator()(std::int32_t value) { AppendCount(Folded(value), m_to); }
  void operator()(Actor player) { (*this)(player.number); }
  template <List T> void operator()(const T& list) {
    AppendCount(static_cast<std::uint32_t>(list.size()), m_to);
    for (const auto& item : list) (*this)(item);
  }
  template <class T> void operator()(const T& value) {
    if (!IsSound(value)) throw std::domain_error("A number that isn't finite can't be sent");
    Append(value);
  }

 private:
  template <class T> void Append(const T& value) {
    static_assert(std::is_trivially_copyable_v<T>);
    m_to.append(reinterpret_cast<const char*>(&value), sizeof value);
  }

  std::string& m_to;
};

class Input {
 public:
  explicit Input(std::string_view bytes) : m_left(bytes) {}

  bool IsEmpty() const { return m_left.empty(); }

  bool Take(std::monostate&) { return true; }
  bool Take(bool& value) {
    std::uint8_t byte = 0;
    if (!Take(byte) || byte > 1) return false;
    value = byte == 1;
    return true;
  }
  bool Take(Quat& rotation) {
    if (!Take<Quat>(rotation)) return false;
    const float length = glm::length(rotation);
    if (!(length > 0.01f && length < 100)) return false;
    rotation /= length;
    return true;
  }
  bool Take(std::int32_t& value) {
    std::uint32_t folded = 0;
    if (!TakeCount(folded)) return false;
    value = Unfolded(folded);
    return true;
  }
  bool Take(Actor& player) { return Take(player.number); }
  template <List T> bool Take(T& list) {
    using Item = typename T::value_type;
    constexpr std::size_t Shortest = std::is_same_v<Item, std::int32_t> ? 1 : sizeof(Item);
    std::uint32_t count = 0;
    if (!TakeCount(count) || count > m_left.size() / Shortest) return false;
    list.resize(count);
    for (auto& item : list) {
      if (!Take(item)) return false;
    }
    return true;
  }
  template <class T> bool Take(T& value) {
    if (m_left.size() < sizeof value) return false;
    std::memcpy(&value, m_left.data(), sizeof value);
    m_left.remove_prefix(sizeof value);
    return IsSound(value);
  }

  bool TakeCount(std::uint32_t& count) {
    ByteReader reader(m_left);
    count = reader.GetCount();
    m_left.remove_prefix(m_left.size() - reader.Left());
    return reader.Ok();
  }

  template <std::size_t Kind = 0> bool Take(std::uint8_t kind, NetValue& value) {
    if constexpr (Kind == std::variant_size_v<NetValue>) {
      return false;
    } else {
      return kind == Kind ? Take(value.emplace<Kind>()) : Take<Kind + 1>(kind, value);
    }
  }

 private:
  std::string_view m_left;
};

}  // namespace

void Write(const NetValues& values, std::string& to) {
  Output output(to);
  for (const NetValue& value : values) {
    to.push_back(static_cast<char>(value.index()));
    std::visit(output, value);
  }
}

std::optional<NetValues> ReadValues(std::string_view bytes) {
  NetValues values;
  Input input(bytes);
  while (!input.IsEmpty()) {
    std::uint8_t kind = 0;
    input.Take(kind);
    if (!input.Take(kind, values.emplace_back())) return std::nullopt;
  }
  return values;
}

}  // namespace engine
