#pragma once
#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <string.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Files.h"

namespace backend {

// Another program, for a test. It reads and writes lines, and ends with this object at the latest.
class Process {
 public:
  // Gets each line, also those that nobody waits for. If the program ends by itself, it also gets "ended with code 1",
  // or by which signal, and its last words.
  using Listener = std::function<void(const std::string& line)>;

  // Without a listener the program's errors appear among the test's own.
  explicit Process(std::vector<std::string> words, Listener listener = {}) : m_listener(std::move(listener)) {
    signal(SIGPIPE, SIG_IGN);  // else Say would end the test once the program has crashed
    int in[2], out[2];
    if (pipe2(in, O_CLOEXEC) != 0 || pipe2(out, O_CLOEXEC) != 0) std::abort();
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, in[0], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&files, out[1], STDOUT_FILENO);
    const std::string errors = m_temporary.Path() / "errors.log";
    if (m_listener)
      posix_spawn_file_actions_addopen(&files, STDERR_FILENO, errors.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
    std::vector<char*> arguments;
    for (std::string& word : words) {
      arguments.push_back(word.data());
      m_command += word + " ";
    }
    arguments.push_back(nullptr);
    std::string temporary = "TMPDIR=" + m_temporary.Path().string();
    std::vector<char*> environment{temporary.data()};
    for (char** entry = environ; *entry; ++entry) {
      if (!std::string_view(*entry).starts_with("TMPDIR=")) environment.push_back(*entry);
    }
    environment.push_back(nullptr);
    if (posix_spawnp(&m_id, arguments[0], &files, nullptr, arguments.data(), environment.data()) != 0) m_id = 0;
    posix_spawn_file_actions_destroy(&files);
    close(in[0]);
    close(out[1]);
    m_in = in[1];
    m_out = out[0];
  }
  ~Process() {
    End(SIGKILL);
    while (Read()) {}
    while (NextLine()) {}
    close(m_in);
    close(m_out);
  }
  Process(const Process&) = delete;

  void Say(std::string line) {
    line += '\n';
    if (write(m_in, line.data(), line.size()) < 0) m_rest += "(it can't be told anything)\n";
  }

  // The next line that starts with `beginning`; the lines before it are dropped. Empty: none came in time, or the
  // program has ended.
  std::string Hear(std::string_view beginning, double limitSeconds = 30) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(limitSeconds);
    while (std::chrono::steady_clock::now() < end) {
      while (const std::optional<std::string> line = NextLine()) {
        if (line->starts_with(beginning)) return *line;
      }
      pollfd source{m_out, POLLIN, 0};
      if (poll(&source, 1, 10) <= 0 || Read()) continue;
      NoticeEnd(/*options=*/0);
      break;
    }
    return "";
  }

  // Returns the program's answer, a line that begins with the question.
  std::string Ask(const std::string& question) {
    Say(question);
    return Hear(question, 60);
  }

  void Signal(int signal) {
    if (m_id != 0) kill(m_id, signal);
  }
  std::size_t Memory() const {  // bytes that the program has in use
    std::size_t pages = 0, inUse = 0;
    std::ifstream("/proc/" + std::to_string(m_id) + "/statm") >> pages >> inUse;
    return inUse * static_cast<std::size_t>(getpagesize());
  }
  // Seconds of processor time that each thread of the program has used, in the order in which they began.
  std::vector<double> ProcessorTimes() const {
    std::vector<double> times;
    for (const auto& thread : std::filesystem::directory_iterator("/proc/" + std::to_string(m_id) + "/task")) {
      double nanoseconds = 0;
      std::ifstream(thread.path() / "schedstat") >> nanoseconds;
      times.push_back(nanoseconds * 1e-9);
    }
    return times;
  }
  void End(int signal) {
    if (NoticeEnd(WNOHANG)) return;
    kill(m_id, signal);
    waitpid(m_id, nullptr, 0);
    m_id = 0;
  }

 private:
  bool Read() {  // false: the program has ended
    char bytes[65536];
    const ssize_t size = read(m_out, bytes, sizeof bytes);
    if (size > 0) m_rest.append(bytes, static_cast<std::size_t>(size));
    return size > 0;
  }
  std::optional<std::string> NextLine() {
    const std::size_t end = m_rest.find('\n');
    if (end == m_rest.npos) return std::nullopt;
    const std::string line = m_rest.substr(0, end);
    m_rest.erase(0, end + 1);
    if (m_listener) m_listener(line);
    return line;
  }

  // False: the program still runs. Waits for its end, unless `options` has WNOHANG.
  bool NoticeEnd(int options) {
    int status = 0;
    if (m_id == 0 || waitpid(m_id, &status, options) != m_id) return m_id == 0;
    m_id = 0;
    const std::string how = WIFSIGNALED(status) ? std::string("by the signal ") + strsignal(WTERMSIG(status))
                                                : "with code " + std::to_string(WEXITSTATUS(status));
    if (m_listener) m_listener("ended " + how + ": " + m_command + "\n" + LastWords());
    return true;
  }
  std::string LastWords() const {  // errors, and the ends of its logs
    constexpr std::size_t Most = 4000;
    std::string words;
    for (const auto& file : std::filesystem::recursive_directory_iterator(m_temporary.Path())) {
      const std::string text = file.path().extension() == ".log" ? engine::ReadFile(file).value_or("") : "";
      words += text.substr(text.size() - std::min(text.size(), Most));
    }
    return words;
  }

  const Listener m_listener;
  const engine::TemporaryFolder m_temporary;  // its temporary files go here, so that nothing stays when it is killed
  pid_t m_id = 0;
  int m_in = -1, m_out = -1;
  std::string m_command, m_rest;
};

}  // namespace backend
