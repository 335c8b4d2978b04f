// Buttons and toggles as fingers meet them, and the arrows that lead to them.
#include "game/tutorial/SpecialButton.h"

#include <glm/gtc/epsilon.hpp>

#include "engine/audio/Audio.h"
#include "engine/core/Device.h"
#include "engine/render/Pipeline.h"
#include "game/audio/AudioHelper.h"
#include "game/gui/TestGui.h"
#include "game/tutorial/ButtonsController.h"

namespace game {
namespace {

struct SpecialButtons : GuiTest {
  SpecialButtons() { Rendering::SetQualityLevel(1); }

  template <class Widget> Widget& Make(const std::string& fields = "") {
    const std::string path = "Gui/TestWidget" + std::to_string(++m_made);
    TestScene::Put(path + ".ui", "Widget center 100x100 Image " + std::string(NameOf<Widget>()) + fields);
    SceneObject& made = SceneObject::Copy(*Resources::Load<SceneObject>(path), {.parent = canvas});
    scene.Frames();
    return *made.Find<Widget>();
  }
  Vec2 Middle() const { return Vec2(Device::Current().screenWidth, Device::Current().screenHeight) / 2.0f; }

 private:
  int m_made = 0;
};

TEST_F(SpecialButtons, GiveUnderTheFinger) {
  auto& button = Make<SpecialButton>();
  SceneObject& object = button.Object();
  const auto scale = [&](float share) {
    return glm::all(glm::epsilonEqual(object.LocalScale(), Vec3(2, 2, 1) * share, 1e-4f));
  };
  object.SetLocalScale({2, 2, 1});
  RectOf(object)->SetPivot({0, 0.5f});
  const float place = RectOf(object)->AnchoredPosition().x;
  const Vec2 finger = Middle() + Vec2(20, 0);
  Input::Current().Land(0, finger);
  scene.Run(0.2);
  EXPECT_TRUE(scale(0.95f));
  EXPECT_NEAR(RectOf(object)->AnchoredPosition().x, place + 5, 1e-3) << "its middle stays";
  Input::Current().Lift(0);
  EXPECT_TRUE(scene.RunUntil([&] { return scale(1.05f); }, 0.2));
  EXPECT_TRUE(scene.RunUntil([&] { return scale(1); }, 0.2));

  Input::Current().Land(0, finger);
  scene.Run(0.2);
  button.Enable(false);
  EXPECT_TRUE(scale(1));
  EXPECT_NEAR(RectOf(object)->AnchoredPosition().x, place, 1e-3);
  scene.Run(0.2);
  EXPECT_TRUE(scale(1));
}

TEST_F(SpecialButtons, AreStillOnTheWeakestDevices) {
  Rendering::SetQualityLevel(0);
  auto& button = Make<SpecialButton>();
  Input::Current().Land(0, Middle());
  scene.Run(0.2);
  EXPECT_EQ(button.Object().LocalScale(), Vec3(1));
}

TEST_F(SpecialButtons, ClickAloud) {
  SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
  auto& button = Make<SpecialButton>();
  AudioHelper::changeMusicVolume(0);
  scene.Run(0.5);
  EXPECT_EQ(Audio::Loudness(), 0);
  Tap(Middle());
  scene.Frames();
  EXPECT_GT(Audio::Loudness(), 0);
  scene.Run(1);
  button.interactable = false;
  Tap(Middle());
  scene.Frames();
  EXPECT_GT(Audio::Loudness(), 0);
}

TEST_F(SpecialButtons, AreFoundByTheirNames) {
  ButtonsController& buttons = ButtonsController::Instance();
  const auto named = [this](const char* name) -> SpecialButton& {
    return Make<SpecialButton>(std::string(" TutorialName=") + name);
  };
  const auto pointedAt = [this](const SpecialButton& button) {
    scene.Frames();
    return !button.Object().Children().empty();
  };
  SpecialButton &first = named("go"), &last = named("go");
  buttons.AddButtonArrow("go", ArrowTarget::Left);
  buttons.AddButtonListener("go", [this] { story += "gone "; });
  SpecialButton &next = named("go"), &other = named("stay");
  EXPECT_TRUE(!pointedAt(first) && pointedAt(last) && pointedAt(next) && !pointedAt(other));
  next.clicked.Raise();
  EXPECT_EQ(Story(), "gone ");

  SceneObject& arrow = *next.Object().Children().front();
  EXPECT_NEAR(ToEuler(arrow.LocalRotation()).z, 90, 0.01);
  arrow.SetLocalRotation(Quat(1, 0, 0, 0));
  const std::array<Vec3, 4> corners = RectOf(arrow)->WorldCorners();
  EXPECT_NEAR(glm::distance(Vec2(corners[2] + corners[3]) / 2.0f, Middle() - Vec2(50, 0)), 0, 0.01);

  next.Object().SetActive(false);
  EXPECT_FALSE(pointedAt(next));
  next.Object().SetActive(true);
  EXPECT_TRUE(pointedAt(next)) << "a view that is kept opens again";
  buttons.ClearCurrentSetups();
  EXPECT_FALSE(pointedAt(next) || pointedAt(named("go")));
}

}  // namespace
}  // namespace game
