#pragma once
#include <filesystem>

namespace make {

// Draws all shapes, the looks from four sides and the maps from above. False: there were faults.
bool DrawGallery(const std::filesystem::path& sources, const std::filesystem::path& into);

}  // namespace make
