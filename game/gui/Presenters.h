#pragma once
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

class ProfileScreen;
struct IGuiManager;

// Services that watch for something and then open a view. Making one is all it takes.
struct IDisconnectionDialogPresenter {
  virtual ~IDisconnectionDialogPresenter() = default;
};
struct IMatchPendingScreenPresenter {
  virtual ~IMatchPendingScreenPresenter() = default;
};

// And those that a button calls: IoCHelper::instantiate<SettingsPresenter, IGuiManager>()->Show().
struct IGuiPresenter {
  virtual ~IGuiPresenter() = default;
  virtual void Show() = 0;
};

class SettingsPresenter : public Tracked, public IGuiPresenter {
 public:
  explicit SettingsPresenter(Ref<IGuiManager>);
  void Show() override;

 private:
  Ref<IGuiManager> m_guiManager;
};
class ProfileScreenPresenter : public Tracked, public IGuiPresenter {
 public:
  explicit ProfileScreenPresenter(Ref<IGuiManager>);
  void Show() override;
  Ref<ProfileScreen> Screen() const;  // none before Show

 private:
  Ref<IGuiManager> m_guiManager;
  Ref<ProfileScreen> m_screen;
};

}  // namespace game
