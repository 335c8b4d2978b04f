#include <algorithm>
#include <unordered_map>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/abilities/IRadarInstance.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/widgets/Annotations.h"
#include "game/gui/widgets/AreaOfWords.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/others/BarDamageController.h"
#include "game/hud/others/EnemyInfoController.h"
#include "game/presentation/CameraInfoModel.h"

namespace game {
namespace {

// Puts an EnemyInfoController over everybody but the local player.
class UIPlayerWidgetManager final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_eye = localPlayer.CameraInfo()->mainCamera;
    Broadcaster::On<PlayerCreated>() += {this, &UIPlayerWidgetManager::OnPlayerCreated};
    const auto battle = FindController<IBattleSceneController>();
    for (const Ref<PlayerModel>& model : battle->OtherPlayerModels()) SpawnPlayerInfoWidget(model->Controller);
  }
  void OnLateFrame() override {
    constexpr int Every = 4;  // frames from one MakeRoom to the next
    if (Clock::Frame() % Every == 0) MakeRoom();
  }
  static void Fields(auto&& field) {
    using T = UIPlayerWidgetManager;
    field(Names<&T::m_playerInfoWidget, &T::m_signs, &T::m_marks>);
  }

 private:
  // Hides words that would lie over others. The screen's fixed texts get their place first, then m_signs, numbers of
  // damage, m_marks, and last the players' names, from the nearest player on.
  void MakeRoom() {
    std::vector<Bounds> taken;
    for (const Ref<const Text>& text : engine::DrawnTexts()) {
      if (!text->Object().IsAtOrBelow(*Object().Parent())) taken.push_back(AreaOfWords(*text));
    }
    const auto show = [&](const Ref<Text>& word) {
      if (!word || !word->Object().IsActive()) return;
      const Bounds area = AreaOfWords(*word);
      const bool isFree = std::ranges::none_of(taken, [&](const Bounds& other) { return Overlaps(area, other); });
      word->Enable(isFree);
      if (isFree) taken.push_back(area);
    };
    for (const Ref<Text>& sign : m_signs) show(sign);
    for (const Ref<BarDamageController>& number : Object().FindAllInChildren<BarDamageController>())
      show(number->Number());
    for (const Ref<SceneObject>& marks : m_marks) TakePlaces(*marks, taken);
    for (const Ref<EnemyInfoController>& widget : ShownByDistance()) {
      show(widget->Name());
      show(widget->Carried());
    }
  }
  std::vector<Ref<EnemyInfoController>> ShownByDistance() const {
    std::vector<Ref<EnemyInfoController>> widgets = Object().FindAllInChildren<EnemyInfoController>();
    std::erase_if(widgets, [](const auto& widget) { return !widget->IsShown(); });
    std::ranges::sort(widgets, {}, [](const auto& widget) { return widget->Distance(); });
    return widgets;
  }
  // Marks in the middle of the screen are faint and take no place, so that the name of the player in the crosshair
  // stays.
  static void TakePlaces(const SceneObject& marks, std::vector<Bounds>& taken) {
    constexpr float Faint = 0.5f;
    for (const Ref<GenericAnnotation>& mark : marks.FindAllInChildren<GenericAnnotation>()) {
      const auto corners = RectOf(mark->Object())->WorldCorners();
      if (mark->Object().Find<CanvasGroup>()->Alpha() > Faint) taken.push_back({corners[0], corners[2]});
    }
  }
  void OnPlayerCreated(const PlayerCreated& created) {
    if (!created.player.IsCurrentPlayer()) SpawnPlayerInfoWidget(created.player);
  }
  void SpawnPlayerInfoWidget(Ref<IGamePlayerController> player) {
    if (!player || m_widgets[player]) return;
    const auto widget = SceneObject::Copy(*m_playerInfoWidget, {.parent = Object()}).Find<EnemyInfoController>();
    m_widgets[player] = widget;
    widget->SetWidgetData(*player, m_eye);
  }

  Ref<SceneObject> m_playerInfoWidget;
  std::vector<Ref<Text>> m_signs;         // texts of marks, like the wagon's
  std::vector<Ref<SceneObject>> m_marks;  // objects with GenericAnnotations below them
  Ref<Camera> m_eye;
  std::unordered_map<Ref<IGamePlayerController>, Ref<EnemyInfoController>> m_widgets;
};
const Registered<UIPlayerWidgetManager> registered;

// Marks the players whom a scanner or a radar shows.
class ScannerView final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_eye = localPlayer.CameraInfo()->mainCamera;
    m_annotationSource->SetActive(false);
    Broadcaster::On<ScannableObjectStateChanged>() += {this, &ScannerView::OnStateChanged};
  }
  static void Fields(auto&& field) { field(Names<&ScannerView::m_annotationSource>); }

 private:
  void OnStateChanged(const ScannableObjectStateChanged& change) {
    const Ref<IRadarInstance> scanned = change.target;
    Ref<SceneObject>& mark = m_marks[scanned];
    if (scanned->IsMarked() && !mark) {
      mark = SceneObject::Copy(*m_annotationSource, {.parent = Object()});
      mark->SetActive(true);
      mark->Find<GenericAnnotation>()->SetCameraAndTarget(dynamic_cast<Component&>(*scanned).Object(), m_eye);
    } else if (!scanned->IsMarked() && mark) {
      mark->Destroy();
      mark = nullptr;
    }
  }

  Ref<SceneObject> m_annotationSource;
  Ref<Camera> m_eye;
  std::unordered_map<Ref<IRadarInstance>, Ref<SceneObject>> m_marks;
};
const Registered<ScannerView> registeredScanner;

}  // namespace
}  // namespace game
