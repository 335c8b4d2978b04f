#pragma once
#include "game/foundation/BaseGameObject.h"

namespace engine {
struct Sprite;
}

namespace game {

class LobbyPlayerController;

// Name and picture above a character. There are only so many; they are handed out and taken back.
class FloatingNickname : public BaseGameObject {
 public:
  static Ref<FloatingNickname> Reserve();  // none: all are in use
  void Recycle();
  void Initialize(LobbyPlayerController&);
  void SetAvatar(int index);
  Ref<Sprite> Avatar() const;
  bool Showing() const;
  void SetAlphaGraphic(float seconds, bool appear);
};

}  // namespace game
