// How the game comes up: the first scene makes the services, then gives way to the loading scene.
#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/startup/LoadingScene.h"
#include "game/startup/ServiceInitializer.h"
#include "game/startup/StartupSceneary.h"

namespace game {
namespace {

void Create(const PersistentService& service) {
  const Ref<SceneObject> prefab = Resources::Load<SceneObject>(Format("InitServices/{0}", service.prefabName));
  if (!prefab) {
    CinderLog::LogError("Service {0} with prefab {1} not found", service.className, service.prefabName);
    return;
  }
  SceneObject& object = SceneObject::Copy(*prefab);
  object.name = prefab->name + " [DontDestroyOnLoad]";
  Scenes::KeepForever(object);
  CinderLog::Log("Service {0} created", service.className);
}

class Bootstrap final : public Component {
 public:
  void OnStart() override {
    m_serviceInitializer->Initialize();
    LoadingScene::LoadIfNeed(StartupSceneary::Start);
  }
  static void Fields(auto&& field) { field(Names<&Bootstrap::m_serviceInitializer>); }

 private:
  Ref<ServiceInitializer> m_serviceInitializer;
};

// Stands in other scenes. If a developer starts the game in one of them, this loads the first scene beside it, which
// makes the services.
class BootstrapLoader final : public Component {
 public:
  void OnCreate() override {
    if (Scenes::Find<UpdateManager>()) return;
    CinderLog::LogError("PLEASE START GAME FROM bootstrap SCENE!");
    Scenes::Load("bootstrap", LoadMode::Additive);
  }
};

const Registered<ServiceInitializer> registeredServices;
const Registered<Bootstrap> registered;
const Registered<BootstrapLoader> registeredLoader;

}  // namespace

void ServiceInitializer::Initialize() {
  CinderLog::Log("Initialization services");
  for (const PersistentService& service : PersistentServices) Create(service);
}

}  // namespace game
