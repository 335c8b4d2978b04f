// Opens every document as the game does, and asks the classes what they miss in it.
#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace check {

struct Findings {
  std::vector<std::string> faults;   // each names its file, object and field
  std::vector<std::string> classes;  // named in documents, but unknown to this program
};

// Needs a running engine on the built content.
Findings CheckDocuments(const std::filesystem::path& content);

}  // namespace check
