// A battle at 1280 x 720, from its first frame on: bench-fight [PRESET]. What a frame costs, and whether one takes much longer
// than the others, while bots fight around the eye and grenades go off. "bench-fight film" saves how somebody dies.
#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/testing/PictureSheet.h"
#include "game/battle/IBattleSceneController.h"
#include "game/presentation/VFXProvider.h"
#include "game/rendering/CameraAdditionalData.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "tests/TestGame.h"

namespace {

using namespace game;
using Time = std::chrono::steady_clock;

struct Frames {
  std::vector<double> milliseconds, ofAllCores;  // the second hardly depends on who else uses the machine

  void Add(Time::time_point start, std::clock_t worked) {
    milliseconds.push_back(std::chrono::duration<double, std::milli>(Time::now() - start).count());
    ofAllCores.push_back(1000.0 * double(std::clock() - worked) / CLOCKS_PER_SEC);
  }
  static double At(std::vector<double> values, double share) {
    const auto place = values.begin() + std::ptrdiff_t(share * double(values.size() - 1));
    std::ranges::nth_element(values, place);
    return *place;
  }
  void Print(const char* name) const {
    std::printf("%-12s %6.1f ms, slowest %6.1f; of all cores %6.1f, slowest %6.1f\n", name, At(milliseconds, 0.5),
                At(milliseconds, 1), At(ofAllCores, 0.5), At(ofAllCores, 1));
  }
};

class Fight {
 public:
  Fight() {
    Servers::Set("meta", std::make_shared<backend::MetaServer>(
                             backend::MetaSettings{.content = "build/content", .data = m_data.Path()}));
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
  }

  bool Start(const std::string& preset) {
    m_game.Start();
    if (!m_game.scene.RunUntil([&] { return m_game.IsIn(RoomType::Lobby); }, 60)) return false;
    m_game.scene.Run(2);
    CinderPipelineAsset::Current()->SetQuality(Resources::Load<CinderPipelineQualitySettings>("Pipeline/" + preset));
    m_game.Matches().TryStartCustom("BattleScene_Foundry", "TeamDeathmatch", /*enableBot=*/true);
    return m_game.scene.RunUntil([] { return People().size() >= 6; }, 60);
  }

  // Behind one who fights; once a second something explodes beside him.
  Frames Watch(int frames) {
    Frames times;
    for (int i = 0; i < frames; ++i) {
      const Ref<PlayerModel> fighter = People().back();
      const SceneObject& body = *fighter->PlayerTransform;
      const Vec3 behind = body.Position() + Vec3(0, 1.6f, 0) - body.Forward() * 4.0f;
      m_eye->SetPosition(Lerp(m_eye->Position(), behind, 0.1f));
      m_eye->SetRotation(LookRotation(body.Position() + Vec3(0, 0.6f, 0) - m_eye->Position()));
      if (i % 60 == 30) Explode(body.Position() + body.Forward() * 4.0f);
      const auto start = Time::now();
      const std::clock_t worked = std::clock();
      m_game.scene.Frames();
      glFinish();
      times.Add(start, worked);
    }
    return times;
  }

  // The first death of a bot, from before it.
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
    for (const Ref<Camera>& camera : Scenes::FindAll<Camera>())
      if (&camera->Object() != m_eye.Get()) camera->Enable(false);
  }

 private:
  static std::vector<Ref<PlayerModel>> People() {
    const auto battle = ControllersManager::Instance().GetController<IBattleSceneController>();
    return battle ? battle->AllPlayerModels() : std::vector<Ref<PlayerModel>>();
  }
  static void Explode(Vec3 at) {
    SceneObject& copy = SceneObject::Copy(*Resources::Load<SceneObject>("Effects/Explosion"), {.position = at});
    copy.Find<VFXProvider>()->SetMinDistance(2);
    copy.Find<VFXProvider>()->Play();
    copy.Find<VFXProvider>()->Call(3, [&copy] { copy.Destroy(); });
  }

  const TemporaryFolder m_data;
  TestGame m_game;
  Ref<SceneObject> m_eye;
};

}  // namespace

int main(int count, char** words) {
  const bool isFilm = count > 1 && std::strcmp(words[1], "film") == 0;
  const std::string preset = count > 1 && !isFilm ? words[1] : "low";
  Fight fight;
  Window::Open(Output::Memory, isFilm ? 1280 : 320, isFilm ? 720 : 180);  // until it begins
  if (!fight.Start(preset)) return std::puts("No battle came about"), 1;
  fight.OpenEye();
  if (isFilm) return fight.Film(), 0;
  Window::Resize(1280, 720);
  fight.Watch(2).Print((preset + ", first").c_str());
  constexpr int Seconds = 5, FramesPerSecond = 60;
  const Frames times = fight.Watch(Seconds * FramesPerSecond);
  times.Print(preset.c_str());
}
