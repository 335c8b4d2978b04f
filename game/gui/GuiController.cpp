#include "game/gui/GuiController.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/ui/UiRect.h"
#include "game/gui/Canvases.h"

namespace game {
namespace {

constexpr Vec2 OffScreen{5000, 0};
constexpr int DialogStep = 2;  // sorting orders from one dialog to the next: the backdrop may stand between them
constexpr int OpenClip = 0, CloseClip = 1;

int StaticOrder() {
  const Ref<StaticCanvas> root = StaticCanvas::Instance();
  return root ? root->CanvasObject()->sortingOrder : 0;
}

void Run(const BaseGameObject::Action& done) {
  if (done) done();
}

// Holds a view's opening animation at its beginning until the view's routines have started. Until then the view still
// shows the sample texts of its file.
class OpensOnceStarted final : public Component {
 public:
  void OnAnimate() override {
    for (const Ref<Animator>& animator : Object().FindAllInChildren<Animator>()) {
      if (animator->State().nameHash != NameHash("Open")) continue;
      animator->Play("Open");
      animator->Evaluate(0);
    }
  }
  void OnStart() override {
    Enable(false);
    Destroy();
  }
};

}  // namespace

bool GuiControllerBase::InOwnCanvas() const { return IsDialog(m_displayMode); }

void GuiControllerBase::Setup(game::DisplayMode mode) {
  m_displayMode = mode;
  m_canvas = InOwnCanvas() ? Object().Find<engine::Canvas>() : nullptr;
  if (!InOwnCanvas()) return;
  if (!m_canvas) m_canvas = Object().Add<engine::Canvas>();
}

// A screen is moved away instead of being deactivated, so that its routines go on.
void GuiControllerBase::Hide(bool hidden) {
  m_isHidden = hidden;
  if (m_canvas) {
    m_canvas->Enable(!hidden);
  } else {
    ThisRectTransform()->SetAnchoredPosition(hidden ? OffScreen : Vec2(0));
  }
  OnHide(hidden);
}

void GuiControllerBase::AnimateOpen(Action done) { Run(done); }

void GuiControllerBase::AnimateClose(Action done) { Run(done); }

void GuiController::SetEnvironment(IGuiManager& manager) { m_guiManager = manager; }

void GuiController::Setup(game::DisplayMode mode) {
  GuiControllerBase::Setup(mode);
  const Ref<engine::Canvas> canvas = OwnCanvas();
  if (!canvas) return;
  SortingOrder = canvas->sortingOrder;
  if (m_forceNoAutoSorting) return;
  SortingOrder = GuiManager().GetCurrentMaxSortingOrder() + DialogStep;
  canvas->overrideSorting = true;
  canvas->sortingOrder = StaticOrder() + SortingOrder;
}

void GuiController::ResetSortingOrder() {
  if (OwnCanvas()) OwnCanvas()->sortingOrder = StaticOrder() + DialogStep;
}

// An animator sets the view's alpha anew in each frame, so a view with one can't be faded in another way.
bool GuiController::UsesAnimators() const {
  const Ref<Animator> own = Object().Find<Animator>();
  return m_useAnimators || (own && own->ClipLength("open"));
}

Ref<GentleAnimation> GuiController::Gentle() const {
  return m_gentleAnimation ? m_gentleAnimation : Object().FindInChildren<GentleAnimation>(Which::All);
}

// The interface ignores touches until the clip has ended.
void GuiController::PlayGently(GentleAnimation& animation, int clip, Action done) {
  const Ref<StaticCanvas> root = StaticCanvas::Instance();
  const auto block = root ? root->BlockInput() : nullptr;
  animation.PlayClipByIndex(clip, [done, block](std::string_view) { Run(done); });
}

void GuiController::AnimateOpen(Action done) {
  m_isClosing = false;  // a kept view may be shown again before it has closed
  const Action opened = [this, done] {
    OnOpened();
    Run(done);
  };
  if (m_isAnimationDisabled) return opened();
  if (UsesAnimators()) {
    Object().Add<OpensOnceStarted>();
    return Animate("open", m_openSpeed, opened);
  }
  StopCurrentAnimationCoroutine();
  if (const auto gentle = Gentle()) return PlayGently(*gentle, OpenClip, opened);
  Group()->SetAlpha(0);
  m_animation = CrossFadeAlpha(1, m_crossFadeSpeed, 0, opened);
}

void GuiController::AnimateClose(Action done) {
  m_isClosing = true;
  const Ref<GentleAnimation> gentle = Gentle();
  const bool isStillOpening = UsesAnimators() ? m_animation.IsRunning() : gentle && gentle->IsPlaying();
  StopCurrentAnimationCoroutine();
  if (m_isAnimationDisabled || isStillOpening) return Run(done);
  if (UsesAnimators()) return Animate("close", m_closeSpeed, done);
  if (gentle) return PlayGently(*gentle, CloseClip, done);
  Group()->SetAlpha(1);
  m_animation = CrossFadeAlpha(0, m_crossFadeSpeed, 0, done);
}

void GuiController::StopCurrentAnimationCoroutine() {
  m_animation.Stop();
  m_animation = {};
}

void GuiController::Animate(std::string_view clip, float speed, Action done) {
  StopCurrentAnimationCoroutine();
  m_animation = StartRoutine(WaitForAnimationFinished(GetAnimationTime(clip, speed), std::move(done)));
}

Routine GuiController::WaitForAnimationFinished(float length, Action done) {
  co_await seconds(length);
  m_animation = {};
  Run(done);
}

float GuiController::GetAnimationTime(std::string_view clip, float speed) {
  float longest = 0;
  for (const Ref<Animator>& animator : Object().FindAllInChildren<Animator>()) {
    animator->speed = speed;
    const std::optional<float> length = animator->ClipLength(clip);
    if (!length) continue;
    animator->SetTrigger(clip);
    animator->Evaluate(0);  // places the view before it is first drawn
    longest = std::max(longest, *length);
  }
  return longest / speed;
}

// A view without a manager counts as closing: when the game begins anew, the manager ends first and removes all views.
bool GuiController::IsClosing() const { return m_isClosing || !m_guiManager; }

void GuiController::Close() { Leave(true); }
void GuiController::CloseImmediate() { Leave(false); }

void GuiController::Leave(bool animate) {
  if (IsClosing()) return;
  GuiManager().Close(*this, animate);
  OnClose.Raise();
}

bool GuiController::OnAndroidBackButton() {
  if (!IsDialog(DisplayMode())) return false;
  Close();
  return true;
}

void GuiController::Dispose() { m_isClosing = false; }

}  // namespace game
