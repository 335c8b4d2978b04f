// Opens every document as the game does, and asks the classes what they miss in it.
#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace check {

struct Findings {
  std::vector<std::string> faults;   // with file, object and field
  std::vector<std::string> classes;  // that documents name and this program doesn't have
};

// Needs a running engine on the built content.
Findings CheckDocuments(const std::filesystem::path& content);

}  // namespace check
