#include "game/gui/Modal.h"

#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "game/gui/GuiController.h"

namespace game {
namespace {

constexpr float FadeSpeed = 7;  // alpha a second: about as fast as dialogs come and go

}  // namespace

void Modal::Init(IGuiManager& manager, Ref<GuiControllerBase> dialog) {
  m_guiManager = manager;
  m_dialogController = dialog;
}

void Modal::OnClicked() {
  if (!m_dialogController) return;
  const Ref<GuiController> dialog = dynamic_cast<GuiController*>(m_dialogController.Get());
  if (!dialog) return m_guiManager->Close(*m_dialogController);
  if (!dialog->IsModal) dialog->Close();
}

void Modal::OnFrame() {
  const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
  if (!group || !m_guiManager) return;
  const float wanted = m_guiManager->ModalWindowOpened() ? 1 : 0;
  group->SetAlpha(MoveTowards(group->Alpha(), wanted, FadeSpeed * Clock::RealFrameTime()));
}

static const Registered<Modal> registered;

}  // namespace game
