#pragma once
#include "engine/ui/Canvas.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/TheGame.h"
#include "game/gui/IGuiManager.h"

namespace game {

// A page of the settings. Its canvas is enabled while it is seen.
class SettingsGroupBase : public Component {
 public:
  virtual void Init(IGuiManager& gui) = 0;  // once, as the screen opens
  void SetActive(bool active) { m_canvas->Enable(active); }

  static void Fields(auto&& field) { field(Names<&SettingsGroupBase::m_canvas>); }

 protected:
  IClientSettings& Settings() const { return *m_settings.instance(); }

 private:
  Ref<Canvas> m_canvas;
  LazyInjection<IClientSettings> m_settings;
};

}  // namespace game
