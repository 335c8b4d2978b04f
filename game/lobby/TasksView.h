#pragma once
#include <optional>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/gui/dialogs/BusyToken.h"
#include "game/meta/rewards/DailyTasks.h"

namespace engine {
class CanvasGroup;
class Image;
class Text;
struct Button;
}  // namespace engine

namespace game {

class TaskRewardView : public Component {
 public:
  void UpdateView(const CS_ItemTemplate&);

  static void Fields(auto&& field) { field(Names<&TaskRewardView::m_iconImage, &TaskRewardView::m_countText>); }

 private:
  Ref<engine::Image> m_iconImage;
  Ref<engine::Text> m_countText;
};

class TaskSlotView : public Component {
 public:
  void UpdateView(const DailyTask&);
  void OnCollectButtonPressed();
  void OnDisable() override { m_busy.reset(); }

  static void Fields(auto&& field) {
    using T = TaskSlotView;
    field(Names<&T::m_titleText, &T::m_descriptionText, &T::m_currentProgressText, &T::m_collectButton,
                &T::m_rewardsGroup, &T::m_passedImage, &T::m_rewardViews, &T::OnCollectButtonPressed>);
  }

 private:
  bool HasBroughtCoins() const;

  Ref<engine::Text> m_titleText, m_descriptionText, m_currentProgressText;
  Ref<engine::Button> m_collectButton;
  Ref<engine::CanvasGroup> m_rewardsGroup;
  Ref<engine::Image> m_passedImage;
  std::vector<Ref<TaskRewardView>> m_rewardViews;
  DailyTask m_currentModel;
  std::optional<BusyToken> m_busy;  // until the tasks come anew
};

// The tasks of the day. What can be collected stands last.
class TasksView : public BaseGameObject {
 public:
  void OnCreate() override;
  void OnEnable() override { UpdateSlots(); }
  void OnFrame() override;

  static void Fields(auto&& field) {
    field(Names<&TasksView::m_timerText, &TasksView::m_taskSlots, &TasksView::m_nothing>);
  }

 private:
  void UpdateSlots();

  Ref<engine::Text> m_timerText;
  std::vector<Ref<TaskSlotView>> m_taskSlots;
  Ref<SceneObject> m_nothing;
  double m_nextUpdateTime = 0;  // of the countdown, on the real clock
};

}  // namespace game
