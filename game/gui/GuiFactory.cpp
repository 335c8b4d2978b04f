#include "game/gui/GuiFactory.h"

#include <algorithm>

#include "game/foundation/log/CinderLog.h"
#include "game/gui/GuiController.h"
#include "game/gui/GuiMap.h"
#include "game/gui/widgets/Pool.h"
#include "game/startup/content/IResourceManager.h"

namespace game {

Ref<GuiControllerBase> GuiFactory::CreateGuiObject(std::string_view type, SceneObject& parent) {
  Ref<GuiControllerBase>& kept = m_reusingObjects[std::string(type)];
  if (kept) {
    kept->Object().SetActive(true);
    PoolableUtils::NotifySpawn(kept->Object());
    return kept;
  }
  const auto entry = std::ranges::find(GuiMap, type, &GuiTemplate::type);
  if (entry == std::end(GuiMap)) {
    CinderLog::LogError("No prefab for {0} specified in GuiMap", type);
    return nullptr;
  }
  const Ref<SceneObject> object = Create(entry->path, parent);
  if (!object) return nullptr;
  const Ref<GuiControllerBase> view = object->Find<GuiControllerBase>();
  if (!view) {
    CinderLog::LogError("{0} has no {1}", entry->path, type);
    object->Destroy();
    return nullptr;
  }
  if (view->DontDestroyWhenClose()) kept = view;
  return view;
}

Ref<SceneObject> GuiFactory::CreateModalObject(SceneObject& parent) { return Create(ModalTemplate, parent); }

Ref<SceneObject> GuiFactory::Create(std::string_view path, SceneObject& parent) {
  const Ref<SceneObject> original = m_resourceManager->GetResource<SceneObject>(path);
  if (original) return SceneObject::Copy(*original, {.parent = parent});
  CinderLog::LogError("Couldn't get resource");
  return nullptr;
}

void GuiFactory::DestroyKept() {
  for (auto& [type, view] : m_reusingObjects) {
    if (view) view->Object().Destroy();
  }
  m_reusingObjects.clear();
}

}  // namespace game
