#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/hud/IBattleWidget.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/IPlayerMoveController.h"

namespace game {
namespace {

// Tells when the player can slide: after a moment of running, but not right after the last slide.
class TackleButton final : public Component, public IBattleWidget {
 public:
  void OnCreate() override { ShowFill(0); }
  void Init(IGamePlayerController& localPlayer) override {
    m_tackle = localPlayer.Object().Find<ITackleController>();
    m_move = localPlayer.PlayerMoveController();
    if (!m_tackle) return;
    m_tackle->TackleStarted += {this, &TackleButton::OnTackleStarted};
    m_tackle->TackleFinished += {this, &TackleButton::OnTackleFinished};
  }
  void OnFrame() override {
    if (!m_tackle || !m_move || m_slides) return;
    const float cooldown = m_tackle->CooldownTime();
    ShowCooldown(cooldown);
    ShowFill(cooldown > 0 ? 0 : m_move->SprintShare());
  }

  static void Fields(auto&& field) {
    field(Names<&TackleButton::m_rootCanvasGroup, &TackleButton::m_fillImage, &TackleButton::m_cooldownText>);
  }

 private:
  void OnTackleStarted() {
    m_slides = true;
    ShowFill(0);
  }
  void OnTackleFinished() { m_slides = false; }
  void ShowFill(float share) {
    m_fillImage->SetFillAmount(share);
    m_rootCanvasGroup->SetAlpha(share < 1 ? 0.5f : 1);
    if (const Ref<Button> button = Object().Find<Button>()) button->interactable = share >= 1;
  }
  void ShowCooldown(float seconds) {
    const int shown = seconds > 0 ? static_cast<int>(seconds) + 1 : 0;
    if (shown == std::exchange(m_shownSeconds, shown)) return;
    m_cooldownText->text = shown ? std::to_string(shown) : "";
  }

  Ref<CanvasGroup> m_rootCanvasGroup;
  Ref<Image> m_fillImage;
  Ref<Text> m_cooldownText;
  Ref<ITackleController> m_tackle;
  Ref<IPlayerMoveController> m_move;
  bool m_slides = false;
  int m_shownSeconds = 0;
};
const Registered<TackleButton> registered;

}  // namespace
}  // namespace game
