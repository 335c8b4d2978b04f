// check-content CONTENT: is every document whole?
#include <cstdio>
#include <filesystem>

#include "content/check/DocumentCheck.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"

int main(int count, char** arguments) {
  if (count < 2 || !std::filesystem::exists(std::filesystem::path(arguments[1]) / "resources")) {
    std::fputs("usage: check-content CONTENT, a folder that make-content has made\n", stderr);
    return 2;
  }
  const engine::TemporaryFolder data;
  const engine::Engine engine({.content = arguments[1], .data = data.Path()});

  const check::Findings findings = check::CheckDocuments(arguments[1]);
  for (const std::string& fault : findings.faults) std::fprintf(stderr, "%s\n", fault.c_str());
  for (const std::string& name : findings.classes) std::fprintf(stderr, "there is no class %s\n", name.c_str());
  return findings.faults.empty() && findings.classes.empty() ? 0 : 1;
}
