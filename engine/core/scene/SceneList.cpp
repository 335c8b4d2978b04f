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

// Objects made before the first scene belong to a scene without a name, which the first LoadMode::Single closes.
SceneList::SceneList() : m_activeId(++m_lastId), m_open{{Kept}, {m_activeId}} {}

void SceneList::ApplyChanges() {
  for (Request& request : std::exchange(m_requests, {})) {
    if (!request.document) {
      Unload(request.name);
    } else if (!Advance(request)) {
      m_requests.push_back(std::move(request));
    }
  }
}

// Goes on with a load for a while. True: the load has ended.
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
  const int previous = m_activeId, id = ++m_lastId;
  m_open.push_back({id});
  if (request.mode == LoadMode::Single || Scenes::All().empty()) m_activeId = id;
  while (request.mode == LoadMode::Single && m_open.size() > 2) Close(m_open[1].id);

  const Scene scene{request.name, Project::Current().SceneIndex(request.name)};
  Find(id).scene = scene;
  Branch::EnterScene(request.document->Take(), id);
  RaiseGuarded(m_loaded, scene, request.mode);
  if (m_activeId != previous) RaiseGuarded(m_activeChanged, Scenes::Active());
  request.load->progress = 1;
  request.load->done = true;
  RaiseGuarded(request.load->Completed);
}

void SceneList::Unload(const std::string& name) {
  const auto open = std::ranges::find_if(m_open, [&](const Open& o) { return !name.empty() && o.scene.name == name; });
  if (open == m_open.end()) return Log::Error("The scene " + name + " is not open");
  if (Scenes::All().size() == 1) return Log::Error("The only scene can't be unloaded: " + name);
  Close(open->id);
}

void SceneList::Close(int id) {
  const bool wasActive = m_activeId == id;
  const auto stays = [id](const Open& open) { return open.id != id && !open.scene.name.empty(); };
  // Objects that end may create others in the active scene, so from here on another scene is active.
  if (wasActive) m_activeId = std::ranges::find_if(m_open, stays)->id;
  for (SceneObject* root : std::vector(RootsOf(id))) root->DestroyNow();
  const Scene closed = Find(id).scene;
  std::erase_if(m_open, [&](const Open& open) { return open.id == id; });
  if (closed.name.empty()) return;
  RaiseGuarded(m_unloaded, closed);
  if (wasActive) RaiseGuarded(m_activeChanged, Scenes::Active());
}

void SceneList::CloseAll() {
  m_requests.clear();
  constexpr int Rounds = 3;  // objects that end may create new ones
  for (std::size_t i = Rounds * m_open.size(); i-- > 0;) {
    for (SceneObject* root : std::vector(m_open[i % m_open.size()].roots)) root->DestroyNow();
  }
}

SceneList::Open& SceneList::Find(int id) {
  const auto open = std::ranges::find(m_open, id, &Open::id);
  if (open == m_open.end()) throw std::logic_error("the object belongs to no open scene");
  return *open;
}

void Scenes::Load(std::string_view name, LoadMode mode) {
  if (!LoadAsync(name, mode)) return Log::Error("There is no scene " + std::string(name));
  scenes->m_requests.back().isAsync = false;
}
std::shared_ptr<SceneLoad> Scenes::LoadAsync(std::string_view name, LoadMode mode) {
  std::unique_ptr<SceneDocument> document = SceneDocument::Open(name);
  if (!document) return nullptr;
  auto load = std::make_shared<SceneLoad>();
  scenes->m_requests.push_back(
      {.name = std::string(name), .mode = mode, .load = load, .document = std::move(document), .isAsync = true});
  return load;
}
void Scenes::Unload(std::string_view name) { scenes->m_requests.push_back({std::string(name)}); }

std::vector<Scene> Scenes::All() {
  std::vector<Scene> all;
  for (const SceneList::Open& open : scenes->m_open) {
    if (!open.scene.name.empty()) all.push_back(open.scene);
  }
  return all;
}
const Scene& Scenes::Active() { return scenes->Find(scenes->m_activeId).scene; }
void Scenes::KeepForever(SceneObject& root) { Branch::MoveToScene(root.Root(), SceneList::Kept); }
Event<const Scene&, LoadMode>& Scenes::Loaded() { return scenes->m_loaded; }
Event<const Scene&>& Scenes::Unloaded() { return scenes->m_unloaded; }
Event<const Scene&>& Scenes::ActiveChanged() { return scenes->m_activeChanged; }

std::vector<SceneObject*> Scenes::Roots() {
  std::vector<SceneObject*> all;
  for (const SceneList::Open& open : scenes->m_open) all.insert(all.end(), open.roots.begin(), open.roots.end());
  return all;
}

namespace {

Ref<SceneObject> FindActive(const std::function<bool(const SceneObject&)>& fits) {
  for (SceneObject* root : Scenes::Roots()) {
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
