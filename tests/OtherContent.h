#pragma once
#include <algorithm>
#include <filesystem>

#include "backend/meta/Fields.h"
#include "engine/core/Files.h"

namespace game {

// The version of the real content: clients with another one never meet its players.
inline std::string PhotonRoom() {
  return backend::Json::parse(*engine::ReadFile("content/resources/Config/config.json")).at("photonRoom");
}

// For tests: content for a meta server in that folder. It has the real tables, but the function changes this one.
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

// The function is called for each mode, and may change it.
inline std::filesystem::path OtherModes(const std::filesystem::path& folder, auto&& change) {
  return OtherTable(folder, "modes", [&](backend::Json& modes) {
    for (backend::Json& mode : modes) change(mode);
  });
}

// Guns, their upgrades and prices are those of tests/guns.json, which once were the catalogue's: so pictures of them stay as
// they are when it changes.
inline std::filesystem::path SameGuns(const std::filesystem::path& folder) {
  return OtherTable(folder, "cfg",
                    [](backend::Json& cfg) { cfg.update(backend::Json::parse(*engine::ReadFile("tests/guns.json"))); });
}

// Battles last so many seconds. They close to newcomers as late as whole ones: else nobody could follow the first.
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

// Adds TestGame's scene to each mode, and one that doesn't exist.
inline std::filesystem::path TestBattles(const std::filesystem::path& folder) {
  return OtherModes(folder, [](backend::Json& mode) {
    for (const char* scene : {"BattleScene_Test", "BattleScene_Nowhere"}) mode["scenes"].push_back(scene);
  });
}

}  // namespace game
