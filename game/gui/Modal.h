#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

class GuiControllerBase;
struct IGuiManager;

// The backdrop under the topmost dialog. A touch on it closes that dialog. It disappears with the last dialog.
class Modal : public Component {
 public:
  void Init(IGuiManager&, Ref<GuiControllerBase> dialog);
  void OnClicked();

  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&Modal::OnClicked>); }

 private:
  Ref<IGuiManager> m_guiManager;
  Ref<GuiControllerBase> m_dialogController;
};

}  // namespace game
