#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Scene.h"
#include "engine/net/NetObject.h"

namespace engine {

// The copies of the room's objects in this process, by id, and what the other clients say about them.
class NetObjects {
 public:
  NetObjects();

  Ref<NetObject> Find(int id) const;
  int NewId();
  std::function<Ref<SceneObject>(std::string_view name)> findTemplate;

  struct Spawn {
    std::vector<std::int32_t> ids;
    Owned owned = Owned::ByMe;
    Actor owner;
    std::string name;
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
    NetValues data;
  };
  Ref<SceneObject> FindTemplate(const std::string& name) const;  // logs an error if there is none
  SceneObject& Build(const SceneObject& original, const Spawn& spawn);

  // Messages of other clients. Calls and states are ignored if their sender has no right to them.
  void TakeSpawn(const NetValues& values, const Caller& sender);
  void TakeDestroy(const NetValues& values);
  void TakeOwner(const NetValues& values);
  void TakeCall(const NetValues& values, const Caller& sender);
  void TakeStates(Actor sender, std::span<const std::uint8_t> bytes);

  StatePacket CollectStates();  // of all that I control
  // Forgets the objects that players created in an earlier room. They stay in the scene.
  void EnterRoom();

 private:
  void RegisterScenes();
  void Register(NetObject& object) { m_objects[object.netId] = object; }

  std::map<int, Ref<NetObject>> m_objects;
  std::map<Actor, std::uint32_t> m_lastStates;
  std::uint32_t m_stateNumber = 0;
  int m_lastId = 0;
  Actor m_idsOf;
};

}  // namespace engine
