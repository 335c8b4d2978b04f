#pragma once
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"

namespace engine {

// Loudness by name, in decibels. Snapshots are added on top: a cave that muffles the steps.
class Mixer : public Asset {
 public:
  using Decibels = std::map<std::string, float>;
  using Weighted = std::pair<std::string, float>;

  Decibels parameters;  // the names that code may set
  std::map<std::string, Decibels> snapshots;

  void Set(std::string_view parameter, float decibels);  // an unknown name does nothing
  // Goes over to a mixture of snapshots. Weights are divided by their sum; unknown names are left out, and with none left
  // nothing changes.
  void Blend(const std::vector<Weighted>& snapshotsWithWeights, float seconds);
  float Heard(std::string_view parameter) const;  // at this moment, with snapshots

  static void Fields(auto&& field) { field(Names<&Mixer::parameters, &Mixer::snapshots>); }

 private:
  float Share() const;  // of the way from m_from to m_to

  Decibels m_from, m_to;
  double m_start = 0;
  float m_seconds = 0;
};

}  // namespace engine
