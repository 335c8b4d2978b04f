#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

class GuiControllerBase;

// Makes views from their templates, and keeps those that want to be shown again.
class GuiFactory {
 public:
  // None: there is no template, which the log tells.
  Ref<GuiControllerBase> CreateGuiObject(std::string_view type, SceneObject& parent);
  void DestroyKept();

 private:
  std::unordered_map<std::string, Ref<GuiControllerBase>> m_reusingObjects;
};

}  // namespace game
