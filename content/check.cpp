// check-content CONTENT [--unfinished]: is every document whole? With the flag, classes that don't exist yet are only
// counted.
#include <cstdio>
#include <filesystem>
#include <string_view>

#include "content/check/DocumentCheck.h"
#include "engine/core/Engine.h"

int main(int count, char** arguments) {
  if (count < 2) return std::fputs("usage: check-content CONTENT [--unfinished]\n", stderr), 2;
  const bool unfinished = count > 2 && std::string_view(arguments[2]) == "--unfinished";
  const auto data = std::filesystem::temp_directory_path() / "check-content";
  const engine::Engine engine({.content = arguments[1], .data = data});

  const check::Findings findings = check::CheckDocuments(arguments[1]);
  for (const std::string& fault : findings.faults) std::fprintf(stderr, "%s\n", fault.c_str());
  if (!unfinished)
    for (const std::string& name : findings.classes) std::fprintf(stderr, "there is no class %s\n", name.c_str());
  if (unfinished && !findings.classes.empty())
    std::printf("%zu classes of the content don't exist yet\n", findings.classes.size());
  return findings.faults.empty() && (unfinished || findings.classes.empty()) ? 0 : 1;
}
