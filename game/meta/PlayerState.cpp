/*
 * Turns the server's profile push into the player's state and tells listeners about it. The text
 * is first read into a package of its own and checked; only a complete package is moved into the
 * members. Then all events are raised, whether or not a value differs from before. Times are kept
 * as the unix seconds at which they end, and the time left is worked out from the clock at each
 * question.
 */
#include "game/meta/PlayerState.h"

#include "engine/assets/Json.h"
#include "engine/core/Engine.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

struct CS_SkinModel {  // head, body and helmet, male and female
  std::string mh, mb, mhl, fh, fb, fhl;
};

struct CS_PlayerBaseInfoModel {
  std::string n;  // name
  CS_SkinModel sk;
  BodyType st = BodyType::HumanMale;
  std::string aa;                 // active ability
  int a = 0;                      // avatar
  std::int64_t pte = 0, sut = 0;  // ends of premium and step upgrade, unix seconds
  int bc = 0;                     // battles fought
  int ts = 0;                     // tutorial step
};

struct Player_ClientPackage {  // the pushes "player" and "player_init"
  std::string id;
  CS_PlayerBaseInfoModel pbi;
  PlayerResources m;
  PlayerWeapon w0, w1;
  std::vector<PlayerProgressCollection::PlayerProgress> pp;
  PlayerDynamicInfo di;
  PlayerRating r;
  std::vector<WeaponList::Weapon> wl;
  bool ifi = false;
  PlayerState::AdminAccess adm = PlayerState::AdminAccess::Player;
};

// Reads the whole profile, or nothing if it is damaged.
std::optional<Player_ClientPackage> ReadProfile(const std::string& text) {
  const std::optional<Json> json = ParseJson(text);
  // A null counts as absent, and text that is no JSON object fails at "id". The members ifi and
  // adm are not required and have defaults in the package.
  for (const char* member : {"id", "pbi", "m", "w0", "w1", "pp", "di", "r", "wl"}) {
    if (json && json->is_object() && !json->value(member, Json()).is_null()) continue;
    CinderLog::LogError("The profile has no \"{0}\"", member);
    return std::nullopt;
  }
  Player_ClientPackage package;
  if (!FromJson(*json, package)) return std::nullopt;
  // -1 is a value of the enum, so it needs a check of its own after the reading.
  if (package.pbi.st != BodyType::Unknown) return package;
  CinderLog::LogError("The profile has no body type");
  return std::nullopt;
}

// Male at 0 and female at 1, the places where SkinConfiguration looks.
std::array<PlayerAppearance, 2> ToAppearances(const CS_SkinModel& skin) {
  return {{{.HelmetId = skin.mhl, .HeadId = skin.mh, .BodyId = skin.mb, .Type = BodyType::HumanMale},
           {.HelmetId = skin.fhl, .HeadId = skin.fh, .BodyId = skin.fb, .Type = BodyType::HumanFemale}}};
}

// Negative once the moment has passed.
std::int64_t SecondsUntil(std::int64_t unixSeconds) { return unixSeconds - static_cast<std::int64_t>(Clock::Utc()); }

}  // namespace

const TypeInfo& PlayerState::Record() { return TypeOf<Player_ClientPackage>(); }

bool PlayerState::Restore(const std::string& json) {
  // Everything that can fail happens here, before the first member changes.
  std::optional<Player_ClientPackage> package = ReadProfile(json);
  if (!package) return false;
  // Refers into the package, so pbi is copied from and never moved, unlike the parts around it.
  const CS_PlayerBaseInfoModel& info = package->pbi;
  m_id = std::move(package->id);
  m_ifi = package->ifi;
  m_adm = package->adm;
  m_tutorialStep = info.ts;
  m_battleCount = info.bc;
  m_name = info.n;
  m_bodyType = info.st;
  m_appearances = ToAppearances(info.sk);
  m_activeAbility = info.aa;
  m_avatarIndex = info.a;
  m_premiumTime = info.pte;
  m_stepUpgradeTime = info.sut;
  m_toldAt = static_cast<std::int64_t>(Clock::Utc());
  m_resources = package->m;
  m_weapons = {std::move(package->w0), std::move(package->w1)};
  m_progress = {std::move(package->pp)};
  m_info = std::move(package->di);
  m_rating = package->r;
  m_weaponList = {std::move(package->wl)};

  CinderLog::Log("Premium time left: {0}s", PremiumTimeLeft());
  CinderLog::Log("Step updrage time left: {0}s", StepUpgradeTimeLeft());
  // Last, so that a listener to one event already finds all other members new.
  RaiseAll();
  return true;
}

void PlayerState::RaiseAll() {
  OnNameChanged.Raise(m_name);
  OnSkinConfigurationChanged.Raise(SkinConfiguration());
  OnActiveAbilityChanged.Raise(m_activeAbility);
  OnAvatarChanged.Raise(m_avatarIndex);
  OnPremiumTimeChanged.Raise(m_premiumTime);
  OnStepUpgradeTimeChanged.Raise(m_stepUpgradeTime);
  OnPlayerResoucesChanged.Raise(m_resources);
  OnWeaponUpdated.Raise(0, m_weapons[0]);
  OnWeaponUpdated.Raise(1, m_weapons[1]);
  OnProgressChanged.Raise(m_progress);
  OnDynamicInfoChanged.Raise(m_info);
  OnRatingChanged.Raise(m_rating);
  OnWeaponListChanged.Raise(m_weaponList);
  // Comes after the single events, for those who want the profile as a whole.
  Restored.Raise();
}

// Changes only this client's copy; the next profile overwrites it.
void PlayerState::SetName(std::string name) {
  m_name = std::move(name);
  OnNameChanged.Raise(m_name);
}

void PlayerState::SetAvatarIndex(int index) {
  m_avatarIndex = index;
  OnAvatarChanged.Raise(index);
}

const PlayerAppearance& PlayerState::SkinConfiguration(BodyType type) const {
  // Any type but HumanFemale, Unknown included, gets the male one.
  return m_appearances[type == BodyType::HumanFemale ? 1 : 0];
}

std::int64_t PlayerState::PremiumTimeLeft() const { return SecondsUntil(m_premiumTime); }
std::int64_t PlayerState::StepUpgradeTimeLeft() const { return SecondsUntil(m_stepUpgradeTime); }

bool PlayerState::HasRunOut() const {
  // Only an end that was still ahead when the profile came counts. With m_toldAt 900, an end at
  // 1000 has run out from 1000 on, but one at 800 never does. The answer stays true until another
  // profile sets m_toldAt.
  const auto hasEnded = [this](std::int64_t end) { return end > m_toldAt && SecondsUntil(end) <= 0; };
  return hasEnded(m_premiumTime) || hasEnded(m_stepUpgradeTime);
}

}  // namespace game
