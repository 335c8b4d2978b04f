#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"
#include "game/foundation/tools/FileUtility.h"
#include "game/startup/content/AssetsCatalogue.h"

namespace game {
namespace {

using enum BundleInfo::BundleType;

std::string List(const AssetsCatalogue& catalogue, std::string_view level) {
  std::string list;
  for (const BundleInfo& bundle : catalogue.bundlesForLevel(level)) {
    list += bundle.Url + ":" + bundle.Md5 + (bundle.Type == Local ? " " : "! ");
  }
  return list;
}

TEST(AssetsCatalogue, TheServersPackagesReplaceOurs) {
  TestScene scene;
  AssetsCatalogue catalogue;
  catalogue.add(R"({"levels": ["a"], "items": [{"Url": "a/0", "Md5": "0"}]})", Remote);
  EXPECT_EQ(List(catalogue, "a"), "");  // add() ignores the levels of a list; only read() takes them

  catalogue.read(R"({"levels": ["a", "b", "c"], "items": [{"Url": "a/1", "Md5": "1"}, {"Url": "b/2", "Md5": "2"},
                     {"Url": "c/3", "Md5": "3"}]})",
                 Local);
  EXPECT_EQ(List(catalogue, "b"), "a/1:1 b/2:2 ");
  EXPECT_EQ(List(catalogue, "unknown"), "a/1:1 b/2:2 c/3:3 ");

  catalogue.add(R"({"items": [{"Url": "a/1", "Md5": "1"}, {"Url": "b/2", "Md5": "new"}, {"Url": "b/4", "Md5": "4"}]})",
                Remote);
  EXPECT_EQ(List(catalogue, "b"), "b/4:4! b/2:new! a/1:1! a/1:1 ");

  catalogue.add("<html>", Remote);
  EXPECT_EQ(List(catalogue, "a"), "a/1:1! a/1:1 ");
  catalogue.read("", Local);
  EXPECT_EQ(List(catalogue, "a"), "");
}

TEST(FileUtility, JoinsAndCuts) {
  EXPECT_EQ(FileUtility::appendToPath("a", "b"), "a/b");
  EXPECT_EQ(FileUtility::appendToPath("a/", "b"), "a/b");
  EXPECT_EQ(FileUtility::appendToPath("a\\", "b"), "a\\b");
  EXPECT_EQ(FileUtility::appendToPath("", "b"), "b");
  EXPECT_EQ(FileUtility::appendToPath("a", ""), "a");
  EXPECT_EQ(FileUtility::withoutExtension("a/b.png"), "a/b");
  EXPECT_EQ(FileUtility::withoutExtension("a"), "a");
}

}  // namespace
}  // namespace game
