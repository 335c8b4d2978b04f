#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/documents/SceneDocument.h"
#include "engine/core/Scene.h"

namespace engine {

// The open scenes, and the changes of them that were asked for.
class SceneList {
 public:
  static constexpr int Kept = 0;  // id of what belongs to no scene and stays

  static SceneList& Current();
  SceneList();

  void Ask(std::string_view name, LoadMode mode);
  std::shared_ptr<SceneLoad> AskAsync(std::string_view name, LoadMode mode);
  void AskUnload(std::string_view name) { m_requests.push_back({.unload = std::string(name)}); }
  // Once a frame, before everything else.
  void ApplyChanges();
  void CloseAll();

  const std::vector<Scene>& All() const { return m_scenes; }
  const Scene& Active() const;
  int ActiveId() const { return m_activeId; }
  std::vector<SceneObject*>& RootsOf(int id);
  std::vector<SceneObject*> Roots() const;

  Event<const Scene&, LoadMode> Loaded;
  Event<const Scene&> Unloaded, ActiveChanged;

 private:
  struct Open {
    int id;
    std::vector<SceneObject*> roots;
  };
  struct Request {
    std::string unload = {};  // or, if empty, the load below
    std::string name = {};
    LoadMode mode = LoadMode::Single;
    std::shared_ptr<SceneLoad> load = {};
    std::unique_ptr<SceneDocument> document = {};
    bool isAsync = false;
  };

  bool Advance(Request& request);
  void Activate(Request& request);
  void Unload(std::string_view name);
  void Close(int id);

  int m_lastId = Kept, m_activeId;
  std::vector<Scene> m_scenes;
  std::vector<int> m_sceneIds;  // of m_scenes
  std::vector<Open> m_open;     // kept objects and those made before the first scene stand in front
  std::vector<Request> m_requests;
};

}  // namespace engine
