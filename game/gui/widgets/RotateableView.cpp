#include <cmath>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "game/foundation/BaseGameObject.h"

namespace game {
namespace {

// Keeps turning its object, also while the game stands still. Each time the object is shown it begins upright.
class RotateableView final : public BaseGameObject {
 public:
  void OnEnable() override { SampleRotation(m_currentAngle = 0); }
  void OnFrame() override {
    SampleRotation(m_currentAngle = std::fmod(m_currentAngle + Clock::RealFrameTime() * m_rotationSpeed, 360.0f));
  }
  static void Fields(auto&& field) { field(Names<&RotateableView::m_rotationSpeed>); }

 private:
  void SampleRotation(float angle) { Object().SetRotation(FromEuler({0, 0, angle})); }

  float m_rotationSpeed = -50;  // degrees a second; clockwise below 0
  float m_currentAngle = 0;
};
const Registered<RotateableView> registered;

}  // namespace
}  // namespace game
