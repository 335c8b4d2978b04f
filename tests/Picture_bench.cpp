// ./bench picture: what frames cost at 1280 x 720, in software unless there is a graphics card. It measures
//     a fight of bots: its first frames, a usual frame and the slowest one
//     views of the game's maps
//     the game's pipeline with each preset, compared with the engine's plain one
// ./bench picture PRESET: measures only the fight.
// ./bench picture film: saves how somebody dies in the fight.
#include <cstdio>

#include "engine/samples/Battle.h"
#include "tests/Fight.h"

namespace {

using namespace game;

constexpr int Rounds = 6, FramesInRound = 20, WarmUp = 3;

double Median(const std::vector<double>& values) { return FrameTimes::At(values, 0.5); }

void MeasureFrames(samples::Battle& battle, FrameTimes& times) {
  FrameTimes warmUp;
  for (int i = -WarmUp; i < FramesInRound; ++i) {
    battle.Turn(25 * std::sin(float(i) * 0.1f));
    (i < 0 ? warmUp : times).MeasureFrame();
  }
}

void Print(const char* pipeline, samples::Battle& battle, const FrameTimes& times) {
  battle.Turn(0);
  Engine::Current().Step(1.0 / 60);
  std::printf("    %-9s %6.2f ms, %6.2f of all cores   %s\n", pipeline, times.Usual(), times.UsualWork(),
              Md5(Window::Picture()).c_str());
}

// The two pipelines take turns: so what other programs do slows down both.
void Compare(const char* name, CinderPipelineAsset& games, samples::Battle& battle) {
  FrameTimes plain, full;
  for (int round = 0; round < Rounds; ++round) {
    Rendering::SetPipeline(nullptr);
    MeasureFrames(battle, plain);
    Rendering::SetPipeline(games);
    MeasureFrames(battle, full);
  }
  std::printf("%s: the game's takes %.2f of the engine's time\n", name, full.UsualWork() / plain.UsualWork());
  Print("game's", battle, full);
  Rendering::SetPipeline(nullptr);
  Print("engine's", battle, plain);
}

void PrintMoreCrates(samples::Battle& battle) {
  constexpr int More = 1000;
  FrameTimes before, after;
  MeasureFrames(battle, before);
  battle.AddCrates(More);
  MeasureFrames(battle, after);
  std::printf("%d more crates: %.2f ms more\n", More, after.Usual() - before.Usual());
}

// Views from where people start, and all around from the middle.
std::vector<Placement> Views(const SceneObject& map) {
  constexpr float EyeHeight = 1.65f;
  std::vector<Placement> views;
  for (const SceneObject* child : map.Children()) {
    if (!child->name.starts_with("Spawn")) continue;
    const Vec3 at = child->Position();
    views.push_back({.position = Vec3(at.x, EyeHeight, at.z), .rotation = child->Rotation()});
  }
  for (const float yaw : {0.f, 90.f, 180.f, 270.f}) {
    views.push_back({.position = Vec3(0, 1 + EyeHeight, 0), .rotation = FromEuler({0, yaw, 0})});
  }
  return views;
}

void MeasurePlace(const char* name, std::initializer_list<const char*> parts) {
  std::vector<Ref<SceneObject>> objects;
  for (const char* part : parts) objects.emplace_back(SceneObject::Copy(*Resources::Load<SceneObject>(part)));
  SceneObject& eye = SceneObject::Create("Eye");
  eye.Add<Camera>();
  eye.Add<CameraAdditionalData>().postProcessing = true;
  objects.emplace_back(eye);

  std::vector<double> ofViews;
  for (const Placement& view : Views(*objects.front())) {
    eye.SetPosition(*view.position);
    eye.SetRotation(*view.rotation);
    FrameTimes warmUp, times;
    for (int i = -WarmUp; i < FramesInRound; ++i) (i < 0 ? warmUp : times).MeasureFrame();
    ofViews.push_back(times.UsualWork());
  }
  std::printf("%-9s %6.2f ms of all cores, dearest view %6.2f\n", name, Median(ofViews), std::ranges::max(ofViews));
  for (const Ref<SceneObject>& object : objects) object->Destroy();
  Engine::Current().Step(1.0 / 60);
}

void MeasurePlaces(CinderPipelineAsset& cinder) {
  cinder.SetQuality(Resources::Load<CinderPipelineQualitySettings>("Pipeline/low"));
  MeasurePlace("Hall", {"Maps/Hall", "Stage/Hall"});
  MeasurePlace("Foundry", {"Maps/Foundry", "Stage/Sky"});
  MeasurePlace("Viaduct", {"Maps/Viaduct", "Stage/Sky"});
}

bool MeasureFight(const char* preset) {
  Fight fight;
  Window::Open(Output::Memory, 320, 180);  // small until the fight begins
  if (!fight.Start(preset)) {
    std::puts("No battle came about");
    return false;
  }
  fight.OpenEye();
  Window::Resize(1280, 720);
  const auto print = [preset](const char* when, const FrameTimes& times) {
    std::printf("%s, %-13s %6.1f ms, slowest %6.1f; of all cores %6.1f, slowest %6.1f\n", preset, when, times.Usual(),
                times.Slowest(), times.UsualWork(), times.MostWork());
  };
  constexpr int Frames = 300, MostGlCalls = 1100;
  print("first frames", fight.Watch(2));
  GlCalls::count = 0;
  print("the fight", fight.Watch(Frames));
  std::printf("%s, %d OpenGL calls a frame, at most %d; last picture %s\n", preset, GlCalls::count / Frames,
              MostGlCalls, Md5(Window::Picture()).c_str());
  return GlCalls::count / Frames <= MostGlCalls;
}

int SaveFilm() {
  Fight fight;
  Window::Open(Output::Memory);
  if (!fight.Start("low")) return 1;
  fight.OpenEye();
  fight.Film();
  return 0;
}

}  // namespace

int main(int count, char** words) {
  if (count > 1) return std::string(words[1]) == "film" ? SaveFilm() : !MeasureFight(words[1]);
  bool isLight = true;
  for (const char* preset : {"low", "medium"}) isLight = MeasureFight(preset) && isLight;

  Engine engine({.content = "build/content",
                 .data = std::filesystem::temp_directory_path() / "bench-picture",
                 .fixedFrame = 1.0 / 60});
  if (Window::Open(Output::Memory) == Output::None) return 1;
  CinderPipelineAsset& cinder = *Resources::Load<CinderPipelineAsset>("Pipeline/Cinder");
  cinder.lightingVolume = {.size = Vec2(64)};
  MeasurePlaces(cinder);
  samples::Battle battle;
  auto& data = battle.Eye().Object().Add<CameraAdditionalData>();
  data.postProcessing = true;
  CinderPostProcessSettings look;
  look.vignetting = 0.4f;
  data.postProcessSettings = look;

  for (const char* preset : {"high", "medium", "low"}) {
    cinder.SetQuality(Resources::Load<CinderPipelineQualitySettings>(std::string("Pipeline/") + preset));
    Compare(preset, cinder, battle);
  }
  data.postProcessing = false;
  Compare("low, no post-processing", cinder, battle);
  PrintMoreCrates(battle);
  return isLight ? 0 : 1;
}
