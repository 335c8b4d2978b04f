#include <algorithm>
#include <optional>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/IGuiManager.h"
#include "game/gui/dialogs/BusyToken.h"
#include "game/gui/widgets/Icons.h"
#include "game/lobby/LobbyFooter.h"
#include "game/lobby/PlayerResourcesView.h"
#include "game/meta/IGameModel.h"
#include "game/meta/rewards/DailyTasks.h"
#include "game/meta/server/ServerError.h"

namespace game {
namespace {

const DailyTaskCollection& Today() { return Model().DailyTasks(); }

// The number to show. "12:500" is 500 experience for weapon 12.
std::string CountOf(const CS_ItemTemplate& item) {
  if (item.type_id == ItemType::expwpn) {
    if (const std::optional<GeneralItemData> experience = item.TryParse()) return ToText(experience->value);
  }
  if (item.type_id != ItemType::coin && item.type_id != ItemType::expwpn) return item.value;
  const std::optional<CS_Coin> coin = item.TryParseCoin();
  return coin ? ToText(std::max({coin->we, coin->e, coin->s, coin->h})) : item.value;
}

class TaskRewardView : public Component {
 public:
  void UpdateView(const CS_ItemTemplate& item) {
    m_iconImage->overrideSprite = IconLoader::GetIcon(item.icon);
    m_countText->text = CountOf(item);
  }

  static void Fields(auto&& field) { field(Names<&TaskRewardView::m_iconImage, &TaskRewardView::m_countText>); }

 private:
  Ref<Image> m_iconImage;
  Ref<Text> m_countText;
};
const Registered<TaskRewardView> registeredReward;

class TaskSlotView : public Component {
 public:
  void UpdateView(const DailyTask& task) {
    const auto footer = Gui().TryGet<LobbyFooter>();
    if (footer && HasBroughtCoins()) footer->ResourcesView()->FlyCoinsIn(m_rewardsGroup->Object().Position());
    m_currentModel = task;
    m_busy.reset();
    m_collectButton->interactable = true;
    m_collectButton->Object().SetActive(task.CanBeCollected());
    m_titleText->text = Locale::TryGet(task.Title);
    m_descriptionText->text = Locale::TryGet(task.Description);
    m_passedImage->Object().SetActive(task.Collected);
    m_rewardsGroup->SetAlpha(task.Collected ? 0 : 1);
    m_currentProgressText->Object().SetActive(!task.Passed);
    m_currentProgressText->text = Format("{0}/{1}", task.CurrentValue, task.TargetValue);
    const std::vector<CS_ItemTemplate>& items = task.Reward.items;
    for (std::size_t i = 0; i < m_rewardViews.size(); ++i) {
      m_rewardViews[i]->Object().SetActive(i < items.size());
      if (i < items.size()) m_rewardViews[i]->UpdateView(items[i]);
    }
  }
  void OnCollectButtonPressed() {
    m_collectButton->interactable = false;
    m_busy.emplace(Locale::TryGet("connection_status_collecting"));
    m_currentModel.TryCollect();
  }
  void OnDisable() override { m_busy.reset(); }

  static void Fields(auto&& field) {
    using T = TaskSlotView;
    field(Names<&T::m_titleText, &T::m_descriptionText, &T::m_currentProgressText, &T::m_collectButton,
                &T::m_rewardsGroup, &T::m_passedImage, &T::m_rewardViews, &T::OnCollectButtonPressed>);
  }

 private:
  // Whether the server has just paid coins for the task that was shown here until now.
  bool HasBroughtCoins() const {
    if (!m_busy) return false;
    const DailyTask* now = FindBy(Today().Tasks, m_currentModel.guid, &DailyTask::guid);
    return now && now->Collected && std::ranges::any_of(now->Reward.items, [](const auto& item) {
             const auto coin = item.type_id == ItemType::coin ? item.TryParseCoin() : std::nullopt;
             return coin && coin->s > 0;
           });
  }

  Ref<Text> m_titleText, m_descriptionText, m_currentProgressText;
  Ref<Button> m_collectButton;
  Ref<CanvasGroup> m_rewardsGroup;
  Ref<Image> m_passedImage;
  std::vector<Ref<TaskRewardView>> m_rewardViews;
  DailyTask m_currentModel;
  std::optional<BusyToken> m_busy;  // until the server has sent the tasks again
};
const Registered<TaskSlotView> registeredSlot;

// The tasks of the day. What can be collected stands last.
class TasksView : public BaseGameObject {
 public:
  void OnCreate() override {
    Broadcaster::On<DailyTaskCollection>() += {this, &TasksView::UpdateSlots};
    Broadcaster::On<CS_ServerError>() += {this, &TasksView::UpdateSlots};
  }
  void OnEnable() override { UpdateSlots(); }
  void OnFrame() override {
    constexpr double Interval = 0.5;
    if (Clock::RealNow() < m_nextUpdateTime) return;
    m_nextUpdateTime = Clock::RealNow() + Interval;
    m_timerText->text = TimeUtils::GetHMSTimeStr(std::max(Today().TimeToNextUpdate(), 0.0));
  }

  static void Fields(auto&& field) {
    field(Names<&TasksView::m_timerText, &TasksView::m_taskSlots, &TasksView::m_nothing>);
  }

 private:
  // If not all tasks have room, the list is scrolled to those that can be collected.
  void UpdateSlots() {
    std::vector<DailyTask> tasks = Today().Tasks;
    std::ranges::stable_partition(tasks, [](const DailyTask& task) { return !task.CanBeCollected(); });
    for (std::size_t i = 0; i < m_taskSlots.size(); ++i) {
      m_taskSlots[i]->Object().SetActive(i < tasks.size());
      if (i < tasks.size()) m_taskSlots[i]->UpdateView(tasks[i]);
    }
    const Ref<ScrollView> list = Object().FindInChildren<ScrollView>(Which::All);
    // How many tasks fit into the list. Only with more does it take touches, to scroll; else the lobby gets them.
    constexpr std::size_t Room = 3;
    list->Object().Find<Graphic>()->touchable = tasks.size() > Room;
    if (!tasks.empty() && tasks.back().CanBeCollected()) list->SetPosition({0, 0});
    m_nothing->SetActive(tasks.empty());
    m_nextUpdateTime = 0;
  }

  Ref<Text> m_timerText;
  std::vector<Ref<TaskSlotView>> m_taskSlots;
  Ref<SceneObject> m_nothing;
  double m_nextUpdateTime = 0;  // real time at which the countdown is written anew
};
const Registered<TasksView> registered;

}  // namespace
}  // namespace game
