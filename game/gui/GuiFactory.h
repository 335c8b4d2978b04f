#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"
#include "game/foundation/TheGame.h"

namespace game {

class GuiControllerBase;
class IResourceManager;

// Makes views from their templates. Keeps closed views to show them again, if their templates say so.
class GuiFactory {
 public:
  // Null, and an error in the log, if the view has no template.
  Ref<GuiControllerBase> CreateGuiObject(std::string_view type, SceneObject& parent);
  Ref<SceneObject> CreateModalObject(SceneObject& parent);
  void DestroyKept();

 private:
  Ref<SceneObject> Create(std::string_view path, SceneObject& parent);

  std::unordered_map<std::string, Ref<GuiControllerBase>> m_reusingObjects;
  LazyInjection<IResourceManager> m_resourceManager;
};

}  // namespace game
