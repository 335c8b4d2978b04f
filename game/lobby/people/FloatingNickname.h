#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Camera;
class Image;
class Text;
class UiRect;
struct Sprite;
}  // namespace engine

namespace game {

struct AvatarContainer;
struct EnableMainRenderer;
class LobbyPlayerController;

// Name and picture above a character. The lobby has a fixed number of them, which Reserve lends out.
class FloatingNickname : public BaseGameObject {
 public:
  static Ref<FloatingNickname> Reserve();  // none: all are in use
  void Recycle();

  void Initialize(LobbyPlayerController& player);
  void SetAvatar(int index);  // an unknown index changes nothing
  Ref<Sprite> Avatar() const;
  float PositionY() const { return m_positionY; }  // metres above the head
  bool Showing() const { return m_showing; }
  void SetAlphaGraphic(float seconds, bool appear);
  bool IsUnder(const FloatingNickname& nearer) const;  // true: hide this one, else neither could be read

  void OnCreate() override;
  void OnStart() override;
  void OnLateFrame() override;
  void OnDestroy() override;

  static void Fields(auto&& field) {
    using T = FloatingNickname;
    field(Names<&T::m_mainCanvas, &T::m_text, &T::m_image, &T::m_avatars, &T::m_fadeDuration, &T::m_minSize,
                &T::m_maxDistance, &T::m_distanceMultiplyer, &T::m_positionY>);
  }

 private:
  void OnMainRenderer(const EnableMainRenderer& renderer);
  void Show(bool appear);
  void Place();
  Bounds Area() const;

  Ref<UiRect> m_mainCanvas;
  Ref<Text> m_text;
  Ref<Image> m_image;
  Ref<AvatarContainer> m_avatars;
  float m_fadeDuration = 0.6f;        // seconds
  float m_minSize = 0.75f;            // share of its full size
  float m_maxDistance = 10;           // metres; further away it fades out
  float m_distanceMultiplyer = 0.7f;  // 0: never shrinks; 1: would shrink to nothing at m_maxDistance
  float m_positionY = 0.3f;

  Ref<LobbyPlayerController> m_player;
  Ref<engine::Camera> m_mainCamera;
  bool m_showing = false, m_locked = false;
  bool m_isRead = false;  // true: can be read, or is fading in
  float m_distance = 0;   // from the camera to its character
};

}  // namespace game
