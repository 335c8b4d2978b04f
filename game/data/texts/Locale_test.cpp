#include "game/data/texts/Locale.h"

#include <gtest/gtest.h>

#include "engine/core/Device.h"
#include "engine/testing/TestScene.h"

namespace game {
namespace {

constexpr std::string_view Languages = R"([
  {"name": "English", "shortcut": "en", "culture": "en_US", "native": "English", "inputRanges": "0041-005A, 0061-007A"},
  {"name": "German", "shortcut": "de", "culture": "de_DE", "native": "Deutsch", "inputRanges": ""},
  {"name": "Russian", "shortcut": "ru", "culture": "ru_RU", "native": "Русский", "inputRanges": "", "rtl": "False"}])";

struct LocaleTest : testing::Test {
  LocaleTest() {
    TestScene::Put("Locales/languagesAll.json", std::string(Languages));
    TestScene::Put("Locales/en.json",
                   R"({"ok": "OK", "days": "day|days", "ago": "{0} [days#0] ago", "two": "{0}, {1}"})");
    TestScene::Put("Locales/ru.json",
                   R"({"number_splitter": "'", "days": "день|дня|дней", "ago": "{0} [days#0] назад"})");
  }
};

TEST_F(LocaleTest, NumbersChooseTheForm) {
  TestScene scene;
  EXPECT_EQ(Locale::Load("ru", "en"), "ru");
  const std::pair<int, std::string_view> cases[] = {{1, "день"},   {2, "дня"},   {4, "дня"},   {5, "дней"},
                                                    {11, "дней"},  {14, "дней"}, {21, "день"}, {24, "дня"},
                                                    {111, "дней"}, {0, "дней"}};
  for (const auto& [number, form] : cases)
    EXPECT_EQ(Locale::TryGet("ago", number), Format("{0} {1} назад", number, form));
  EXPECT_EQ(Formatter::SplitNumber(12345), "12'345");
  EXPECT_EQ(Locale::Load("en", "en"), "en");
  EXPECT_EQ(Locale::TryGet("ago", 0), "0 days ago");
  EXPECT_EQ(Locale::GetPluralForm("da", "ys", 1), "day");
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(LocaleTest, WhatCantBeShownIsItsKey) {
  TestScene scene;
  Locale::Load("", "en");
  EXPECT_EQ(Locale::TryGet("nobody"), "nobody");
  EXPECT_EQ(Locale::TryGet("two", 1), "two");
  EXPECT_EQ(Locale::TryGet("two"), "{0}, {1}");
  EXPECT_EQ(Locale::TryGet("ago", "five"), "five day ago");
  EXPECT_EQ(Locale::TryGet(""), "");
  EXPECT_EQ(scene.Log(),
            "Warning: String with id \"nobody\" not found\n"
            "Warning: Params count (1) less then expected (2) for key: two\n"
            "Warning: Linked argument should have type int, index: 0\n"
            "Warning: Empty locale id requested\n");
  Locale::Uninit();
  EXPECT_EQ(Locale::TryGet("ok"), "ok");
}

TEST_F(LocaleTest, ThePlayersWishThenTheDevicesThenTheBuilds) {
  TestScene scene;
  Device::Current().language = "German";  // not offered
  EXPECT_EQ(Locale::Load("", "ru"), "ru");
  Device::Current().language = "English";
  EXPECT_EQ(Locale::Load("", "ru"), "en");
  EXPECT_EQ(Locale::Load("ru", "en"), "ru");
  EXPECT_EQ(Locale::Supported().size(), 2);
  EXPECT_TRUE(Locale::Supported()[0].IsCharInputAllowed('Z'));
  EXPECT_FALSE(Locale::Supported()[0].IsCharInputAllowed('1'));
  EXPECT_TRUE(Locale::Current().IsCharInputAllowed('1'));
  EXPECT_FALSE(Locale::TryGetLocale([](const LocaleInfo& language) { return language.RTL; }));
}

TEST(Locales, HaveShortNames) {
  const char* const cases[][3] = {{"English", "EN", "US"}, {"pt_BR", "PT", "BR"}, {"pt", "pt", "pt"}, {"", "", ""}};
  for (const auto& [name, language, country] : cases) {
    EXPECT_EQ(Locale::LocaleShortName(name), language);
    EXPECT_EQ(Locale::CountryShortName(name), country);
  }
}

TEST_F(LocaleTest, DamagedFilesGiveEnglishAndOneLine) {
  for (const char* file : {"Locales/languagesAll.json", "Locales/ru.json"}) {
    TestScene::Put("Locales/languagesAll.json", std::string(Languages));
    TestScene::Put("Locales/en.json", R"({"ok": "OK"})");
    TestScene::Put(file, R"({"ok": ["О)");
    TestScene scene;
    Locale::Load("ru", "en");
    EXPECT_EQ(Locale::TryGet("ok"), "OK");
    const std::string log = scene.Log();
    EXPECT_EQ(std::ranges::count(log, '\n'), 1) << log;
    EXPECT_FALSE(Locale::AddStrings("[1]"));
    EXPECT_EQ(Locale::TryGet("ok"), "OK");
  }
}

}  // namespace
}  // namespace game
