#include <string>

#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/battle/Objectives.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/gui/widgets/Annotations.h"
#include "game/gui/widgets/Icons.h"
#include "game/hud/score/AbstractTimerView.h"

namespace game {
namespace {

// A line whose length shows a value.
class ProgressBarView final : public Component {
 public:
  void SetProgress(float value) {  // value: 0 to 1
    if (m_maxWidth == 0) m_maxWidth = m_progressLine->Size().x;
    m_progressLine->SetSize({Lerp(m_minWidth, m_maxWidth, value), m_progressLine->Size().y});
  }
  void SetColor(const Color& color) { m_progressLine->Object().Find<Image>()->color = color; }

  static void Fields(auto&& field) { field(Names<&ProgressBarView::m_progressLine, &ProgressBarView::m_minWidth>); }

 private:
  Ref<UiRect> m_progressLine;
  float m_minWidth = 0;
  float m_maxWidth = 0;  // the line's width in the template
};
const Registered<ProgressBarView> registeredBar;

// The sign of the wagon on its track. It leans towards where the wagon rolls, and tells how many attackers stand at it.
class ProgressBarPointView final : public Component {
 public:
  void SetCrowd(int attackers, int defenders) {
    m_hasConflict = attackers > 0 && defenders > 0;
    m_effect->Enable(m_hasConflict);
    SetActive(m_hasConflict ? "Conflict" : attackers > 0 ? "Count" : "Nothing");
    for (const TextByKey& text : m_texts) text.text->text = std::to_string(attackers);
  }
  void SetDirection(float direction) { m_direction = direction; }  // -1: back, 0: stands still, 1: ahead
  void SetColor(const Color& color) { m_coloredImage->color = color; }

  void OnFrame() override {
    const float now = ToEuler(Object().LocalRotation()).z;
    const float lean = MoveTowardsAngle(now, m_directionAngle * m_direction, m_rotationSpeed * Clock::FrameTime());
    Object().SetLocalRotation(FromEuler({0, 0, lean}));
    m_stateTransorm->SetLocalRotation(FromEuler({0, 0, -lean}));
    if (!m_hasConflict) return;
    m_effect->color = m_effectEndColor;
    m_effect->color.a = PingPong(static_cast<float>(Clock::Now()), 1);
  }
  static void Fields(auto&& field) {
    using T = ProgressBarPointView;
    field(Names<&T::m_coloredImage, &T::m_stateTransorm, &T::m_images, &T::m_texts, &T::m_effect, &T::m_effectEndColor,
                &T::m_directionAngle, &T::m_rotationSpeed>);
  }

 private:
  void SetActive(std::string_view key) {  // shows only what has this key
    for (const ImageByKey& image : m_images) image.image->Enable(image.key == key);
    for (const TextByKey& text : m_texts) text.text->Enable(text.key == key);
  }

  Ref<Image> m_coloredImage;
  std::vector<ImageByKey> m_images;
  std::vector<TextByKey> m_texts;
  Ref<SceneObject> m_stateTransorm;  // stays upright while the sign leans
  Ref<Shadow> m_effect;              // pulses while both teams are at the wagon
  Color m_effectEndColor;
  float m_directionAngle = 35;  // degrees that the sign leans while the wagon rolls
  float m_rotationSpeed = 5;    // degrees a second
  float m_direction = 0;
  bool m_hasConflict = false;
};
const Registered<ProgressBarPointView> registeredWagon;

// A mark on the wagon that tells what to do with it.
class WagonPointView final : public GenericAnnotation {
 public:
  void SetColor(const Color& color) { m_coloredImage->color = color; }
  void SetText(std::string text) { m_text->text = std::move(text); }
  void SetProgress(float share) { m_coloredImage->SetFillAmount(share); }

  static void Fields(auto&& field) {
    GenericAnnotation::Fields(field);
    field(Names<&WagonPointView::m_coloredImage, &WagonPointView::m_text>);
  }

 private:
  Ref<Image> m_coloredImage;
  Ref<Text> m_text;
};
const Registered<WagonPointView> registeredPoint;

// Shows how a battle for the wagon stands. Blue captures the wagon and pushes it, red stops it. If blue still pushes
// when the time is up, the battle goes on.
class WagonModeViewsController final : public AbstractTimerView {
 public:
  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = WagonModeViewsController;
    field(Names<&T::m_mainTime, &T::m_overtime, &T::m_mainGroup, &T::m_captureGroup, &T::m_wagonProgressBar,
                &T::m_captureProgressBar, &T::m_captureProgressBarText, &T::m_overtimeProgressBar,
                &T::m_homeColoredImage, &T::m_flagColoredImage, &T::m_blueProgressBarColor, &T::m_redProgressBarColor,
                &T::m_progressBarPoint, &T::m_pointView, &T::m_message, &T::m_blueCaptureMassage,
                &T::m_redCpatureMessage, &T::m_overtimeMessage, &T::m_messageShowingTime>);
  }

 private:
  bool IsPlayed() const override { return bool(FindController<IWagonController>()); }
  void OnActive() override;
  void Paint();
  void OnPlayersContactIdUpdated();
  void OnOvertimeStarted();
  void ShowMassage(const std::string& key);
  const std::string& CaptureMassage() const { return m_isBlue ? m_blueCaptureMassage : m_redCpatureMessage; }

  Ref<CanvasGroup> m_mainTime, m_overtime, m_mainGroup, m_captureGroup;
  Ref<ProgressBarView> m_wagonProgressBar, m_captureProgressBar;
  Ref<Text> m_captureProgressBarText, m_message;
  Ref<Image> m_overtimeProgressBar, m_homeColoredImage, m_flagColoredImage;
  Color m_blueProgressBarColor, m_redProgressBarColor;
  Ref<ProgressBarPointView> m_progressBarPoint;
  Ref<WagonPointView> m_pointView;
  std::string m_blueCaptureMassage, m_redCpatureMessage, m_overtimeMessage;  // keys of the messages
  float m_messageShowingTime = 0;                                            // seconds

  Ref<IWagonController> m_wagon;
  Ref<IOvertimeController> m_overtimeController;
  bool m_isBlue = false, m_isMoving = false;
  double m_messageUntil = 0;
};

void WagonModeViewsController::OnActive() {
  m_wagon = FindController<IWagonController>();
  m_overtimeController = FindController<IOvertimeController>();
  m_isBlue = Battle().MyPlayer()->Team == Team::blue;
  m_wagon->PlayersContactIdWasUpdated += {this, &WagonModeViewsController::OnPlayersContactIdUpdated};
  if (m_overtimeController)
    m_overtimeController->OvertimeStarted += {this, &WagonModeViewsController::OnOvertimeStarted};
  m_pointView->Object().SetActive(true);
  m_pointView->SetCameraAndTarget(m_wagon->Wagon(), Battle().MainCamera());
  m_pointView->SetText(Locale::TryGet(m_isBlue ? "capture_text" : "defend_text"));
  m_mainGroup->SetAlpha(0);
  Paint();
  OnPlayersContactIdUpdated();
  ShowMassage(CaptureMassage());
}

void WagonModeViewsController::Paint() {
  const Color& own = m_isBlue ? m_blueProgressBarColor : m_redProgressBarColor;
  m_homeColoredImage->color = own;
  m_flagColoredImage->color = m_isBlue ? m_redProgressBarColor : m_blueProgressBarColor;
  m_wagonProgressBar->SetColor(own);
  m_captureProgressBar->SetColor(own);
  m_progressBarPoint->SetColor(own);
  m_pointView->SetColor(own);
}

void WagonModeViewsController::OnFrame() {
  if (!m_wagon) return;
  if (m_wagon->Captured() && !std::exchange(m_isMoving, true) && m_isBlue)
    m_pointView->SetText(Locale::TryGet("move_text"));
  m_mainGroup->SetAlpha(m_isMoving ? 1 : 0);
  m_captureGroup->SetAlpha(m_isMoving ? 0 : 1);
  m_wagonProgressBar->SetProgress(m_wagon->DistanceRatio());
  m_captureProgressBar->SetProgress(m_wagon->CaptureProgress());
  m_pointView->SetProgress(m_isMoving ? 1 : m_wagon->CaptureProgress());
  m_progressBarPoint->SetDirection(
      static_cast<float>(m_isMoving ? m_wagon->CurrentWagonDiraction() : WagonDirection::None));
  if (m_overtime->Alpha() > 0) m_overtimeProgressBar->SetFillAmount(m_overtimeController->OvertimeRatio());
  const float left = Mode().TimeToEnd();
  const bool isCounted = left > 0 && left < LastSeconds;  // the last seconds are counted in the message's place
  const bool isTold = Clock::Now() < m_messageUntil && !isCounted;
  m_message->Object().Parent()->SetActive(isTold);
  m_captureProgressBarText->Enable(!isTold && !isCounted);  // this text says the same as m_message
}

void WagonModeViewsController::OnPlayersContactIdUpdated() {
  const ZoneCrowd& crowd = m_wagon->Contact();
  m_progressBarPoint->SetCrowd(crowd.blue, crowd.red);
  m_captureProgressBarText->text = Locale::TryGet(crowd.HasConflict() ? "payload_message_conflict" : CaptureMassage());
}

void WagonModeViewsController::OnOvertimeStarted() {
  m_mainTime->SetAlpha(0);
  m_overtime->SetAlpha(1);
  ShowMassage(m_overtimeMessage);
}

void WagonModeViewsController::ShowMassage(const std::string& key) {
  m_message->text = Locale::TryGet(key);
  m_messageUntil = Clock::Now() + m_messageShowingTime;
}

const Registered<WagonModeViewsController> registered;

}  // namespace
}  // namespace game
