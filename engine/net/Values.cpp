#include "engine/net/Values.h"

#include <cmath>
#include <stdexcept>
#include <type_traits>

namespace engine {

namespace {

template <class T>
concept List = requires(T list) {
  list.resize(1);
};

bool IsSound(float value) { return std::isfinite(value); }
bool IsSound(double value) { return std::isfinite(value); }
bool IsSound(Vec3 v) { return IsSound(v.x) && IsSound(v.y) && IsSound(v.z); }
bool IsSound(Quat q) { return IsSound(q.x) && IsSound(q.y) && IsSound(q.z) && IsSound(q.w); }
bool IsSound(std::integral auto) { return true; }
bool IsSound(Actor) { return true; }

class Output {
 public:
  explicit Output(std::string& to) : m_to(to) {}

  void operator()(std::monostate) {}
  template <List T> void operator()(const T& list) {
    Append(static_cast<std::uint32_t>(list.size()));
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
  template <List T> bool Take(T& list) {
    std::uint32_t count = 0;
    if (!Take(count) || count > m_left.size() / sizeof(typename T::value_type)) return false;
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
