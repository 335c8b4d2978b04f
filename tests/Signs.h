#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <span>
#include <sstream>
#include <string>
#include <vector>

#include "engine/core/Device.h"
#include "engine/render/UiDrawing.h"
#include "engine/testing/Stored.h"
#include "engine/ui/Text.h"
#include "engine/ui/drawing/DrawingBuilder.h"
#include "game/foundation/tools/Format.h"

namespace game {

// For tests: compares all signs that one sees on the screen, moment by moment, with what they were before. A file has
// what changes from one moment to the next. A sign's line has its words or picture; red, green, blue and opacity; and
// in hundredths of the screen's height its place, its size, and its first corner, which tells how it is turned:
//   clock/_timerText: "1:05" 99 96 85 99 84 93 10 4 84 93
class Signs {
 public:
  static void TakeScreen(int width, int height, int notch = 0) {  // pixels
    Device& device = Device::Current();
    device.screenWidth = width;
    device.screenHeight = height;
    device.safeArea = {{notch, 0}, {width - 2 * notch, height}};
  }

  void Look(std::string moment) {
    const std::vector<engine::Drawn>& all = engine::DrawingBuilder::Current().AllDrawn();
    const std::span<const engine::UiVertex> vertices = engine::UiDrawings::Current().overlay.vertices;
    Screen screen;
    for (std::size_t i = 0; i < all.size(); ++i) {
      const std::size_t end = i + 1 < all.size() ? all[i + 1].first : vertices.size();
      if (!all[i].graphic || end == all[i].first) continue;
      const std::string sign = Describe(*all[i].graphic, vertices.subspan(all[i].first, end - all[i].first));
      if (sign.empty()) continue;
      std::string name = all[i].graphic->Object().Parent()->name + "/" + all[i].graphic->Object().name;
      std::ranges::replace(name, ' ', '_');
      while (screen.contains(name)) name += "'";
      screen[name] = sign;
    }
    m_moments.emplace_back(std::move(moment), std::move(screen));
  }

  // Shortens what is written. A sign that the first moment of the file `other` shows, too, is written as "see OTHER"
  // for as long as it looks as it did at first. So few files change when somebody moves a sign that every battle shows.
  void LeaveTo(const std::string& other) {
    const Screen told = Read(engine::ReadFile("tests/signs/" + other).value()).front().second,
                 first = m_moments.front().second;
    for (auto& [moment, screen] : m_moments)
      for (auto& [name, sign] : screen)
        if (told.contains(name) && first.contains(name) && AreAlike(sign, first.at(name)))
          sign.replace(sign.rfind('"'), sign.npos, ", see " + other + '"');
  }

  void ExpectStored(const std::string& file) const {
    engine::ExpectStored(
        file, [this] { return Write(); }, [this](const std::string& before) { Compare(Read(before)); });
  }

 private:
  using Screen = std::map<std::string, std::string>;  // what each sign looks like, by name
  using Moment = std::pair<std::string, Screen>;

  // Tells only the first moment that differs: those after it would tell the same.
  void Compare(const std::vector<Moment>& before) const {
    ASSERT_EQ(before.size(), m_moments.size()) << "there are other moments";
    bool isAsBefore = true;
    for (std::size_t i = 0; i < before.size() && isAsBefore; ++i) {
      auto [moment, is] = m_moments[i];
      Screen was = before[i].second;
      for (const auto& [name, sign] : is) was[name];
      for (const auto& [name, sign] : was) {
        if (AreAlike(sign, is[name])) continue;
        isAsBefore = false;
        ADD_FAILURE() << moment << ": " << name << " was " << sign << "; is " << is[name];
      }
    }
  }

  // What one sees of a sign; empty: nothing.
  static std::string Describe(const engine::Graphic& sign, std::span<const engine::UiVertex> vertices) {
    constexpr int Faint = 5;
    const float height = static_cast<float>(Device::Current().screenHeight);
    Vec2 low(1e9f), high(-1e9f);
    Vec4 colour(0);
    for (const engine::UiVertex& vertex : vertices) {
      low = glm::min(low, vertex.position);
      high = glm::max(high, vertex.position);
      for (int part = 0; part < 4; ++part) colour[part] += static_cast<float>(vertex.rgba >> 8 * part & 255);
    }
    colour *= 99 / 255.0f / static_cast<float>(vertices.size());
    const Vec2 size = high - low;
    const bool isOutside = high.x < 0 || high.y < 0 || low.x > Device::Current().screenWidth || low.y > height;
    if (colour.w < Faint || size.x < 1 || size.y < 1 || isOutside) return "";
    std::string look = "\"" + WhatItShows(sign) + "\"";
    const auto add = [&](auto values) {
      for (int i = 0; i < values.length(); ++i) look += " " + std::to_string(std::lround(values[i]));
    };
    add(colour), add(low / height * 100.0f), add(size / height * 100.0f), add(vertices[0].position / height * 100.0f);
    return look;
  }
  static std::string WhatItShows(const engine::Graphic& sign) {
    std::string shown;
    if (const auto* text = dynamic_cast<const engine::Text*>(&sign)) shown = text->text;
    if (const auto* image = dynamic_cast<const engine::Image*>(&sign)) {
      const Ref<engine::Sprite> picture = image->overrideSprite ? image->overrideSprite : image->sprite;
      if (picture) shown = picture->name;
    }
    std::ranges::replace(shown, '\n', ' ');
    return shown;
  }

  // Numbers may differ a little: another processor rounds differently.
  static bool AreAlike(const std::string& one, const std::string& other) {
    const std::size_t words = one.rfind('"') + 1;
    if (words != other.rfind('"') + 1 || one.compare(0, words, other, 0, words) != 0) return false;
    std::istringstream numbers(one.substr(words)), others(other.substr(words));
    for (int a = 0, b = 0; numbers >> a && others >> b;)
      if (std::abs(a - b) > 1) return false;
    return true;
  }

  std::string Write() const {
    std::string text;
    Screen last;
    for (auto [moment, screen] : m_moments) {
      text += moment + "\n";
      std::string gone;
      for (const auto& [name, sign] : last)
        if (!screen.contains(name)) gone += " " + name;
      if (!gone.empty()) text += "  gone:" + gone + "\n";
      for (const auto& [name, sign] : screen)
        if (sign != last[name]) text += "  " + name + ": " + sign + "\n";
      last = screen;
    }
    return text;
  }
  static std::vector<Moment> Read(const std::string& text) {
    std::vector<Moment> moments;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
      if (!line.starts_with("  ")) {
        moments.emplace_back(line, moments.empty() ? Screen() : moments.back().second);
        continue;
      }
      const std::size_t colon = line.find(": ");
      const std::string name = line.substr(2, colon - 2), sign = line.substr(colon + 2);
      if (name != "gone") {
        moments.back().second[name] = sign;
        continue;
      }
      std::istringstream names(sign);
      for (std::string each; names >> each;) moments.back().second.erase(each);
    }
    return moments;
  }

  std::vector<Moment> m_moments;
};

}  // namespace game
