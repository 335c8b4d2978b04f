#pragma once
#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <vector>

#include "engine/core/Engine.h"

namespace game {

// For benchmarks: what drawn frames take.
class FrameTimes {
 public:
  void MeasureFrame() {
    const auto start = Time::now();
    const std::clock_t worked = std::clock();
    engine::Engine::Current().Step(1.0 / 60);
    glFinish();
    m_milliseconds.push_back(std::chrono::duration<double, std::milli>(Time::now() - start).count());
    m_ofAllCores.push_back(1000.0 * double(std::clock() - worked) / CLOCKS_PER_SEC);
  }

  double Usual() const { return At(m_milliseconds, 0.5); }
  double Slowest() const { return At(m_milliseconds, 1); }
  // The work of all cores together, which hardly depends on who else uses the machine.
  double UsualWork() const { return At(m_ofAllCores, 0.5); }
  double MostWork() const { return At(m_ofAllCores, 1); }

  static double At(std::vector<double> values, double share) {
    const auto place = values.begin() + std::ptrdiff_t(share * double(values.size() - 1));
    std::ranges::nth_element(values, place);
    return *place;
  }

 private:
  using Time = std::chrono::steady_clock;
  std::vector<double> m_milliseconds, m_ofAllCores;
};

}  // namespace game
