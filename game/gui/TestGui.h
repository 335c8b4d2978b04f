#pragma once
#include <gtest/gtest.h>

#include <map>

#include "engine/assets/Asset.h"
#include "engine/input/Input.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/gui/GuiController.h"
#include "game/gui/Modal.h"
#include "tests/TestResources.h"

namespace game {

inline constexpr IServiceInitializer GuiServices[] = {
    GuiManagerInit, [](IIoC& ioc) { ioc.Register<IResourceManager, TestResources>(); }};

// The static canvas with its manager and the real content.
struct GuiTest : testing::Test {
  GuiTest() {
    ControllersManager::Init();
    TheGame::SetServices(GuiServices);
    canvas = SceneObject::Copy(*Resources::Load<SceneObject>("Gui/StaticCanvas"));
    Manager().OnGuiStackChanged +=
        [this](GuiControllerBase& view, bool opened) { story += (opened ? "+" : "-") + NameOf(view) + " "; };
    scene.Frames();
  }

  IGuiManager& Manager() { return *TheGame::ioc().getClass<IGuiManager>(); }
  std::string Story() { return std::exchange(story, {}); }
  // What a player sees, from back to front; "|" is the backdrop.
  std::string Seen() {
    std::map<int, std::string> layers;
    for (const SceneObject* child : canvas->Children()) {
      const Ref<Canvas> own = child->Find<Canvas>();
      const UiRect* rect = RectOf(*child);
      if (!child->IsActive() || !rect || (own && !own->IsEnabled()) || rect->AnchoredPosition().x > 0) continue;
      layers[own ? own->sortingOrder : 0] += (child->Find<Modal>() ? "|" : child->name) + " ";
    }
    std::string seen;
    for (const auto& [order, names] : layers) seen += names;
    return seen;
  }
  void Settle() { scene.Run(0.6); }
  void PressBack() {
    Input::Current().Press(KeyCode::Escape, true);
    scene.Frames();
    Input::Current().Press(KeyCode::Escape, false);
    Settle();
  }
  void Tap(Vec2 at) {
    Input::Current().Tap(at);
    scene.Frames(3);
  }

  // Makes an object from the text of a `.ui` file.
  SceneObject& Make(const std::string& ui) {
    const std::string path = "Gui/Test" + std::to_string(++m_made);
    TestScene::Put(path + ".ui", ui);
    return SceneObject::Copy(*Resources::Load<SceneObject>(path), {.parent = canvas});
  }

  TestScene scene{"[]", "build/content"};
  Ref<SceneObject> canvas;
  std::string story;

 private:
  int m_made = 0;
};

}  // namespace game
