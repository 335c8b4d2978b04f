// Every designer asset of the game's content is read by its class, and every class has its asset.
#include <gtest/gtest.h>

#include <filesystem>
#include <set>
#include <sstream>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/testing/TestScene.h"
#include "game/data/Locale.h"

namespace game {
namespace {

namespace fs = std::filesystem;
const fs::path Content = "build/content", ResourceFolder = Content / "resources";

std::vector<std::string> DesignerAssets() {
  std::vector<std::string> paths;
  for (const fs::directory_entry& file : fs::recursive_directory_iterator(ResourceFolder)) {
    const std::string path = fs::relative(file.path(), ResourceFolder).replace_extension().string();
    const bool isRenderers = path == "Pipeline/Cinder" || path == "Pipeline/Resources";  // tested there
    if (file.path().extension() == ".asset" && !isRenderers) paths.push_back(path);
  }
  std::ranges::sort(paths);
  return paths;
}

// Assets with a format of their own, those of the renderer, and numbers that no asset needs yet.
constexpr std::string_view OtherTypes[] = {
    "AnimationClip",       "AnimatorController",     "Font", "Material", "Texture",
    "CinderPipelineAsset", "CinderPipelineResources", "FloatVariable", "Float4Variable"};

// Presets refer to templates, some of whose components this program doesn't have.
std::string WithoutComponents(const std::string& log) {
  std::string rest;
  std::istringstream lines(log);
  for (std::string line; std::getline(lines, line);) {
    if (line.find("no component type") == line.npos) rest += line + "\n";
  }
  return rest;
}

TEST(Assets, AreReadByTheirClasses) {
  ASSERT_TRUE(fs::exists(ResourceFolder)) << "make the target \"content\" first";
  TestScene scene("[]", Content);
  std::set<std::string> types(std::begin(OtherTypes), std::end(OtherTypes));
  for (const std::string& path : DesignerAssets()) {
    const Ref<Asset> asset = Resources::Load<Asset>(path);
    EXPECT_TRUE(asset) << path;
    if (asset) types.insert(NameOf(*asset));
  }
  EXPECT_EQ(WithoutComponents(scene.Log()), "");
  for (const TypeInfo* type : RegisteredTypes()) {
    if (type->make && !type->component) EXPECT_TRUE(types.contains(type->name)) << type->name;
  }
}

TEST(Assets, TextsCountInEnglishAndRussian) {
  TestScene scene("[]", Content);
  const std::pair<int, std::string_view> cases[] = {{1, "1 день назад"}, {3, "3 дня назад"}, {11, "11 дней назад"}};
  EXPECT_EQ(Locale::Load("ru", "en"), "ru");
  for (const auto& [days, text] : cases) EXPECT_EQ(Locale::TryGet("time_pass_format_days", days), text);
  EXPECT_EQ(Locale::Load("en", "en"), "en");
  EXPECT_EQ(Locale::TryGet("time_pass_format_days", 1), "1 day ago");
  EXPECT_EQ(Locale::TryGet("time_pass_format_days", 3), "3 days ago");
  EXPECT_EQ(scene.Log(), "");
}

}  // namespace
}  // namespace game
