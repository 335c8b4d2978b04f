#pragma once

namespace game {

// Services that watch for something and then open a view. They do so as soon as they are made.
struct IDisconnectionDialogPresenter {
  virtual ~IDisconnectionDialogPresenter() = default;
};
struct IMatchPendingScreenPresenter {
  virtual ~IMatchPendingScreenPresenter() = default;
};

struct INewWeaponOpenedDialogPresenter {
  virtual ~INewWeaponOpenedDialogPresenter() = default;
  virtual void Show() = 0;
};

// Open a screen with all that belongs around it.
void ShowSettings();
void ShowProfile();

}  // namespace game
