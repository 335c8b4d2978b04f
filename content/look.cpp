// Draws templates as the game does, from where one likes: for whoever shapes them.
#include <cstdio>
#include <filesystem>
#include <sstream>
#include <string>

#include "engine/assets/Asset.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/samples/EffectsPipeline.h"

namespace {

using namespace engine;

constexpr const char* Help = R"(look FILE.png EYE AT THING...
  EYE, AT    three numbers: "0,1.7,-4"
  THING      a template, other ones to put on it, and where it stands, turned by so many degrees:
             "Maps/Hall", "People/Character+People/Parts/BodyM1+People/Parts/HeadM1@2,0,3,180"
)";

std::string Until(std::istringstream& text, char end) {
  std::string word;
  std::getline(text, word, end);
  return word;
}

Vec4 ReadNumbers(const std::string& text) {
  Vec4 numbers(0);
  std::sscanf(text.c_str(), "%f,%f,%f,%f", &numbers.x, &numbers.y, &numbers.z, &numbers.w);
  return numbers;
}

SceneObject* Put(const std::string& path, const Placement& at) {
  const Ref<SceneObject> original = Resources::Load<SceneObject>(path);
  if (!original) std::fprintf(stderr, "there is no template %s\n", path.c_str());
  return original ? &SceneObject::Copy(*original, at) : nullptr;
}

void Put(const std::string& thing) {
  std::istringstream words(thing);
  std::istringstream names(Until(words, '@'));
  const std::string place = Until(words, ' ');
  SceneObject* object = Put(Until(names, '+'), {});
  if (!object) return;
  if (!place.empty()) {
    object->SetPosition(Vec3(ReadNumbers(place)));
    object->SetRotation(FromEuler({0, ReadNumbers(place).w, 0}));
  }
  const Ref<SceneObject> holder = object->Children().empty() ? *object : *object->Children().front();
  for (std::string name = Until(names, '+'); !name.empty(); name = Until(names, '+')) Put(name, {.parent = holder});
}

}  // namespace

int main(int count, char** words) {
  if (count < 5) return std::fputs(Help, stderr), 1;
  Engine engine({.content = "build/content", .data = std::filesystem::temp_directory_path() / "look"});
  if (Window::Open(Output::Memory) == Output::None) return 1;
  samples::EffectsPipeline pipeline;
  Rendering::SetPipeline(pipeline);
  for (int i = 4; i < count; ++i) Put(words[i]);

  SceneObject& eye = SceneObject::Create("Eye");
  eye.SetPosition(Vec3(ReadNumbers(words[2])));
  eye.SetRotation(LookRotation(Vec3(ReadNumbers(words[3]) - ReadNumbers(words[2]))));
  eye.Add<Camera>().depth = 100;
  for (int i = 0; i < 30; ++i) engine.Step(1.0 / 60);
  return WriteFile(words[1], Window::Picture()) ? 0 : 1;
}
