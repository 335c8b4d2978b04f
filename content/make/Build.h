// The whole content, from a folder of sources to a folder of game data.
#pragma once
#include <filesystem>

#include "content/make/Maker.h"

namespace make {

Sources ReadSources(const std::filesystem::path& folder);

// Makes everything at once, in memory. The same sources give the same bytes, on any machine and in any time zone.
Product MakeAll(const Sources&);

// Also makes the folders above it. Throws when it can't.
void WriteFile(const std::filesystem::path& path, std::string_view bytes);

// Does nothing if neither the sources nor the code that reads them have changed. False: faults were printed, and
// `output` stays as it was.
bool Build(const std::filesystem::path& sources, const std::filesystem::path& output);

}  // namespace make
