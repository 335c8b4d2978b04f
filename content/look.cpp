// Draws templates as the game does, from where one likes: for whoever shapes them.
#include <cstdio>
#include <filesystem>
#include <glm/gtc/matrix_transform.hpp>
#include <sstream>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Package.h"
#include "engine/core/Branch.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Window.h"
#include "game/rendering/CameraAdditionalData.h"
#include "game/rendering/CinderPipelineAsset.h"

namespace {

using namespace engine;

constexpr float HandsView = 50;  // degrees, as most weapons have it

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

std::vector<std::shared_ptr<Package>> OpenPackages() {
  std::vector<std::shared_ptr<Package>> packages;
  for (const auto& file : std::filesystem::directory_iterator("build/content/streaming/bundles/high/default")) {
    if (auto package = Package::Open(file.path())) packages.push_back(std::move(package));
  }
  return packages;
}

Ref<SceneObject> Find(const std::string& path) {
  static const std::vector<std::shared_ptr<Package>> packages = OpenPackages();
  Ref<SceneObject> found = Resources::Load<SceneObject>(path);
  for (std::size_t i = 0; !found && i < packages.size(); ++i) found = packages[i]->Load<SceneObject>(path);
  return found;
}

SceneObject* Put(const std::string& path, const Placement& at) {
  const Ref<SceneObject> original = Find(path);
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
  const Ref<SceneObject> hand = Branch::Find(*object, "Weapon");
  const Ref<SceneObject> body = object->Children().empty() ? *object : *object->Children().front();
  for (std::string name = Until(names, '+'); !name.empty(); name = Until(names, '+')) {
    SceneObject* part = Put(name, {.parent = hand && !name.starts_with("People/") ? hand : body});
    if (!part || name.starts_with("People/")) continue;
    part->SetLocalPosition({});
    part->SetLocalRotation(Quat(1, 0, 0, 0));
  }
}

}  // namespace

int main(int count, char** words) {
  if (count < 5) return std::fputs(Help, stderr), 1;
  Engine engine({.content = "build/content", .data = std::filesystem::temp_directory_path() / "look"});
  if (Window::Open(Output::Memory) == Output::None) return 1;
  game::CinderPipelineAsset::Current()->SetQuality(
      Resources::Load<game::CinderPipelineQualitySettings>("Pipeline/high"));
  for (int i = 4; i < count; ++i) Put(words[i]);

  Shaders::SetKeyword("_USECUSTOMFOV_ON", true);
  Shaders::Globals().Set("_CustomProjectionMatrix", glm::perspective(glm::radians(HandsView), 1.f, 0.1f, 10.f));
  SceneObject& eye = SceneObject::Create("Eye");
  eye.SetPosition(Vec3(ReadNumbers(words[2])));
  eye.SetRotation(LookRotation(Vec3(ReadNumbers(words[3]) - ReadNumbers(words[2]))));
  eye.Add<Camera>().depth = 100;
  eye.Add<game::CameraAdditionalData>().postProcessing = true;
  for (int i = 0; i < 30; ++i) engine.Step(1.0 / 60);
  return WriteFile(words[1], Window::Picture()) ? 0 : 1;
}
