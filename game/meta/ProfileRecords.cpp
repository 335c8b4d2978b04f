#include "game/meta/ProfileRecords.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Math.h"

namespace game {
namespace {

constexpr double SERVER_SIDE_HARD_TO_SOFT_KOEFF = 1;

// Amounts come from the server: too large a sum stays at the largest number.
int Sum(double a, double b) { return ToInt(a + b); }

}  // namespace

PlayerResources operator+(const PlayerResources& a, const PlayerResources& b) {
  return {Sum(a.Exp, b.Exp), Sum(a.Soft, b.Soft), Sum(a.Hard, b.Hard)};
}
PlayerResources operator-(const PlayerResources& a, const PlayerResources& b) {
  return {Sum(a.Exp, -1.0 * b.Exp), Sum(a.Soft, -1.0 * b.Soft), Sum(a.Hard, -1.0 * b.Hard)};
}

int PlayerResources::CheckSoft(int amount) const { return std::max(Sum(amount, -1.0 * Soft), 0); }
int PlayerResources::CheckHard(int amount) const { return std::max(Sum(amount, -1.0 * Hard), 0); }
std::pair<int, int> PlayerResources::CheckPrice(const CS_Coin& price) const {
  return {CheckSoft(price.s), CheckHard(price.h)};
}

int PlayerResources::SoftToHard(int soft) { return ToInt(std::round(soft * SERVER_SIDE_HARD_TO_SOFT_KOEFF)); }
int PlayerResources::HardToSoft(int hard) { return ToInt(std::round(hard * SERVER_SIDE_HARD_TO_SOFT_KOEFF)); }

PlayerResources::Bill PlayerResources::CheckNeedResources(int soft, int hard) const {
  const int missing = CheckSoft(soft);
  const int raised = Sum(hard, SoftToHard(missing));
  return {.enough = Hard >= raised, .soft = soft - missing, .hard = std::min(Hard, raised)};
}

PlayerResources::ExpBill PlayerResources::CheckExp(int amount, int source) const {
  if (source >= amount) return {.enough = true, .source = amount};
  const int rest = Sum(amount, -1.0 * source);
  return {.enough = Exp >= rest, .source = source, .player = std::min(Exp, rest)};
}

bool PlayerProgressCollection::HasProgressWithId(int id) const {
  return std::ranges::any_of(Collection, [id](const PlayerProgress& node) { return node.Id == id && node.Opened(); });
}

}  // namespace game
