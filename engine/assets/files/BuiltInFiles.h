#pragma once
#include "engine/assets/files/AssetStore.h"

namespace engine {

// The content's folder "resources", and what tests put there.
class BuiltInFiles final : public AssetSource {
 public:
  std::vector<std::string> FilesAt(std::string_view pathWithoutExtension) const override;
  std::vector<std::string> FilesBelow(std::string_view folder) const override;
  std::optional<std::string> Read(std::string_view file) const override;
};

}  // namespace engine
