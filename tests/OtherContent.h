#pragma once
#include <algorithm>
#include <filesystem>

#include "backend/meta/Fields.h"
#include "engine/core/Files.h"

namespace game {

// The version of the real content: clients with another version never meet its players.
inline std::string PhotonRoom() {
  return backend::Json::parse(*engine::ReadFile("content/resources/Config/config.json")).at("photonRoom");
}

// For tests: makes content for a meta server in `folder`: the real tables, but `change` may change `table`.
inline std::filesystem::path OtherTable(const std::filesystem::path& folder, const std::string& table, auto&& change) {
  namespace fs = std::filesystem;
  fs::create_directories(folder);
  fs::copy("build/content/meta", folder / "meta");
  fs::create_directory_symlink(fs::absolute("build/content/remote"), folder / "remote");
  const fs::path file = folder / "meta" / (table + ".json");
  backend::Json rows = backend::Json::parse(*engine::ReadFile(file));
  change(rows);
  engine::WriteFile(file, rows.dump());
  return folder;
}

// Calls `change` for each mode, which it may change.
inline std::filesystem::path OtherModes(const std::filesystem::path& folder, auto&& change) {
  return OtherTable(folder, "modes", [&](backend::Json& modes) {
    for (backend::Json& mode : modes) change(mode);
  });
}

// Guns, their upgrades and prices come from tests/guns.json, an old copy of the catalogue's: so pictures of them stay
// the same when the catalogue changes.
inline std::filesystem::path SameGuns(const std::filesystem::path& folder) {
  return OtherTable(folder, "cfg",
                    [](backend::Json& cfg) { cfg.update(backend::Json::parse(*engine::ReadFile("tests/guns.json"))); });
}

// Battles last so many seconds. Others can join until shortly before the end, as in battles of the usual length.
inline std::filesystem::path ShortBattles(const std::filesystem::path& folder, int seconds) {
  return OtherModes(folder, [=](backend::Json& mode) {
    backend::Json& parameters = mode["cfg"]["parameters"];
    parameters["match_duration"] = seconds;
    parameters["closing_time"] = std::clamp(seconds / 6, 4, 30);
  });
}

// The dead come back after so many seconds: there is time to look.
inline std::filesystem::path LongDeaths(const std::filesystem::path& folder, int seconds) {
  return OtherModes(folder, [=](backend::Json& mode) {
    for (const char* time : {"blue_respawn_time", "red_respawn_time"}) mode["cfg"]["parameters"][time] = seconds;
  });
}

// Adds TestGame's scene to each mode, and one whose loading fails.
inline std::filesystem::path TestBattles(const std::filesystem::path& folder) {
  return OtherModes(folder, [](backend::Json& mode) {
    for (const char* scene : {"BattleScene_Test", "BattleScene_Nowhere"}) mode["scenes"].push_back(scene);
  });
}

}  // namespace game
