#pragma once
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/Asset.h"

namespace engine {

class Mixer : public Asset {
 public:
  std::map<std::string, float> parameters;                        // decibels; the names that code may set
  std::map<std::string, std::map<std::string, float>> snapshots;  // decibels added to parameters
  void Set(std::string_view parameter, float decibels);           // unknown: nothing
  void Blend(std::vector<std::pair<std::string, float>> snapshotsWithWeights, float seconds);  // rule 20
  float Heard(std::string_view parameter) const;                                               // with snapshots, now
};

}  // namespace engine
