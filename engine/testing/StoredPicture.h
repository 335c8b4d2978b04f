#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "engine/render/Window.h"
#include "engine/render/drawing/RenderWorld.h"
#include "engine/testing/PictureSheet.h"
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

// To renew a stored picture, delete it and run the test twice. Another Mesa rounds differently, so some difference is
// fine: on average, of 255.
inline void ExpectStoredPicture(const std::filesystem::path& file, double tolerance = 0.5) {
  const std::optional<std::string> stored = ReadFile(file);
  if (!stored) WriteFile(file, Window::Picture());
  ASSERT_TRUE(stored) << file << " was missing; it holds this run's picture now";
  TestScene::Put(file.filename().string(), *stored);
  const double difference = MeanDifference(Resources::Load<Texture>(file.stem().string())->Read(), Screen());
  if (difference > 0) WriteFile("build/pictures" / file.filename(), Window::Picture());
  EXPECT_LT(difference, tolerance) << "see build/pictures";
}

// The same for many small pictures. One sees what differs in a single place: no tile may differ by more, on average.
// The smaller the tiles, in pixels, the smaller the words that are told apart.
inline void ExpectStoredSheet(const std::filesystem::path& file, const PictureSheet& sheet, double tolerance = 10,
                              int tile = 10) {
  const std::optional<std::string> stored = ReadFile(file);
  if (!stored) WriteFile(file, sheet.ToSmallPng());
  ASSERT_TRUE(stored) << file << " was missing; it holds this run's pictures now";
  TestScene::Put(file.filename().string(), *stored);
  const auto before = Resources::Load<Texture>(file.stem().string());
  const std::vector<std::uint8_t> a = before->Read(), b = sheet.Picture().Read();
  const int width = sheet.Picture().Settings().width, height = sheet.Picture().Settings().height;
  ASSERT_EQ(a.size(), b.size()) << file << " has another size";
  std::map<std::string, double> differences;  // by picture
  for (int y = 0; y + tile <= height; y += tile) {
    for (int x = 0; x + tile <= width; x += tile) {
      int sum = 0;
      for (int row = 0; row < tile; ++row) {
        const std::size_t start = (std::size_t(y + row) * std::size_t(width) + std::size_t(x)) * 4;
        for (std::size_t i = start; i < start + tile * 4; ++i) sum += std::abs(int(a[i]) - int(b[i]));
      }
      double& most = differences[sheet.NameAt(x, y)];
      most = std::max(most, sum / double(tile * tile * 3));
    }
  }
  for (const auto& [name, most] : differences) EXPECT_LT(most, tolerance) << name << ": see build/pictures";
  if (testing::Test::HasFailure()) WriteFile("build/pictures" / file.filename(), sheet.ToPng());
}

}  // namespace engine
