#include "game/gui/GuiFactory.h"

#include "engine/assets/Asset.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/GuiController.h"

namespace game {
namespace {

Ref<SceneObject> FindTemplate(std::string_view type) {
  for (const char* folder : {"Gui/Screens/", "Gui/Dialogs/"}) {
    if (const Ref<SceneObject> found = Resources::Load<SceneObject>(folder + std::string(type))) return found;
  }
  return nullptr;
}

}  // namespace

Ref<GuiControllerBase> GuiFactory::CreateGuiObject(std::string_view type, SceneObject& parent) {
  Ref<GuiControllerBase>& kept = m_reusingObjects[std::string(type)];
  if (kept) {
    kept->Object().SetActive(true);
    return kept;
  }
  const Ref<SceneObject> original = FindTemplate(type);
  if (!original || !original->Find<GuiControllerBase>()) {
    CinderLog::LogError("No prefab for {0} specified in GuiMap", type);
    return nullptr;
  }
  const Ref<GuiControllerBase> view = SceneObject::Copy(*original, {.parent = parent}).Find<GuiControllerBase>();
  if (view->DontDestroyWhenClose()) kept = view;
  return view;
}

void GuiFactory::DestroyKept() {
  for (auto& [type, view] : m_reusingObjects) {
    if (view) view->Object().Destroy();
  }
  m_reusingObjects.clear();
}

}  // namespace game
