#pragma once
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"

namespace engine {

// A canvas in pixels on which a test places what it touches.
struct UiTest : testing::Test {
  TestScene scene;
  SceneObject& canvas = scene.Add<Canvas>().Object();
  Input& input = Input::Current();

  template <class T> T& Add(std::string name, Rect area, SceneObject& parent) {
    SceneObject& object = SceneObject::Create(std::move(name), parent);
    UiRect& rect = object.Add<UiRect>();
    rect.SetAnchors({0, 0}, {0, 0});
    rect.SetPivot({0, 0});
    rect.SetAnchoredPosition(area.min);
    rect.SetSizeDelta(area.size);
    object.Add<Image>();
    return object.Add<T>();
  }
  template <class T> T& Add(std::string name, Rect area) { return Add<T>(std::move(name), area, canvas); }
};

}  // namespace engine
