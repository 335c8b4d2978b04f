#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Text;
}

namespace game {

struct PlayerDynamicInfo;

// A dial with how much battles bring now, and how much longer they do.
class RewardBooster : public BaseGameObject {
 public:
  void OnPremiumPressed();

  void OnCreate() override;
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = RewardBooster;
    field(Names<&T::m_softRewardEffective, &T::m_premiumTimeLeftText, &T::m_stepUpgradeTimeLeftText, &T::m_arrow,
                &T::m_arrowShadow, &T::m_minArrowAngle, &T::m_maxArrowAngle, &T::m_testNoise, &T::m_noiseStartDiff,
                &T::OnPremiumPressed>);
  }

 private:
  void OnPremiumTimeChanged(std::int64_t);
  void OnStepUpgradeTimeChanged(std::int64_t);
  void OnDynamicInfoChanged(const PlayerDynamicInfo&);
  void ShowTime(engine::Text&, std::int64_t secondsLeft, bool& isRunning, std::string_view otherwise);
  float Noise();

  Ref<engine::Text> m_softRewardEffective, m_premiumTimeLeftText, m_stepUpgradeTimeLeftText;
  Ref<SceneObject> m_arrow, m_arrowShadow;
  float m_minArrowAngle = 90, m_maxArrowAngle = -90;  // at 0 and at 200 %
  float m_testNoise = 10;                             // degrees by which the resting arrow trembles
  float m_noiseStartDiff = 0.1f;                      // from the goal: it rests

  float m_goalValue = 1, m_tempValue = 1, m_tempNoise = 0;
  bool m_isPremiumRunning = false, m_isStepUpgradeRunning = false;  // at their end the profile is asked for
};

}  // namespace game
