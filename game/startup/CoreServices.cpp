/*
 * Fills the service container with the reader of files that come with the game, the game model,
 * the GUI manager and the services for asset packages.
 */
#include "engine/core/Files.h"
#include "game/foundation/ServiceTables.h"
#include "game/meta/IGameModel.h"
#include "game/startup/content/AssetsCatalogue.h"
#include "game/startup/content/BundlesManager.h"
#include "game/startup/content/ResourceManager.h"

namespace game {
namespace {

class StreamingAssetsStorage final : public Tracked, public IStreamingAssetsStorage {
 public:
  std::optional<std::string> readFile(std::string_view name) const override {
    return ReadFile(Folders::Streaming() / name);
  }
};

}  // namespace

void StreamingAssetsStorageServiceInitializer(IIoC& ioc) {
  ioc.Register<IStreamingAssetsStorage, StreamingAssetsStorage>();
}

void CoreServices(IIoC& ioc) {
  GameModelInit(ioc);
  // The result is dropped; the call is there for what asking for the model sets off before the
  // services below are registered.
  ioc.getClass<IGameModel>();
  GuiManagerInit(ioc);
  ioc.Register<IAssetsCatalogue, AssetsCatalogue>();
  ioc.Register<IBundlesManager, BundlesManager>();
  // The last type names what ResourceManager is built from.
  ioc.Register<IResourceManager, ResourceManager, IBundlesManager>();
}

}  // namespace game
