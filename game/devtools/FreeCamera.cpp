#include "game/devtools/FreeCamera.h"
#include "engine/assets/Asset.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/Canvases.h"
#include "game/gui/dialogs/ScreenMessage.h"
#include "game/input/Joystick.h"

namespace game {
namespace {

// A camera that flies by two sticks: one moves it, the other turns it. While it is there, the screens are hidden.
class CameraInput final : public Component {
 public:
  void OnStart() override;
  void OnFrame() override;
  void OnDestroy() override;

  static void Fields(auto&& field) {
    using T = CameraInput;
    field(Names<&T::m_speed, &T::m_rotationSpeed, &T::m_movementJoystick, &T::m_rotationJoystick, &T::m_canvas,
                &T::m_movementUpButton, &T::m_movementDownButton, &T::m_rotationUpButton, &T::m_rotationDownButton,
                &T::m_canvasActive, &T::m_backButton, &T::m_lightbox>);
  }

 private:
  float m_speed = 8, m_rotationSpeed = 90;  // metres and degrees a second; below 0: the other way
  Ref<Joystick> m_movementJoystick, m_rotationJoystick;
  Ref<SceneObject> m_canvas;
  Ref<Button> m_movementUpButton, m_movementDownButton, m_rotationUpButton, m_rotationDownButton, m_canvasActive,
      m_backButton;
  Ref<Lightbox> m_lightbox;  // shows messages, since the usual Lightbox is hidden with the screens
  Ref<Canvas> m_screens;
};

void CameraInput::OnStart() {
  if (const Ref<StaticCanvas> screens = StaticCanvas::Instance()) m_screens = screens->CanvasObject();
  if (m_screens) m_screens->Enable(false);
  const auto change = [this](const Ref<Button>& button, float& value, float by) {
    button->clicked += By(this, [this, &value, by] {
      value += by;
      m_lightbox->ShowMessage(Format("{0} m/s, {1}°/s", m_speed, m_rotationSpeed));
    });
  };
  change(m_movementUpButton, m_speed, 1);
  change(m_movementDownButton, m_speed, -1);
  change(m_rotationUpButton, m_rotationSpeed, 1);
  change(m_rotationDownButton, m_rotationSpeed, -1);
  m_canvasActive->clicked += {this, [this] { m_canvas->SetActive(!m_canvas->IsSetActive()); }};
  m_backButton->clicked += {this, [this] { Object().Destroy(); }};
  Broadcaster::On<BattleFinished>() += {this, [this](const BattleFinished&) { Object().Destroy(); }};
}

void CameraInput::OnFrame() {
  const float time = Clock::FrameTime();
  SceneObject& camera = Object();
  const Vec2 move = m_movementJoystick->CurrentInputNormalized() * time * m_speed;
  const Vec2 turn = m_rotationJoystick->CurrentInputNormalized() * time * m_rotationSpeed;
  camera.SetPosition(camera.Position() + camera.Forward() * move.y + camera.Right() * move.x);
  const Vec3 angles = ToEuler(camera.Rotation());
  camera.SetRotation(FromEuler({angles.x + turn.y, angles.y + turn.x, 0}));
}

void CameraInput::OnDestroy() {
  if (m_screens) m_screens->Enable(true);
}

const Registered<CameraInput> registered;

}  // namespace

void FlyFreely() {
  const Ref<SceneObject> eyes = Scenes::FindTagged("MainCamera");
  const Vec3 from = eyes ? eyes->Position() : Vec3(0);
  SceneObject::Copy(*Resources::Load<SceneObject>("Debug/FlyCamera"),
                    {.position = from, .rotation = eyes ? eyes->Rotation() : Quat(1, 0, 0, 0)});
}

}  // namespace game
