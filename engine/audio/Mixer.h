#pragma once
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"

namespace engine {

// Named values in decibels, like the loudness of a SoundBus. A snapshot is a set of them that Blend adds for a while:
// one for a cave may muffle the steps.
class Mixer : public Asset {
 public:
  using Decibels = std::map<std::string, float>;
  using Weighted = std::pair<std::string, float>;

  Decibels parameters;  // Set knows only these names
  std::map<std::string, Decibels> snapshots;

  void Set(std::string_view parameter, float decibels);  // an unknown name does nothing
  // Fades to a mixture of snapshots, in place of the present one. Weights are divided by their sum. Unknown names are
  // left out; if no name is known, nothing changes.
  void Blend(const std::vector<Weighted>& snapshotsWithWeights, float seconds);
  float Heard(std::string_view parameter) const;  // the parameter's present decibels, snapshots included

  static void Fields(auto&& field) { field(Names<&Mixer::parameters, &Mixer::snapshots>); }

 private:
  float Share() const;  // how far the way from m_from to m_to is done, 0 to 1

  Decibels m_from, m_to;
  double m_start = 0;
  float m_seconds = 0;
};

}  // namespace engine
