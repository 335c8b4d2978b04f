#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Scene.h"

namespace engine {

struct TestScene {  // an engine in an empty data folder, 60 frames a second, UTC from 2024-01-01
  explicit TestScene(std::string_view sceneDocument = "[]");
  void Frames(int count = 1);
  void Run(double seconds);
  bool RunUntil(std::function<bool()> holds, double limitSeconds = 10);
  template <class T> T& Add(std::string name = "Test");  // a new active object with a T
  static void Put(std::string_view path,
                  std::string text);  // a resource as if it stood in the built-in folder: "Gui/Dialogs/A.ui"
  std::string Log() const;            // "Error: ...", one record a line, since the last call
};

}  // namespace engine
