// Draws templates as the game does, seen from any place: for whoever makes shapes.
#include <cstdio>
#include <filesystem>
#include <glm/gtc/matrix_transform.hpp>
#include <sstream>
#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/assets/Asset.h"
#include "engine/assets/Package.h"
#include "engine/core/Branch.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Window.h"
#include "engine/testing/PictureSheet.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/bots/TestBotAnimation.h"
#include "game/data/weapons/WeaponSkinContainer.h"
#include "game/presentation/IKAimController.h"
#include "game/presentation/outline/OutlineStateData.h"
#include "game/presentation/outline/PlayerOutlineController.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/rendering/CameraAdditionalData.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "game/weapons/IWeaponFactory.h"

namespace {

using namespace engine;

constexpr float HandsView = 50;  // degrees, as for most weapons

constexpr const char* Help = R"(look FILE.png EYE AT [OPTION...] THING...
  EYE, AT    three numbers: "0,1.7,-4"
  THING      a template, other ones to put on it, and where it stands, turned by so many degrees:
             "Maps/Hall", "People/Character+People/Parts/BodyM1+People/Parts/HeadM1@2,0,3,180"
             One with a camera, like People/FirstPerson, looks from EYE to AT itself. "=Run@2,0,3": the word Run.
             "Shapes/Props/Crate": a shape alone, made one metre large
  --size WIDTHxHEIGHT       of the picture
  --view DEGREES            how high the view is; 60
  --film FRAMES,SECONDS     a sheet of pictures, so many seconds apart
  --do SECONDS:WHAT         sets a trigger "IsShoot" or a value "IsAim=1" of every animator, plays the particles
                            "!Fire", lets people "Look=30" degrees up, gives an "Enemy" his marks, puts on a "Paint=Ember"
                            or a material "Materials/Invisible", or puts a thing "Effects/Hit@0,1,5", or plays "Animation=Run" of the
                            animation tester, a second later. "3.!Fire": of the third THING alone. In their order;
                            below 0: before the first picture
  --quality NAME            low, medium or high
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

std::vector<Ref<SceneObject>> things;
bool isComplete = true;

SceneObject* Put(const std::string& path, const Placement& at) {
  const Ref<SceneObject> original = Find(path);
  if (original) return &SceneObject::Copy(*original, at);
  std::fprintf(stderr, "there is no template %s\n", path.c_str());
  isComplete = false;
  return nullptr;
}

// Gives a person the movements for what they hold: a weapon, like "Weapons/S1_Rifle/S1_Rifle_FPS", or an ability.
void Hold(const std::string& thing, SceneObject& person) {
  const std::string weapon = std::filesystem::path(thing).parent_path().filename();
  const std::string kind = thing.starts_with("Weapons/") ? weapon : "Thrown";
  const Ref<SceneObject> arms = Branch::Find(person, "Hands"), body = Branch::Find(person, "Body");
  const std::string view = arms ? "Motion/Hands/" : thing.ends_with("_SHP") ? "Motion/Preview/" : "Motion/Body/";
  if (const auto motion = Resources::Load<AnimatorController>(view + kind))
    (arms ? arms : body)->Find<Animator>()->SetController(motion);
}

SceneObject* PutWord(const std::string& word) {
  SceneObject& object = SceneObject::Create(word);
  object.Add<Canvas>().mode = Canvas::Mode::World;
  object.SetLocalScale(Vec3(0.01f));
  Text& text = object.Add<Text>();
  text.text = word;
  text.wrap = false;
  text.alignment = Align::Center;
  text.color = {0, 0, 0, 1};
  return &object;
}

// Puts a mesh into the scene with its middle at the origin.
SceneObject* PutShape(const std::string& path) {
  const Ref<Mesh> mesh = Resources::Load<Mesh>(path);
  if (!mesh) return nullptr;
  SceneObject& whole = SceneObject::Create(path);
  SceneObject& shape = SceneObject::Create(path, whole);
  shape.SetLocalPosition(-mesh->bounds.Middle());
  MeshRenderer& renderer = shape.Add<MeshRenderer>();
  renderer.mesh = mesh;
  renderer.SetMaterials({Resources::Load<Material>("Materials/Default")});
  const Vec3 size = mesh->bounds.max - mesh->bounds.min;
  whole.SetLocalScale(Vec3(1 / std::max({size.x, size.y, size.z})));
  return &whole;
}

void Put(const std::string& thing) {
  std::istringstream words(thing);
  std::istringstream names(Until(words, '@'));
  const std::string place = Until(words, ' '), first = Until(names, '+');
  SceneObject* object = first.starts_with('=')         ? PutWord(first.substr(1))
                        : first.starts_with("Shapes/") ? PutShape(first)
                                                       : Put(first, {});
  if (!object) return;
  things.push_back(*object);
  if (!place.empty()) {
    object->SetPosition(Vec3(ReadNumbers(place)));
    object->SetRotation(FromEuler({0, ReadNumbers(place).w, 0}));
  }
  const Ref<SceneObject> hand = Branch::Find(*object, "Weapon");
  const Ref<SceneObject> body = object->Children().empty() ? *object : *object->Children().front();
  for (std::string name = Until(names, '+'); !name.empty(); name = Until(names, '+')) {
    SceneObject* part = Put(name, {.parent = hand && !name.starts_with("People/") ? hand : body});
    if (!part) continue;
    if (const auto coarse = part->FindChild(part->name + "_Far")) coarse->SetActive(false);  // the body seen from afar
    if (name.starts_with("People/")) continue;
    const Ref<SceneObject> grip = name.ends_with("_SHP") ? part->FindChild("Model/grip") : nullptr;
    part->SetLocalPosition(grip ? -grip->LocalPosition() : Vec3(0));
    part->SetLocalRotation(Quat(1, 0, 0, 0));
    Hold(name, *object);
  }
}

void SetParameter(Animator& animator, const std::string& name, const std::string& value) {
  if (!animator.HasParameter(name)) return;
  if (value.empty()) return animator.SetTrigger(name);
  animator.SetBool(name, value != "0");  // calls for another type than the parameter's do nothing
  animator.SetInt(name, std::atoi(value.c_str()));
  animator.SetFloat(name, float(std::atof(value.c_str())));
}

void LookUp(const SceneObject& person, float degrees) {
  for (const Ref<game::IKAimController>& aim : person.FindAllInChildren<game::IKAimController>())
    aim->SetTarget(aim->LookTransform()->Position() + person.Rotation() * FromEuler({-degrees, 0, 0}) * Vec3(0, 0, 10));
}

void Wear(const SceneObject& thing, const std::string& material) {
  for (const Ref<Renderer>& renderer : thing.FindAllInChildren<Renderer>())
    renderer->SetMaterials({Resources::Load<Material>(material)});
}

void MarkAsEnemy(const SceneObject& person) {
  const game::OutlineLook look = Resources::Load<game::OutlineStateData>("Data/OutlineStateData")->Default(true);
  for (const Ref<game::RendererManager>& renderer : person.FindAllInChildren<game::RendererManager>())
    game::ShowOutline(*renderer, look);
}

void DoWith(SceneObject& thing, const std::string& what) {
  std::istringstream words(what);
  const std::string name = Until(words, '='), value = Until(words, ' ');
  if (name == "Look") LookUp(thing, float(std::atof(value.c_str())));
  if (name.starts_with("Materials/")) Wear(thing, name);
  if (name == "Enemy") {
    MarkAsEnemy(thing);
    DoWith(thing, "!EnemyGlow");
  }
  if (name == "Paint")
    game::TryPaintWeaponGameObject(Resources::Load<game::WeaponSkinContainer>("Weapons/WeaponShare/AbilitySkins"),
                                   thing, value);
  if (name == "Animation") SetField(thing.Add<game::TestBotAnimation>(), "type", '"' + value + '"');
  for (const Ref<Animator>& animator : thing.FindAllInChildren<Animator>()) SetParameter(*animator, name, value);
  for (const Ref<ParticleSystem>& particles : thing.FindAllInChildren<ParticleSystem>(Which::All)) {
    if (what != "!" + particles->Object().name) continue;
    particles->Object().SetActive(true);
    particles->Play();
  }
}

void Do(const std::string& what) {
  const std::size_t point = what.find('.'), number = std::size_t(std::atoi(what.c_str()));
  if (number > 0 && number <= things.size()) return DoWith(*things[number - 1], what.substr(point + 1));
  if (what.find('/') != what.npos && !what.starts_with("Materials/")) return Put(what);
  for (const Ref<SceneObject>& thing : things) {
    if (thing) DoWith(*thing, what);
  }
}

struct Wishes {
  int frames = 1, width = 1280, height = 720;
  float apart = 0, view = 60;
  std::string quality = "high";
  std::vector<std::pair<float, std::string>> deeds;
  std::vector<std::string> things;
};

Wishes ReadWishes(int count, char** words) {
  Wishes wishes;
  for (int i = 4; i < count; ++i) {
    const std::string word = words[i];
    if (!word.starts_with("--") || i + 1 == count) {
      wishes.things.push_back(word);
      continue;
    }
    const std::string value = words[++i];
    if (word == "--quality") wishes.quality = value;
    if (word == "--size") std::sscanf(value.c_str(), "%dx%d", &wishes.width, &wishes.height);
    if (word == "--view") wishes.view = float(std::atof(value.c_str()));
    if (word == "--film") std::sscanf(value.c_str(), "%d,%f", &wishes.frames, &wishes.apart);
    if (word == "--do") wishes.deeds.emplace_back(std::atof(value.c_str()), value.substr(value.find(':') + 1));
  }
  return wishes;
}

// Puts the camera at `eye`. A template that has a camera, like one's own arms, is moved until that camera is there.
void PlaceCamera(Vec3 eye, Vec3 at, float view) {
  const Ref<Camera> own = Camera::Main();
  SceneObject& object = own ? own->Object().Root() : SceneObject::Create("Eye");
  object.SetRotation(LookRotation(at - eye));
  object.SetPosition(own ? eye - (own->Object().Position() - object.Position()) : eye);
  if (own) return;
  Camera& camera = object.Add<Camera>();
  camera.depth = 100;
  camera.fieldOfView = view;
  object.Add<game::CameraAdditionalData>().postProcessing = true;
}

std::string Film(Engine& engine, const Wishes& wishes) {
  PictureSheet sheet(wishes.frames);
  std::size_t next = 0;
  float time = wishes.deeds.empty() ? 0 : std::min(wishes.deeds.front().first, 0.f);
  for (int frame = 0; frame < wishes.frames; ++frame) {
    const float moment = float(frame) * wishes.apart - 0.001f;
    do {
      for (; next < wishes.deeds.size() && wishes.deeds[next].first <= time + 0.001f; ++next)
        Do(wishes.deeds[next].second);
      time += 1.f / 60;
      Window::SetDrawing(time >= moment);
      engine.Step(1.0 / 60);
    } while (time < moment);
    if (wishes.frames == 1) return Window::Picture();
    sheet.Add();
  }
  return sheet.ToPng();
}

}  // namespace

int main(int count, char** words) {
  if (count < 5) {
    std::fputs(Help, stderr);
    return 1;
  }
  const Wishes wishes = ReadWishes(count, words);
  const TemporaryFolder data;
  Engine engine({.content = "build/content", .data = data.Path()});
  if (Window::Open(Output::Memory, wishes.width, wishes.height) == Output::None) return 1;
  game::CinderPipelineAsset::Current()->SetQuality(
      Resources::Load<game::CinderPipelineQualitySettings>("Pipeline/" + wishes.quality));
  const std::vector<std::string>& levels = Rendering::QualityLevels();
  Rendering::SetQualityLevel(int(std::ranges::find(levels, wishes.quality) - levels.begin()));
  for (const std::string& thing : wishes.things) Put(thing);

  Shaders::SetKeyword("_USECUSTOMFOV_ON", true);
  Shaders::Globals().Set("_CustomProjectionMatrix", glm::perspective(glm::radians(HandsView), 1.f, 0.1f, 10.f));
  PlaceCamera(Vec3(ReadNumbers(words[2])), Vec3(ReadNumbers(words[3])), wishes.view);
  for (int i = 0; i < 30; ++i) engine.Step(1.0 / 60);
  return WriteFile(words[1], Film(engine, wishes)) && isComplete ? 0 : 1;
}
