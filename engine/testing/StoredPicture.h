#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/render/Window.h"
#include "engine/render/drawing/RenderWorld.h"
#include "engine/testing/PictureSheet.h"
#include "engine/testing/Stored.h"
#include "engine/testing/TestScene.h"

// For tests that keep the picture of a frame.
namespace engine {

inline double MeanDifference(const std::vector<std::uint8_t>& a, const std::vector<std::uint8_t>& b) {
  if (a.size() != b.size()) return 255;
  double sum = 0;
  for (std::size_t i = 0; i < a.size(); ++i) sum += std::abs(int(a[i]) - int(b[i]));
  return sum / double(a.size());
}

inline std::vector<std::uint8_t> Screen() {
  std::vector<std::uint8_t> pixels = RenderWorld::Current().Screen().Read();
  for (std::size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
  return pixels;
}

// `tolerance`: how much colours may differ on average, of 255. Another version of Mesa rounds differently.
inline void ExpectStoredPicture(const std::filesystem::path& file, double tolerance = 0.5) {
  ExpectStored(file, Window::Picture, [&](const std::string& stored) {
    TestScene::Put(file.filename().string(), stored);
    EXPECT_LT(MeanDifference(Resources::Load<Texture>(file.stem().string())->Read(), Screen()), tolerance);
  });
}

// The sheet is compared in squares of `tile` pixels. Gives, by each picture's name, how much colours differ on average
// in the square that differs most.
inline std::map<std::string, double> Differences(const PictureSheet& sheet, const std::vector<std::uint8_t>& before,
                                                 int tile) {
  const std::vector<std::uint8_t> now = sheet.Picture().Read();
  const int width = sheet.Picture().Settings().width, height = sheet.Picture().Settings().height;
  std::map<std::string, double> differences;
  for (int y = 0; y + tile <= height; y += tile) {
    for (int x = 0; x + tile <= width; x += tile) {
      int sum = 0;
      for (int row = 0; row < tile; ++row) {
        const std::size_t start = (std::size_t(y + row) * std::size_t(width) + std::size_t(x)) * 4;
        for (std::size_t i = start; i < start + tile * 4; ++i) sum += std::abs(int(before[i]) - int(now[i]));
      }
      double& most = differences[sheet.NameAt(x, y)];
      most = std::max(most, sum / double(tile * tile * 3));
    }
  }
  return differences;
}

// Compares a sheet of many small pictures with the stored one, in squares of `tile` pixels. In none of them may colours
// differ by more than `tolerance` of 255 on average. So a change in one small place is noticed, too; a change of small
// texts only with smaller squares. `others`: pictures with another tolerance, by their names.
inline void ExpectStoredSheet(const std::filesystem::path& file, const PictureSheet& sheet, double tolerance = 12,
                              int tile = 10, const std::map<std::string, double>& others = {}) {
  ExpectStored(
      file, [&] { return sheet.ToSmallPng(); },
      [&](const std::string& stored) {
        TestScene::Put(file.filename().string(), stored);
        const std::vector<std::uint8_t> before = Resources::Load<Texture>(file.stem().string())->Read();
        ASSERT_EQ(before.size(), sheet.Picture().Read().size()) << "the sheet has another size";
        for (const auto& [name, most] : Differences(sheet, before, tile))
          EXPECT_LT(most, others.contains(name) ? others.at(name) : tolerance) << name;
      });
}

}  // namespace engine
