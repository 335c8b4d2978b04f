#include "engine/core/scene/SceneList.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "engine/core/Branch.h"
#include "engine/core/Engine.h"
#include "engine/core/Guard.h"
#include "engine/core/Log.h"
#include "engine/core/Project.h"

namespace engine {

namespace {

constexpr std::chrono::milliseconds BuildTimeEachFrame(8);
constexpr float BuiltShare = 0.9f;

Global<SceneList> scenes;

}  // namespace

SceneList& SceneList::Current() { return *scenes; }

// Objects made before the first scene have a place of their own, which ends with the first single load.
SceneList::SceneList() : m_activeId(++m_lastId), m_open{{Kept, {}}, {m_activeId, {}}} {}

void SceneList::Ask(std::string_view name, LoadMode mode) {
  if (AskAsync(name, mode)) {
    m_requests.back().isAsync = false;
  } else {
    Log::Error("There is no scene " + std::string(name));
  }
}

std::shared_ptr<SceneLoad> SceneList::AskAsync(std::string_view name, LoadMode mode) {
  std::unique_ptr<SceneDocument> document = SceneDocument::Open(name);
  if (!document) return nullptr;
  auto load = std::make_shared<SceneLoad>();
  m_requests.push_back(
      {.name = std::string(name), .mode = mode, .load = load, .document = std::move(document), .isAsync = true});
  return load;
}

void SceneList::ApplyChanges() {
  for (Request& request : std::exchange(m_requests, {})) {
    if (!request.unload.empty()) {
      Unload(request.unload);
    } else if (!Advance(request)) {
      m_requests.push_back(std::move(request));
    }
  }
}

// Builds for a while; true once the load has ended.
bool SceneList::Advance(Request& request) {
  const bool isAbandoned = !request.load->allowActivation && request.load.use_count() == 1;
  if (isAbandoned || request.load->isGivenUp) return true;

  const bool buildsAtOnce = !request.isAsync || Engine::Current().Settings().fixedFrame > 0;
  const auto end = std::chrono::steady_clock::now() + BuildTimeEachFrame;
  bool isBuilt = false;
  do {
    isBuilt = !request.document->BuildNext();
  } while (!isBuilt && (buildsAtOnce || std::chrono::steady_clock::now() < end));

  request.load->progress = isBuilt ? BuiltShare : request.document->Progress() * BuiltShare;
  if (!isBuilt || !request.load->allowActivation) return false;
  Activate(request);
  return true;
}

void SceneList::Activate(Request& request) {
  const int previous = m_activeId;
  const int id = ++m_lastId;
  m_open.push_back({id, {}});
  if (request.mode == LoadMode::Single || m_scenes.empty()) m_activeId = id;
  if (request.mode == LoadMode::Single) {
    const std::vector<Open>& open = m_open;
    std::vector<int> closing;
    for (const Open& scene : open) {
      if (scene.id != Kept && scene.id != id) closing.push_back(scene.id);
    }
    for (const int old : closing) Close(old);
  }

  const Scene scene{request.name, Project::Current().SceneIndex(request.name)};
  m_scenes.push_back(scene);
  m_sceneIds.push_back(id);
  Branch::EnterScene(request.document->Take(), id);
  RaiseGuarded(Loaded, scene, request.mode);
  if (m_activeId != previous) RaiseGuarded(ActiveChanged, Active());
  request.load->progress = 1;
  request.load->done = true;
  RaiseGuarded(request.load->Completed);
}

void SceneList::Unload(std::string_view name) {
  const auto scene =
      std::find_if(m_scenes.begin(), m_scenes.end(), [&](const Scene& open) { return open.name == name; });
  if (scene == m_scenes.end()) return Log::Error("The scene " + std::string(name) + " is not open");
  if (m_scenes.size() == 1) return Log::Error("The only scene can't be unloaded: " + std::string(name));
  Close(m_sceneIds[static_cast<std::size_t>(scene - m_scenes.begin())]);
}

void SceneList::Close(int id) {
  for (SceneObject* root : std::vector(RootsOf(id))) root->DestroyNow();
  std::erase_if(m_open, [&](const Open& open) { return open.id == id; });

  const auto position = std::find(m_sceneIds.begin(), m_sceneIds.end(), id) - m_sceneIds.begin();
  if (position == std::ssize(m_sceneIds)) return;
  const Scene closed = m_scenes[static_cast<std::size_t>(position)];
  m_scenes.erase(m_scenes.begin() + position);
  m_sceneIds.erase(m_sceneIds.begin() + position);
  const bool wasActive = m_activeId == id;
  if (wasActive && !m_sceneIds.empty()) m_activeId = m_sceneIds.front();
  RaiseGuarded(Unloaded, closed);
  if (wasActive && !m_sceneIds.empty()) RaiseGuarded(ActiveChanged, Active());
}

void SceneList::CloseAll() {
  m_requests.clear();
  for (std::size_t i = m_open.size(); i-- > 0;) {
    for (SceneObject* root : std::vector(m_open[i].roots)) root->DestroyNow();
  }
}

const Scene& SceneList::Active() const {
  static const Scene none{"", -1};
  const auto id = std::find(m_sceneIds.begin(), m_sceneIds.end(), m_activeId);
  return id == m_sceneIds.end() ? none : m_scenes[static_cast<std::size_t>(id - m_sceneIds.begin())];
}

std::vector<SceneObject*>& SceneList::RootsOf(int id) {
  for (Open& open : m_open) {
    if (open.id == id) return open.roots;
  }
  throw std::logic_error("the object belongs to no open scene");
}

std::vector<SceneObject*> SceneList::Roots() const {
  std::vector<SceneObject*> all;
  for (const Open& open : m_open) all.insert(all.end(), open.roots.begin(), open.roots.end());
  return all;
}

void Scenes::Load(std::string_view name, LoadMode mode) { scenes->Ask(name, mode); }
std::shared_ptr<SceneLoad> Scenes::LoadAsync(std::string_view name, LoadMode mode) {
  return scenes->AskAsync(name, mode);
}
void Scenes::Unload(std::string_view name) { scenes->AskUnload(name); }
const std::vector<Scene>& Scenes::All() { return scenes->All(); }
const Scene& Scenes::Active() { return scenes->Active(); }
void Scenes::KeepForever(SceneObject& root) { Branch::MoveToScene(root.Root(), SceneList::Kept); }
Event<const Scene&, LoadMode>& Scenes::Loaded() { return scenes->Loaded; }
Event<const Scene&>& Scenes::Unloaded() { return scenes->Unloaded; }
Event<const Scene&>& Scenes::ActiveChanged() { return scenes->ActiveChanged; }
std::vector<SceneObject*> Scenes::Roots() { return scenes->Roots(); }

namespace {

Ref<SceneObject> FindActive(const std::function<bool(const SceneObject&)>& fits) {
  for (SceneObject* root : scenes->Roots()) {
    for (SceneObject* object : Branch::All(*root)) {
      if (object->IsActive() && fits(*object)) return object;
    }
  }
  return nullptr;
}

}  // namespace

Ref<SceneObject> Scenes::FindNamed(std::string_view name) {
  return FindActive([&](const SceneObject& object) { return object.name == name; });
}
Ref<SceneObject> Scenes::FindTagged(std::string_view tag) {
  return FindActive([&](const SceneObject& object) { return object.tag == tag; });
}

}  // namespace engine
