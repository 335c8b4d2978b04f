#pragma once
#include <optional>
#include <span>
#include <string>

struct FilmSettings {
  int frames = 0;      // 0: there is no film
  double seconds = 0;  // between two pictures
};

// What ./play was asked for.
struct Options {
  bool headless = false;      // no window, no sound, as fast as it goes
  std::string until;          // plays by itself to this point; "": a person plays
  std::string mode;           // goes from the lobby into a battle of this mode by itself; "": doesn't
  std::string account;        // the entry of accounts.json that a new player gets; "": see ReadOptions
  bool pictures = false;      // saves a picture of each screen that opens
  std::string record;         // writes to this file what one would hear; "": doesn't
  FilmSettings film;          // films how the screen of `until` opens
  std::string server, rooms;  // addresses of servers elsewhere; "": in this process
  std::string picture;        // only draws this screen, or "all"
  int width = 0, height = 0;  // pixels; 0: the usual size
  int notch = 0;              // pixels that the screen lacks on the left, and as many on the right
  bool boxes = false;         // outlines the elements of `picture`
};

// Without `--account` a person plays as "new"; a run without a person plays as "player", and so does whoever tries out
// a mode without `--server`. None: an option isn't understood, and a line has said which.
std::optional<Options> ReadOptions(std::span<char* const> arguments);
