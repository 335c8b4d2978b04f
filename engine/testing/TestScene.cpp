#include "engine/testing/TestScene.h"

#include <gtest/gtest.h>

#include <cmath>
#include <sstream>
#include <utility>

#include "engine/assets/files/AssetStore.h"
#include "engine/core/Device.h"

namespace engine {

namespace {

constexpr double FrameLength = 1 / 60.0;
constexpr std::string_view DefaultProject =
    R"({"version": "1.0", "scenes": ["Test"], "layers": ["Default", "UI"], "tags": ["Untagged"]})";

std::string& ProjectFile() {
  static std::string text(DefaultProject);
  return text;
}

std::string Line(const LogRecord& record) {
  constexpr std::string_view Names[] = {"Error", "Assert", "Warning", "Log", "Exception"};
  std::string line(Names[static_cast<std::size_t>(record.type)]);
  return line + ": " + record.text + "\n";
}

}  // namespace

TestScene::TestScene(std::string_view sceneDocument, const std::filesystem::path& content) {
  PutFile("Scenes/Test.scene", std::string(sceneDocument));
  const std::filesystem::path own = m_folder.Path() / "content";
  if (content.empty()) WriteFile(own / "project.json", ProjectFile());
  m_engine = std::make_unique<Engine>(EngineSettings{
      .content = content.empty() ? own : content, .data = m_folder.Path() / "data", .fixedFrame = FrameLength});
  Device::Current().language = "English";
  engine::Log::Received() += [this](const LogRecord& record) { m_log += Line(record); };
  m_engine->Open("Test");
}

// Fails a test if its log has an exception. A test that expects one takes it out of the log by Log().
TestScene::~TestScene() {
  m_engine.reset();
  const std::size_t thrown = ("\n" + m_log).find("\nException: ");
  EXPECT_EQ(thrown, m_log.npos) << m_log.substr(thrown, m_log.find('\n', thrown) - thrown);
  ClearPutFiles();
  ProjectFile() = DefaultProject;
}

void TestScene::Put(std::string_view path, std::string text) {
  if (path == "project.json") {
    ProjectFile() = std::move(text);
  } else {
    PutFile(path, std::move(text));
  }
}

void TestScene::Frames(int count) {
  for (int i = 0; i < count; ++i) m_engine->Step(FrameLength);
}

void TestScene::Run(double seconds) { Frames(static_cast<int>(std::lround(seconds / FrameLength))); }

bool TestScene::RunUntil(const std::function<bool()>& holds, double limitSeconds) {
  const double end = Clock::Utc() + limitSeconds;  // by UTC, since that goes on in a pause, too
  while (!holds()) {
    if (Clock::Utc() >= end) return false;
    Frames();
  }
  return true;
}

std::string TestScene::Log() { return std::exchange(m_log, {}); }

std::string TestScene::Errors() {
  std::istringstream log(Log());
  std::string errors;
  for (std::string line; std::getline(log, line);) {
    if (line.starts_with("Error") || line.starts_with("Exception")) errors += line + "\n";
  }
  return errors;
}

}  // namespace engine
