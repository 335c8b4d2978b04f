#include <set>

#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "game/devtools/TextureDumper.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/tools/Format.h"
#include "game/meta/IGameModel.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/rendering/IRenderToTextureManager.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

// Photographs its children, each into a file of its name. Without any: all weapons. The console says
// "callfunction WeaponAtlas CreateAtlas".
class WeaponAtlasCreater final : public Component {
 public:
  void CreateAtlas();

  static void Fields(auto&& field) {
    using T = WeaponAtlasCreater;
    field(Names<&T::m_textureSize, &T::m_renderToPath, &T::CreateAtlas>);
  }

 private:
  void Photograph(SceneObject& model, std::string name, const SnapshotSettings& settings);

  Vec2 m_textureSize{512};
  std::string m_renderToPath = "WeaponAtlas";  // below the data folder
  std::set<std::string> m_names;               // that are taken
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

void WeaponAtlasCreater::Photograph(SceneObject& model, std::string name, const SnapshotSettings& settings) {
  const std::string wanted = name;
  for (int number = 1; !m_names.insert(name).second; ++number) name = Format("{0}_{1}", wanted, number);
  Texture& picture = Texture::Create({.width = static_cast<int>(m_textureSize.x),
                                      .height = static_cast<int>(m_textureSize.y),
                                      .depthBits = 16,
                                      .samples = 8});
  FindController<IRenderToTextureManager>()->RenderImmediateTo(picture, model, settings);
  TextureDumper::Dump(picture, Folders::Data() / m_renderToPath / (name + ".png"));
  picture.Destroy();
}

const Registered<WeaponAtlasCreater> registered;

}  // namespace
}  // namespace game
