#include <unordered_map>

#include "engine/render/Camera.h"
#include "engine/ui/UiRect.h"
#include "game/abilities/IRadarInstance.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Bus.h"
#include "game/gui/widgets/Annotations.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/others/EnemyInfoController.h"
#include "game/presentation/CameraInfoModel.h"

namespace game {
namespace {

// Everybody but oneself has a widget over its head.
class UIPlayerWidgetManager final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_eye = localPlayer.CameraInfo()->mainCamera;
    Bus::On<PlayerCreated>() += {this, &UIPlayerWidgetManager::OnPlayerCreated};
    const auto battle = FindController<IBattleSceneController>();
    for (const Ref<PlayerModel>& model : battle->OtherPlayerModels()) SpawnPlayerInfoWidget(model->Controller);
  }
  static void Fields(auto&& field) { field(Names<&UIPlayerWidgetManager::m_playerInfoWidget>); }

 private:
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
  Ref<Camera> m_eye;
  std::unordered_map<Ref<IGamePlayerController>, Ref<EnemyInfoController>> m_widgets;
};
const Registered<UIPlayerWidgetManager> registered;

// Marks whom a scanner or a radar shows.
class ScannerView final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_eye = localPlayer.CameraInfo()->mainCamera;
    m_annotationSource->SetActive(false);
    Bus::On<MarkChanged>() += {this, &ScannerView::OnStateChanged};
  }
  static void Fields(auto&& field) { field(Names<&ScannerView::m_annotationSource>); }

 private:
  void OnStateChanged(const MarkChanged& change) {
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
