#pragma once

namespace game {

// Services that watch for something and then open a view. Making one is all it takes.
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

// What a button opens, with what belongs around it.
void ShowSettings();
void ShowProfile();

}  // namespace game
