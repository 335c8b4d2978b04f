#include "app/Options.h"

#include <cstdio>
#include <string_view>
#include <variant>

namespace {

struct Flag {
  std::string_view name;
  std::variant<bool Options::*, std::string Options::*> field;
};

constexpr Flag Flags[] = {
    {"--headless", &Options::headless}, {"--until", &Options::until},   {"--account", &Options::account},
    {"--pictures", &Options::pictures}, {"--server", &Options::server}, {"--rooms", &Options::rooms},
    {"--picture", &Options::picture},   {"--boxes", &Options::boxes},   {"--record", &Options::record},
    {"--mode", &Options::mode},
};

// "1560x720" or "1560x720-88". `end` tells whether anything else follows.
bool ReadSize(const std::string& text, Options& into) {
  int end = 0;
  std::sscanf(text.c_str(), "%5dx%5d%n-%5d%n", &into.width, &into.height, &end, &into.notch, &end);
  return end == int(text.size()) && into.height > 0 && into.notch >= 0 && into.width > 2 * into.notch;
}

bool ReadFilm(const std::string& text, FilmSettings& film) {
  int end = 0;
  std::sscanf(text.c_str(), "%2d,%lf%n", &film.frames, &film.seconds, &end);
  return end == int(text.size()) && film.frames > 0 && film.seconds > 0;
}

const Flag* FindFlag(std::string_view name) {
  for (const Flag& flag : Flags) {
    if (flag.name == name) return &flag;
  }
  return nullptr;
}

}  // namespace

std::optional<Options> ReadOptions(std::span<char* const> arguments) {
  Options options;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string_view name = arguments[i];
    const Flag* flag = FindFlag(name);
    if (flag && std::holds_alternative<bool Options::*>(flag->field)) {
      options.*std::get<bool Options::*>(flag->field) = true;
      continue;
    }
    const std::string value = i + 1 < arguments.size() ? arguments[++i] : "";
    const bool isRead = flag               ? !(options.*std::get<std::string Options::*>(flag->field) = value).empty()
                        : name == "--size" ? ReadSize(value, options)
                        : name == "--film" ? ReadFilm(value, options.film)
                                           : false;
    if (isRead) continue;
    const std::string words = std::string(name) + (value.empty() ? "" : " " + value);
    std::fprintf(stderr, "play: can't read \"%s\". \"./play --help\" tells what it takes.\n", words.c_str());
    return std::nullopt;
  }
  for (std::string* address : {&options.server, &options.rooms}) {
    if (address->ends_with('/')) address->pop_back();  // browsers add one to what is copied from them
  }
  if (options.account.empty()) {
    // Whoever tries a mode out by `--mode` plays as "player"; but on a friend's server everybody stays who they are
    // there.
    const bool triesMode = !options.mode.empty() && options.server.empty();
    const bool isPerson = !options.headless && options.until.empty() && !triesMode && options.picture.empty();
    options.account = isPerson ? "new" : "player";
  }
  return options;
}
