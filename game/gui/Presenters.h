#pragma once

namespace game {

// Services that watch for something and then open a view. They watch from the moment they are made.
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

// Open a screen, and adapt the lobby's views until that screen closes.
void ShowSettings();
void ShowProfile();

}  // namespace game
