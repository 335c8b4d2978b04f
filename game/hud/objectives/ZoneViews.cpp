#include <array>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/battle/Objectives.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/widgets/Annotations.h"
#include "game/hud/IBattleWidget.h"
#include "game/player/IGamePlayerController.h"
#include "game/presentation/CameraInfoModel.h"

namespace game {
namespace {

constexpr double BlinkSeconds = 0.1;
bool IsBlinkOn() { return static_cast<std::int64_t>(Clock::RealNow() / BlinkSeconds) % 2 == 0; }

// Empty in modes without control points.
std::vector<Ref<IControlPoint>> PointsToTake() {
  const auto points = FindController<IControlPointCollection>();
  return points ? points->ControlPoints() : std::vector<Ref<IControlPoint>>();
}

SceneObject& ObjectOf(IControlPoint& point) { return dynamic_cast<Component&>(point).Object(); }

// A mark on a control point: its letter, which team has it or takes it, and how far that team has got.
class ZoneAnnotation final : public GenericAnnotation {
 public:
  void Init(IControlPoint& point, std::size_t index, Team myTeam, Ref<Camera> eye) {
    m_point = point;
    m_myTeam = myTeam;
    m_originalSize = m_transformToResize->Size();
    const std::size_t letters = m_zoneIndexSprites.size();
    if (index < letters) {
      m_zoneNumberImage->sprite = m_zoneIndexSprites[index];
    } else {
      CinderLog::LogError("Unable to set valid sprite number. Number is {0} but only {1} sprites assigned", index,
                          letters);
    }
    Object().SetActive(true);
    SetCameraAndTarget(ObjectOf(point), eye);
  }
  void OnFrame() override {
    GenericAnnotation::OnFrame();
    if (!m_point) return;
    const bool isFriendly = m_point->CurrentInfluenceTeam() == m_myTeam;
    m_fill->sprite = isFriendly ? m_friendFillSprite : m_enemyFillSprite;
    m_fill->SetFillAmount(m_point->InfluenceValue() * m_zoneControlMaxFill);
    m_flicker->sprite = isFriendly ? m_friendFlickerSprite : m_enemyFlickerSprite;
    m_flicker->Enable(IsEdged());
    m_transformToResize->SetSize(m_originalSize * (InScreen() ? 1 : m_offscreenSizePercent));
  }
  static void Fields(auto&& field) {
    GenericAnnotation::Fields(field);
    using T = ZoneAnnotation;
    field(Names<&T::m_zoneControlMaxFill, &T::m_flickerThreshold, &T::m_offscreenSizePercent, &T::m_fill, &T::m_flicker,
                &T::m_zoneNumberImage, &T::m_friendFillSprite, &T::m_enemyFillSprite, &T::m_friendFlickerSprite,
                &T::m_enemyFlickerSprite, &T::m_transformToResize, &T::m_zoneIndexSprites>);
  }

 private:
  // The mark has an edge while a team owns the point. The edge blinks shortly before the owner changes.
  bool IsEdged() const {
    const bool isOwned = m_point->CurrentOwner() != Team::none;
    const float left = isOwned ? m_point->InfluenceValue() : 1 - m_point->InfluenceValue();
    return left < m_flickerThreshold ? IsBlinkOn() : isOwned;
  }

  float m_zoneControlMaxFill = 0.7f, m_flickerThreshold = 0.4f, m_offscreenSizePercent = 0.7f;
  Ref<Image> m_fill, m_flicker, m_zoneNumberImage;
  Ref<Sprite> m_friendFillSprite, m_enemyFillSprite, m_friendFlickerSprite, m_enemyFlickerSprite;
  Ref<UiRect> m_transformToResize;
  std::vector<Ref<Sprite>> m_zoneIndexSprites;
  Ref<IControlPoint> m_point;
  Team m_myTeam = Team::none;
  Vec2 m_originalSize{0};
};
const Registered<ZoneAnnotation> registeredAnnotation;

class ZoneControlView final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_points = PointsToTake();
    m_canvas->Enable(!m_points.empty());
    m_annotationSource->SetActive(false);
    for (std::size_t i = 0; i < m_points.size(); ++i) {
      SceneObject& mark = SceneObject::Copy(*m_annotationSource, {.parent = m_annotationSource->Parent()});
      mark.Find<ZoneAnnotation>()->Init(*m_points[i], i, localPlayer.CurrentPlayerModel()->Team,
                                        localPlayer.CameraInfo()->mainCamera);
    }
  }
  void OnFrame() override {
    m_conflictText->Enable(std::ranges::any_of(m_points, [](const Ref<IControlPoint>& point) {
      return point && point->Crowd().hasLocalPlayer && point->HasConflictsInZone();
    }));
  }
  static void Fields(auto&& field) {
    field(Names<&ZoneControlView::m_canvas, &ZoneControlView::m_annotationSource, &ZoneControlView::m_conflictText>);
  }

 private:
  Ref<Canvas> m_canvas;
  Ref<SceneObject> m_annotationSource;
  Ref<Text> m_conflictText;
  std::vector<Ref<IControlPoint>> m_points;
};
const Registered<ZoneControlView> registeredView;

// A control point's sign below the clock. Shows which team has the point, and blinks while that changes.
class ZoneTimerView final : public Component {
 public:
  void Init(IControlPoint& point, Team myTeam) {
    m_point = point;
    m_myTeam = myTeam;
    Object().SetActive(true);
  }
  void OnFrame() override {
    if (!m_point) return;
    const bool blinks = m_point->IsInfluenceChanging() && IsBlinkOn();
    const Team coming = m_point->CurrentOwner() == Team::none ? m_point->Crowd().Alone() : Team::none;
    m_pointImage->sprite = SpriteOf(blinks ? coming : m_point->CurrentOwner());
  }
  static void Fields(auto&& field) {
    using T = ZoneTimerView;
    field(Names<&T::m_pointImage, &T::m_neutralStateSprite, &T::m_localStateSprite, &T::m_remoteStateSprite>);
  }

 private:
  Ref<Sprite> SpriteOf(Team team) const {
    return team == Team::none ? m_neutralStateSprite : team == m_myTeam ? m_localStateSprite : m_remoteStateSprite;
  }

  Ref<Image> m_pointImage;
  Ref<Sprite> m_neutralStateSprite, m_localStateSprite, m_remoteStateSprite;
  Ref<IControlPoint> m_point;
  Team m_myTeam = Team::none;
};
const Registered<ZoneTimerView> registeredTimer;

class ZoneTimerViewController final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_zoneTimeViewSource->SetActive(false);
    for (const Ref<IControlPoint>& point : PointsToTake()) {
      SceneObject& view = SceneObject::Copy(*m_zoneTimeViewSource, {.parent = Object()});
      view.Find<ZoneTimerView>()->Init(*point, localPlayer.CurrentPlayerModel()->Team);
    }
  }
  static void Fields(auto&& field) { field(Names<&ZoneTimerViewController::m_zoneTimeViewSource>); }

 private:
  Ref<SceneObject> m_zoneTimeViewSource;
};
const Registered<ZoneTimerViewController> registeredTimers;

}  // namespace
}  // namespace game
