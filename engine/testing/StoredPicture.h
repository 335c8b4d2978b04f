#pragma once
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/Files.h"
#include "engine/render/Window.h"
#include "engine/render/drawing/RenderWorld.h"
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

}  // namespace engine
