// Finds the members of a plain struct, which needn't list them.
#pragma once
#include <string_view>
#include <tuple>

namespace engine::reflection {

struct Anything {
  template <class T> operator T() const;
};
// Counts by trying: a T can be made of as many values as it has members.
template <class T, class... Values> consteval std::size_t CountMembers() {
  if constexpr (requires { T{Values()..., Anything()}; }) {
    return CountMembers<T, Values..., Anything>();
  } else {
    return sizeof...(Values);
  }
}
template <class T, std::size_t Count>
concept HasMembers = CountMembers<T>()
== Count;

// One function for each number of members up to 15. A larger struct lists its fields itself.
constexpr auto Members(HasMembers<0> auto&) { return std::tie(); }
#define ENGINE_MEMBERS(count, ...)                         \
  constexpr auto Members(HasMembers<count> auto& record) { \
    auto& [__VA_ARGS__] = record;                          \
    return std::tie(__VA_ARGS__);                          \
  }
ENGINE_MEMBERS(1, a)
ENGINE_MEMBERS(2, a, b)
ENGINE_MEMBERS(3, a, b, c)
ENGINE_MEMBERS(4, a, b, c, d)
ENGINE_MEMBERS(5, a, b, c, d, e)
ENGINE_MEMBERS(6, a, b, c, d, e, f)
ENGINE_MEMBERS(7, a, b, c, d, e, f, g)
ENGINE_MEMBERS(8, a, b, c, d, e, f, g, h)
ENGINE_MEMBERS(9, a, b, c, d, e, f, g, h, i)
ENGINE_MEMBERS(10, a, b, c, d, e, f, g, h, i, j)
ENGINE_MEMBERS(11, a, b, c, d, e, f, g, h, i, j, k)
ENGINE_MEMBERS(12, a, b, c, d, e, f, g, h, i, j, k, l)
ENGINE_MEMBERS(13, a, b, c, d, e, f, g, h, i, j, k, l, m)
ENGINE_MEMBERS(14, a, b, c, d, e, f, g, h, i, j, k, l, m, n)
ENGINE_MEMBERS(15, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o)
#undef ENGINE_MEMBERS

template <class T> inline T example{};
template <class P> struct Pointer { P to; };
template <class P> Pointer(P) -> Pointer<P>;

// Cuts the name out of the compiler's text, which ends with "{&example.name}" or "example::name)}".
template <Pointer Member> constexpr std::string_view NameOfMember() {
  constexpr std::string_view text = __PRETTY_FUNCTION__;
  constexpr std::size_t start = text.find_last_of(".:") + 1;
  return text.substr(start, text.find_first_of(")}", start) - start);
}

// Calls `each(name, member, offset)` for every member, in their order.
template <class T> void ForEachMember(auto&& each) {
  static_assert(CountMembers<T>() <= 15, "a struct with more than 15 members lists them in `Fields`");
  const auto call = [&]<std::size_t Index>() {
    auto& member = std::get<Index>(Members(example<T>));
    constexpr std::string_view name = NameOfMember<Pointer{&std::get<Index>(Members(example<T>))}>();
    each(name, member, reinterpret_cast<const char*>(&member) - reinterpret_cast<const char*>(&example<T>));
  };
  [&]<std::size_t... Index>(std::index_sequence<Index...>) { (call.template operator()<Index>(), ...); }
  (std::make_index_sequence<CountMembers<T>()>());
}

}  // namespace engine::reflection
