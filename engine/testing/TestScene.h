#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"

namespace engine {

// An engine for one test, with an empty data folder of its own. It makes 60 frames a second, begins at 2024-01-01 UTC,
// speaks English, and draws the same random numbers each time.
class TestScene {
 public:
  // `sceneDocument` is the list of the scene's objects. Without a content folder there are only the resources that Put
  // gave.
  explicit TestScene(std::string_view sceneDocument = "[]", const std::filesystem::path& content = {});
  ~TestScene();

  // Adds a resource as if it stood in the built-in folder, like "Gui/Dialogs/A.ui"; "project.json" replaces the
  // project's file. It is there until the running TestScene ends; if none is running, until the next one ends.
  static void Put(std::string_view path, std::string text);

  void Frames(int count = 1);
  void Run(double seconds);
  // False: `holds` didn't come true in time.
  bool RunUntil(const std::function<bool()>& holds, double limitSeconds = 10);

  // Adds a component to a new active object.
  template <class T> T& Add(std::string name = "Test") { return SceneObject::Create(std::move(name)).Add<T>(); }

  // The log since the last call: "Error: ...", one record a line.
  std::string Log();
  std::string Errors();  // the same, but only errors

 private:
  TemporaryFolder m_folder;
  std::unique_ptr<Engine> m_engine;
  std::string m_log;
};

}  // namespace engine
