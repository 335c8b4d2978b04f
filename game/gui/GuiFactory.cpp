#include "game/gui/GuiFactory.h"

#include <algorithm>

#include "game/foundation/IResourceManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/GuiController.h"
#include "game/gui/widgets/Pool.h"

namespace game {
namespace {

// Views whose templates PathOf couldn't find by the view's name.
constexpr std::pair<std::string_view, std::string_view> GuiMap[] = {
    {"PanelDeathScreen", "Gui/Screens/DeathScreen"},
    {"PathPanel", "Gui/Screens/BotPathPanel"},
    {"NewSettingsScreen", "Gui/Screens/Settings/NewSettingsScreen"},
    {"TableScoreController", "Gui/Screens/CanvasTableScore"},
};

// Looks into the folders of screens and dialogs: any view can be shown as either. Empty: the view has no template.
std::string PathOf(std::string_view type) {
  for (const auto& [view, path] : GuiMap) {
    if (view == type) return std::string(path);
  }
  for (const std::string folder : {"Gui/Screens/", "Gui/Dialogs/"}) {
    if (Resources::Load<GuiControllerBase>(folder + std::string(type))) return folder + std::string(type);
  }
  return "";
}

}  // namespace

Ref<GuiControllerBase> GuiFactory::CreateGuiObject(std::string_view type, SceneObject& parent) {
  Ref<GuiControllerBase>& kept = m_reusingObjects[std::string(type)];
  if (kept) {
    kept->Object().SetActive(true);
    PoolableUtils::NotifySpawn(kept->Object());
    return kept;
  }
  const std::string path = PathOf(type);
  if (path.empty()) {
    CinderLog::LogError("No prefab for {0} specified in GuiMap", type);
    return nullptr;
  }
  const Ref<SceneObject> object = Create(path, parent);
  const Ref<GuiControllerBase> view = object ? object->Find<GuiControllerBase>() : nullptr;
  if (view && view->DontDestroyWhenClose()) kept = view;
  return view;
}

Ref<SceneObject> GuiFactory::CreateModalObject(SceneObject& parent) { return Create("Gui/Modal", parent); }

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
