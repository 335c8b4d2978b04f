#include "game/foundation/log/LogWriter.h"

#include <zip.h>

#include <algorithm>
#include <ctime>

#include "engine/assets/Record.h"
#include "engine/core/Device.h"
#include "engine/core/PlainText.h"
#include "game/foundation/tools/Format.h"

namespace game {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view ArchiveName = "CinderholtLogs.zip";

constexpr const char* DateAndTime = "%m/%d/%Y %H:%M:%S";

std::string TimeZone() {
  std::string hoursAndMinutes = LocalTime("%z");
  if (hoursAndMinutes == "+0000") hoursAndMinutes.erase(0, 1);
  return hoursAndMinutes.insert(hoursAndMinutes.size() - 2, ":");
}

std::string DeviceBlock() {
  const Device& device = Device::Current();
  return Format("      Device: {0}\r\n", device.model) + Format("          OS: {0}\r\n", device.system) +
         Format("      Memory: {0} Mb\r\n", device.memoryMB) +
         Format("    Graphics: {0} Mb\r\n", device.graphicsMemoryMB) +
         Format("   Processor: {0}\r\n", device.processor) + Format("Shader Level: {0}\r\n", device.shaderLevel);
}

std::string Indented(std::string_view stack) {
  std::string text = "\n\t";
  for (char c : stack) text.append(c == '\n' ? "\n\t" : std::string_view(&c, 1));
  return text;
}

std::string Line(const LogRecord& record) {
  std::string line = Format("{0} ---{1}--- {2}", EnumName(record.type), LocalTime("%H:%M:%S"), record.text);
  const bool hasStack = record.type == LogType::Error || record.type == LogType::Exception;
  return hasStack ? line + Indented(record.stack) : line;
}

// How many bytes a new line counts against the file's limit: those that it would take in UTF-16, though the file is in
// UTF-8.
std::uintmax_t SizeForLimit(std::string_view text) { return 2 * ToUtf16(text).size(); }

std::vector<fs::path> FilesByAge(const fs::path& folder) {
  std::vector<std::pair<fs::file_time_type, fs::path>> found;
  std::error_code ignored;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder, ignored)) {
    if (entry.is_regular_file(ignored)) found.emplace_back(entry.last_write_time(ignored), entry.path());
  }
  std::ranges::sort(found);
  std::vector<fs::path> files;
  for (auto& [time, path] : found) files.push_back(std::move(path));
  return files;
}

}  // namespace

std::string LocalTime(const char* pattern, double utc) {
  const auto seconds = static_cast<std::time_t>(utc);
  std::tm local{};
  localtime_r(&seconds, &local);
  std::array<char, 64> text;
  return {text.data(), std::strftime(text.data(), text.size(), pattern, &local)};
}

LogWriter::LogWriter(LogWriterSettings settings)
    : m_settings(std::move(settings)), m_run(LocalTime("%Y-%m-%d_%H-%M-%S")) {
  std::error_code ignored;
  fs::create_directories(m_settings.folder, ignored);
  m_files = FilesByAge(m_settings.folder);
  OpenNext(Format("\r\n######### Session started at {0} TimeZone: {1} #########", LocalTime(DateAndTime), TimeZone()));
}

void LogWriter::OpenNext(std::string_view title) {
  ++m_index;
  const fs::path path = m_settings.folder / Format("{0}#{1:D2}.log", m_run, m_index);
  std::erase(m_files, path);
  MakeRoom();
  m_file = std::ofstream(path, std::ios::binary);
  if (!m_file.is_open()) return;
  m_files.push_back(path);
  m_file << title << '\n' << DeviceBlock() << '\n' << std::flush;
}

void LogWriter::MakeRoom() {
  std::error_code ignored;
  while (m_files.size() >= m_settings.maxFiles) {
    fs::remove(m_files.front(), ignored);
    m_files.erase(m_files.begin());
  }
}

void LogWriter::Write(const LogRecord& record) {
  const std::string line = Line(record);
  if (IsFullFor(line)) {
    m_file << "-------------   to be continue   --------------->\n";
    OpenNext(Format("######### Log file overfilled; index: {0:D2} at {1} TimeZone: {2} #########", m_index + 1,
                    LocalTime(DateAndTime), TimeZone()));
  }
  if (m_waiting.size() < m_settings.maxFileSize) m_waiting += line + '\n';
  if (!m_file.is_open()) return;
  m_file << std::exchange(m_waiting, {}) << std::flush;
  m_file.clear();  // tries again with the next record: a full disk may have room by then
}

bool LogWriter::IsFullFor(std::string_view line) {
  // The server's first answer never begins a new file, however long it is.
  if (!m_file.is_open() || line.find("Init received") != line.npos) return false;
  return static_cast<std::uintmax_t>(m_file.tellp()) + SizeForLimit(line) > m_settings.maxFileSize;
}

fs::path LogWriter::CompressLogs() const {
  const fs::path archive = m_settings.folder / ArchiveName;
  std::error_code ignored;
  fs::remove(archive, ignored);
  const std::vector<fs::path> files = FilesByAge(m_settings.folder);
  zip_t* zip = zip_open(archive.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  if (!zip) return {};
  for (const fs::path& file : files) {
    zip_source_t* source = zip_source_file(zip, file.c_str(), 0, -1);
    if (source && zip_file_add(zip, file.filename().c_str(), source, ZIP_FL_ENC_UTF_8) >= 0) continue;
    zip_source_free(source);
    zip_discard(zip);
    return {};
  }
  if (zip_close(zip) == 0) return archive;
  zip_discard(zip);
  return {};
}

}  // namespace game
