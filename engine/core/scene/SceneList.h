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
  static constexpr int Kept = 0;  // the id for objects that stay when scenes change

  static SceneList& Current();
  SceneList();

  // Called once a frame, before everything else.
  void ApplyChanges();
  void CloseAll();

  int ActiveId() const { return m_activeId; }
  std::vector<SceneObject*>& RootsOf(int id) { return Find(id).roots; }

 private:
  friend struct Scenes;
  struct Open {
    int id;
    Scene scene = {"", -1};  // no name: for objects that are kept, or were made before the first scene
    std::vector<SceneObject*> roots = {};
  };
  struct Request {
    std::string name;
    LoadMode mode = LoadMode::Single;
    std::shared_ptr<SceneLoad> load = {};
    std::unique_ptr<SceneDocument> document = {};  // none: asks to unload the scene
    bool isAsync = false;
  };

  bool Advance(Request& request);
  void Activate(Request& request);
  void Unload(const std::string& name);
  void Close(int id);
  Open& Find(int id);

  int m_lastId = Kept, m_activeId;
  std::vector<Open> m_open;  // sorted by id
  std::vector<Request> m_requests;
  Event<const Scene&, LoadMode> m_loaded;
  Event<const Scene&> m_unloaded, m_activeChanged;
};

}  // namespace engine
