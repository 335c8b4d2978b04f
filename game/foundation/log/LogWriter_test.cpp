#include "game/foundation/log/LogWriter.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zip.h>

#include "engine/core/Device.h"
#include "engine/core/Files.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/log/LogCapture.h"

namespace game {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

struct LogWriterTest : testing::Test {
  TestScene scene;
  fs::path folder = Folders::Data() / "Logs";

  std::vector<std::string> Names() const {
    std::vector<std::string> names;
    for (const auto& entry : fs::directory_iterator(folder)) names.push_back(entry.path().filename());
    std::ranges::sort(names);
    return names;
  }
  std::string Text(int index) const {
    for (const std::string& name : Names()) {
      if (name.ends_with(Format("#{0:D2}.log", index))) return *ReadFile(folder / name);
    }
    return "";
  }
};

TEST_F(LogWriterTest, AFileBeginsWithTheDeviceAndHoldsRecords) {
  Device::Current().model = "Pocket 3";
  setenv("TZ", "India-5:30", 1);
  tzset();
  LogWriter writer({.folder = folder});
  unsetenv("TZ");
  tzset();
  writer.Write({LogType::Error, "It broke", "one\ntwo"});
  EXPECT_THAT(Text(1), HasSubstr("######### Session started at "));
  EXPECT_THAT(Text(1), HasSubstr(" TimeZone: +05:30 #########\n"));
  EXPECT_THAT(Text(1), HasSubstr("      Device: Pocket 3\r\n"));
  EXPECT_THAT(Text(1), testing::ContainsRegex("\nError ---..:..:..--- It broke\n\tone\n\ttwo\n$"));
}

TEST_F(LogWriterTest, AFullFileIsFollowedByTheNext) {
  LogWriter writer({.folder = folder, .maxFileSize = 2000, .maxFiles = 3});
  const std::string text(700, 'x');
  writer.Write({LogType::Error, text});
  writer.Write({LogType::Error, "Init received " + text});
  EXPECT_EQ(Names().size(), 1);
  writer.Write({LogType::Error, text});
  EXPECT_THAT(Text(1), testing::EndsWith("-------------   to be continue   --------------->\n"));
  EXPECT_THAT(Text(2), testing::StartsWith("######### Log file overfilled; index: 02 at "));
  for (int i = 0; i < 5; ++i) writer.Write({LogType::Error, text});
  EXPECT_EQ(Names().size(), 3);
  EXPECT_EQ(Text(1), "");
}

TEST_F(LogWriterTest, OldFilesMakeRoom) {
  for (int i = 0; i < 15; ++i) {
    const fs::path file = folder / Format("{0:D2}.log", i);
    ASSERT_TRUE(WriteFile(file, "old"));
    fs::last_write_time(file, fs::file_time_type::clock::now() - std::chrono::hours(20 - i));
  }
  LogWriter writer({.folder = folder});
  EXPECT_EQ(Names().size(), 10);
  EXPECT_EQ(Names().front(), "06.log");
}

TEST_F(LogWriterTest, WhatWasWrittenSurvivesAKill) {
  const pid_t child = fork();
  if (child == 0) {
    LogWriter writer({.folder = folder});
    writer.Write({LogType::Exception, "last words"});
    kill(getpid(), SIGKILL);
  }
  int status = 0;
  ASSERT_EQ(waitpid(child, &status, 0), child);
  EXPECT_TRUE(WIFSIGNALED(status));
  EXPECT_THAT(Text(1), HasSubstr("last words"));
}

TEST_F(LogWriterTest, TheArchiveHoldsTheOpenFileButNotItself) {
  LogWriter writer({.folder = folder});
  ASSERT_TRUE(WriteFile(folder / "old.log", "old"));
  writer.Write({LogType::Error, "packed while open"});
  writer.CompressLogs();
  const fs::path archive = writer.CompressLogs();
  EXPECT_EQ(archive, folder / "CinderholtLogs.zip");

  zip_t* zip = zip_open(archive.c_str(), ZIP_RDONLY, nullptr);
  ASSERT_TRUE(zip);
  EXPECT_EQ(zip_get_num_entries(zip, 0), 2);
  std::string text(10000, '\0');
  zip_file_t* file = zip_fopen_index(zip, 1 - zip_name_locate(zip, "old.log", 0), 0);
  ASSERT_TRUE(file);
  zip_fread(file, text.data(), text.size());
  zip_fclose(file);
  zip_discard(zip);
  EXPECT_THAT(text, HasSubstr("packed while open"));
}

TEST_F(LogWriterTest, TheGameKeepsErrorsOnly) {
  CinderLog::Init();
  CinderLog::Log("hello");
  CinderLog::LogWarning("careful");
  for (int i = 0; i < 120; ++i) CinderLog::LogError("error {0}", i);
  ASSERT_EQ(CinderLog::Messages().size(), 100);
  EXPECT_EQ(CinderLog::Messages()[0].text, "error 119");
  EXPECT_THAT(Text(1), testing::Not(HasSubstr("careful")));

  LogCapture::RemoweAll([](const LogRecord& record) { return record.text != "error 119"; });
  LogCapture::SetLogFilter(LogType::Warning);
  CinderLog::Log("hello");
  CinderLog::LogWarning("careful");
  LogCapture::SetHandlingEnabled(false);
  CinderLog::LogError("unheard");
  ASSERT_EQ(CinderLog::Messages().size(), 2);
  EXPECT_EQ(CinderLog::Messages()[0].text, "careful");
}

}  // namespace
}  // namespace game
