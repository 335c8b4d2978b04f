#include "backend/meta/Tables.h"

#include <stdexcept>

#include "engine/core/Files.h"

namespace backend {

namespace {

Json Read(const std::filesystem::path& path) {
  const auto text = engine::ReadFile(path);
  auto document = text ? engine::ParseJson(*text) : std::nullopt;
  if (!document) throw std::runtime_error(path.string() + (text ? " is no JSON" : " is missing"));
  return *document;
}

}  // namespace

Tables Tables::Load(const std::filesystem::path& folder) {
  Tables tables{.cfg = Read(folder / "cfg.json"),
                .ability = Read(folder / "ability.json"),
                .premStore = Read(folder / "prem_store.json"),
                .battlePass = Read(folder / "battle_pass.json"),
                .dailyQuest = Read(folder / "daily_quest.json"),
                .accounts = Read(folder / "accounts.json"),
                .modes = Read(folder / "modes.json"),
                .bots = Read(folder / "bots.json"),
                .rewards = Read(folder / "rewards.json")};
  if (Member(tables.cfg, "tiers").empty()) throw std::runtime_error((folder / "cfg.json").string() + " has no tiers");
  if (tables.modes.empty()) throw std::runtime_error((folder / "modes.json").string() + " has no modes");
  return tables;
}

const Json& Tables::Tier(int experience) const {
  const Json& tiers = Member(cfg, "tiers");
  const Json* reached = &tiers.front();
  for (const Json& tier : tiers) {
    if (Int(tier, "exp") <= experience) reached = &tier;
  }
  return *reached;
}

}  // namespace backend
