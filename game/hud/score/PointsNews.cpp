#include <deque>
#include <string>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/score/IKillsController.h"
#include "game/data/settings/SettingsModel.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/UICanvasGroupBase.h"
#include "game/hud/IBattleWidget.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// Tells what the local player got points for, line by line. If a grenade kills several players, that is one line.
class NewPointsInfoController final : public BaseGameObject {
 public:
  void Add(const std::vector<ComboInfo>& combos) {
    for (const ComboInfo& combo : combos) {
      const auto same =
          std::ranges::find(m_queue, ComboType::GrenadeKill, [](const News& news) { return news.combo.trigger; });
      if (combo.trigger == ComboType::GrenadeKill && same != m_queue.end()) {
        ++same->count;
      } else {
        m_queue.push_back({combo});
      }
    }
  }
  void OnStart() override { StartRoutine(ShowEach()); }

  static void Fields(auto&& field) {
    using T = NewPointsInfoController;
    field(Names<&T::m_labelInfoAction, &T::m_scoreBackgroundGlow, &T::m_timeBeforeGlow, &T::m_glowDuration,
                &T::m_comboContainer>);
  }

 private:
  struct News {
    ComboInfo combo;
    int count = 1;
  };

  Routine ShowEach() {
    constexpr float Gather = 0.2f;  // seconds in which kills by a grenade are gathered into one line
    for (;; co_await nextFrame()) {
      if (m_queue.empty()) continue;
      co_await seconds(Gather);
      while (!m_queue.empty()) {
        const News news = std::move(m_queue.front());
        m_queue.pop_front();
        co_await Show(news);
      }
    }
  }
  Routine Show(News news) {
    const int points = news.count * news.combo.addedPoints;
    m_labelInfoAction->text = Locale::TryGet(news.combo.name);
    if (points != 0) m_labelInfoAction->text += (points > 0 ? " + " : " ") + std::to_string(points);
    if (news.count > 1) m_labelInfoAction->text += " x" + std::to_string(news.count);
    if (Shines(news.combo)) StartRoutine(Glow());
    const Ref<Animator> animator = Object().Find<Animator>();
    animator->Play("Show");
    co_await nextFrame();
    co_await until([animator] { return !animator || animator->State().nameHash != NameHash("Show"); });
  }
  bool Shines(const ComboInfo& combo) const {
    return combo.isShowFlayer && !combo.globalTypes.empty() &&
           combo.globalTypes.back().prio <= m_comboContainer->flarePriority;
  }
  Routine Glow() {
    co_await seconds(m_timeBeforeGlow);
    for (float part = 0; part < 1; co_await nextFrame()) {
      part = std::min(part + Clock::FrameTime() / m_glowDuration, 1.0f);
      m_scoreBackgroundGlow->color.a = part < 0.5f ? 2 * part : 2 - 2 * part;
    }
  }

  Ref<Text> m_labelInfoAction;
  Ref<Image> m_scoreBackgroundGlow;
  float m_timeBeforeGlow = 0, m_glowDuration = 1;  // seconds
  Ref<ComboContainer> m_comboContainer;
  std::deque<News> m_queue;
};
const Registered<NewPointsInfoController> registeredNews;

// Shows a skull for each kill, and the points for it.
class ComboImageController final : public BaseGameObject, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    if (const Ref<IKillsController> kills = localPlayer.KillsController())
      kills->ComboInfoCalculated += {this, &ComboImageController::ShowPointsInfo};
    localPlayer.PlayerWeaponController()->FocusPlayerChagned += {this, [this] { Object().Find<Animator>()->Rebind(); }};
  }
  static void Fields(auto&& field) {
    field(Names<&ComboImageController::m_newPointsInfoController, &ComboImageController::m_skullImage>);
  }

 private:
  void ShowPointsInfo(const std::vector<ComboInfo>& combos) {
    m_skullImage->Enable(!combos.empty() && combos.front().showSkull);
    Call(SettingsModel::Instance().CurrentConfig().UIKillAnimationDelay, [this, combos] {
      Object().Find<Animator>()->SetTrigger("Show");
      m_newPointsInfoController->Add(combos);
    });
  }

  Ref<NewPointsInfoController> m_newPointsInfoController;
  Ref<Image> m_skullImage;
};
const Registered<ComboImageController> registeredImage;

// Tells the name of the player who was just killed by the local player.
class PanelKilledEnemyInfo final : public UICanvasGroupBase, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_player = localPlayer;
    Broadcaster::On<LocalPlayerBecomesDead>() += {this, &PanelKilledEnemyInfo::OnKill};
  }
  static void Fields(auto&& field) {
    UICanvasGroupBase::Fields(field);
    using T = PanelKilledEnemyInfo;
    field(Names<&T::m_timeShowKillInfo, &T::m_timeHide, &T::m_textKilledPlayerNickname>);
  }

 private:
  void OnKill(const LocalPlayerBecomesDead& death) {
    const PlayerWasKilledEventData& kill = death.kill;
    if (kill.Killer != m_player || kill.Victim == m_player) return;
    Call(SettingsModel::Instance().CurrentConfig().UIKillAnimationDelay, [this, name = kill.VictimName] { Add(name); });
  }
  void Add(const std::string& name) {
    if (!std::ranges::count(m_names, name)) m_names.push_back(name);
    if (!m_showing.IsRunning()) m_showing = StartRoutine(ShowEach());
  }
  Routine ShowEach() {
    for (; !m_names.empty(); m_names.pop_front()) {
      m_textKilledPlayerNickname->text = m_names.front();
      Group()->SetAlpha(1);
      co_await seconds(m_timeShowKillInfo);
      for (float left = 1; left > 0; co_await nextFrame()) {
        left -= Clock::FrameTime() / m_timeHide;
        Group()->SetAlpha(left);
      }
    }
  }

  float m_timeShowKillInfo = 3, m_timeHide = 0.5f;  // seconds
  Ref<Text> m_textKilledPlayerNickname;
  Ref<IGamePlayerController> m_player;
  std::deque<std::string> m_names;  // the first one is on the screen, the others wait
  RoutineHandle m_showing;
};
const Registered<PanelKilledEnemyInfo> registeredKilled;

}  // namespace
}  // namespace game
