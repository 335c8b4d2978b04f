#pragma once
#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/testing/PictureSheet.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/ModeData.h"
#include "game/presentation/VFXProvider.h"
#include "game/rendering/CameraAdditionalData.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "tests/FrameTimes.h"
#include "tests/GlCalls.h"
#include "tests/TestGame.h"

namespace game {

// For benchmarks: bots fight around a camera, and grenades go off.
class Fight {
 public:
  bool Start(const std::string& preset) {
    m_game.StartWithServers();
    if (!m_game.scene.RunUntil([&] { return m_game.IsIn(RoomType::Lobby); }, 60)) return false;
    m_game.scene.Run(2);
    CinderPipelineAsset::Current()->SetQuality(Resources::Load<CinderPipelineQualitySettings>("Pipeline/" + preset));
    Matches().TryStartCustom(FindScene(GameModeType::TeamDeathmatch), "TeamDeathmatch", /*enableBot=*/true);
    return m_game.scene.RunUntil([] { return People().size() >= 6; }, 60);
  }

  // Watches from behind a bot that fights; once a second something explodes before it.
  FrameTimes Watch(int frames) {
    FrameTimes times;
    for (int i = 0; i < frames; ++i) {
      const Ref<PlayerModel> fighter = People().back();
      const SceneObject& body = *fighter->PlayerTransform;
      const Vec3 behind = body.Position() + Vec3(0, 1.6f, 0) - body.Forward() * 4.0f;
      m_eye->SetPosition(Lerp(m_eye->Position(), behind, 0.1f));
      m_eye->SetRotation(LookRotation(body.Position() + Vec3(0, 0.6f, 0) - m_eye->Position()));
      if (i % 60 == 30) Explode(body.Position() + body.Forward() * 4.0f);
      CloseOtherEyes();
      GlCalls::Watch();
      times.MeasureFrame();
    }
    return times;
  }

  // Films how the first bot that dies falls.
  void Film() {
    const auto findDead = [] {
      for (const Ref<PlayerModel>& person : People())
        if (!person->IsPlayer && person->Controller->IsDead()) return person;
      return Ref<PlayerModel>();
    };
    Window::Resize(64, 36);
    m_game.scene.RunUntil([&] { return bool(findDead()); }, 120);
    Window::Resize(1280, 720);
    const SceneObject& body = *findDead()->PlayerTransform;
    const Vec3 at = body.Position();
    m_eye->SetPosition(at + Vec3(0, 1.2f, 0) + body.Forward() * 3.5f);
    m_eye->SetRotation(LookRotation(at - m_eye->Position()));
    constexpr int Pictures = 16, Apart = 9;
    PictureSheet sheet(Pictures);
    for (int i = 0; i < Pictures; ++i) {
      m_game.scene.Frames(Apart);
      sheet.Add();
    }
    WriteFile("pictures/fight.png", sheet.ToPng());
  }

  void OpenEye() {
    m_eye = SceneObject::Create("Eye");
    m_eye->Add<Camera>().depth = 100;
    m_eye->Add<CameraAdditionalData>().postProcessing = true;
    CloseOtherEyes();
  }

 private:
  static std::vector<Ref<PlayerModel>> People() {
    const auto battle = FindController<IBattleSceneController>();
    return battle ? battle->AllPlayerModels() : std::vector<Ref<PlayerModel>>();
  }
  void CloseOtherEyes() {  // the player's own camera opens again with each new life
    for (const Ref<Camera>& camera : Scenes::FindAll<Camera>())
      if (&camera->Object() != m_eye.Get()) camera->Enable(false);
  }
  static void Explode(Vec3 at) {
    SceneObject& copy = SceneObject::Copy(*Resources::Load<SceneObject>("Effects/Explosion"), {.position = at});
    copy.Find<VFXProvider>()->SetMinDistance(2);
    copy.Find<VFXProvider>()->Play();
    copy.Find<VFXProvider>()->Call(3, [&copy] { copy.Destroy(); });
  }

  TestGame m_game;
  Ref<SceneObject> m_eye;
};

}  // namespace game
