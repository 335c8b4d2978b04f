#include <set>

#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/IGameModel.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/rendering/IRenderToTextureManager.h"
#include "game/weapons/IWeaponFactory.h"

// Commands of the console that write textures into PNG files in the data folder, for people to look at.
namespace game {
namespace {

// "callfunction TextureDumper DumpResource Gui/Art/gear" writes the picture "Gui/Art/gear" into a file.
class TextureDumper final : public Component {
 public:
  static void Dump(const Texture& texture, const std::string& name) {
    const std::filesystem::path file = Folders::Data() / (name + ".png");
    if (WriteFile(file, texture.ToPng())) CinderLog::Log("The texture is in {0}", file.string());
  }
  void DumpResource(const std::string& path) {
    const auto texture = Resources::Load<Texture>(path);
    texture ? Dump(*texture, "Textures/" + path) : CinderLog::LogError("There is no texture {0}", path);
  }

  static void Fields(auto&& field) { field(Names<&TextureDumper::DumpResource>); }
};

// "callfunction WeaponAtlas CreateAtlas" photographs the models below this object or, if it has none, all weapons.
class WeaponAtlasCreater final : public Component {
 public:
  void CreateAtlas();

  static void Fields(auto&& field) {
    using T = WeaponAtlasCreater;
    field(Names<&T::m_textureSize, &T::m_renderToPath, &T::CreateAtlas>);
  }

 private:
  void Photograph(SceneObject& model, const std::string& name, const SnapshotSettings& settings);

  Vec2 m_textureSize{512};
  std::string m_renderToPath;
  std::set<std::string> m_names;  // of the files written so far
};

void WeaponAtlasCreater::CreateAtlas() {
  m_names.clear();
  const std::vector<SceneObject*> models = Object().Children();
  for (SceneObject* model : models)
    Photograph(*model, model->name,
               {.offset = {model->LocalPosition(), ToEuler(model->LocalRotation()), model->LocalScale().x}});
  if (!models.empty()) return;
  const Ref<IWeaponFactory> factory = TheGame::ioc().getClass<IWeaponFactory>();
  for (const RemoteWeaponConfig& weapon : Model().GameConfig().weapons) {
    const auto photograph = [this, factory, name = weapon.sid](Ref<SceneObject> model) {
      const Ref<IWeaponPreset> preset = factory->GetWeaponPreset(name);
      if (model && preset)
        Photograph(*model, name, {.offset = preset->RenderingOffsets().shopOffset, .destroyObject = true});
    };
    factory->GetWeapon(weapon.sid, WeaponVisionType::Shop, OperationPriority::Low, {this, photograph});
  }
}

void WeaponAtlasCreater::Photograph(SceneObject& model, const std::string& name, const SnapshotSettings& settings) {
  std::string free = name;
  for (int number = 1; !m_names.insert(free).second; ++number) free = name + "_" + std::to_string(number);
  const auto studio = FindController<IRenderToTextureManager>();
  const Ref<Texture> picture = studio->CreateTexture(int(m_textureSize.x), int(m_textureSize.y));
  studio->RenderImmediateTo(picture, model, settings);
  TextureDumper::Dump(*picture, m_renderToPath + "/" + free);
  picture->Destroy();
}

const Registered<TextureDumper> registeredDumper;
const Registered<WeaponAtlasCreater> registeredAtlas;

}  // namespace
}  // namespace game
