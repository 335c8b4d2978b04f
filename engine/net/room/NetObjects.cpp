#include "engine/net/room/NetObjects.h"

#include <set>

#include "engine/core/Guard.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

std::string NameOfPlayer(Actor actor) {
  const auto player = Room::Current().Player(actor);
  return "Player " + std::to_string(actor.number) + (player ? " (" + player->name + ")" : "");
}

Ref<Component> FindObserved(const SceneObject& object, const std::string& type) {
  for (Component* component : object.Components()) {
    if (NameOf(*component) == type) return component;
  }
  return nullptr;
}

Bytes WritePart(const SceneObject& object, const std::string& type) {
  const auto component = FindObserved(object, type);
  auto* state = dynamic_cast<NetState*>(component.Get());
  if (!state) return {};
  ByteWriter part;
  Guarded(*component, "WriteState", [&] { state->WriteState(part); });
  if (part.Written().size() <= LongestStatePart) return part.Written();
  Log::Error("The state of " + type + " on " + object.name + " is too long to be sent");
  return {};
}

}  // namespace

NetObjects::NetObjects() {
  Scenes::Loaded() += [this](const Scene&, LoadMode) { RegisterScenes(); };
  Scenes::Unloaded() += [this](const Scene&) { RegisterScenes(); };
  RegisterScenes();
}

// Registers each NetObject of the scenes that has a netId; inactive ones, too, since a call may activate them.
void NetObjects::RegisterScenes() {
  std::set<int> ids;
  for (const auto& object : Scenes::FindAll<NetObject>(Which::All)) {
    if (object->netId <= 0 || object->netId >= IdsPerActor) continue;
    if (!ids.insert(object->netId).second) {
      Log::Error("Two things of the open scenes have the netId " + std::to_string(object->netId) + ": only " +
                 object->Object().Path() + " hears the others");
    }
    object->m_rootId = 0;
    Register(*object);
  }
}

void NetObjects::EnterRoom() {
  m_lastStates.clear();
  std::erase_if(m_objects, [](const auto& entry) { return !entry.second || entry.first >= IdsPerActor; });
  for (const auto& [id, object] : m_objects) object->m_owner = {};
}

Ref<NetObject> NetObjects::Find(int id) const {
  const auto found = m_objects.find(id);
  return found == m_objects.end() ? nullptr : found->second;
}

int NetObjects::NewId() {
  const Actor me = Room::Current().Me().actor;
  if (std::exchange(m_idsOf, me) != me) m_lastId = 0;
  int id = 0;
  do {
    m_lastId = m_lastId % (IdsPerActor - 1) + 1;
    id = me.number * IdsPerActor + m_lastId;
  } while (Find(id));
  return id;
}

Ref<SceneObject> NetObjects::FindTemplate(const std::string& name) const {
  const Ref<SceneObject> found = findTemplate ? findTemplate(name) : nullptr;
  if (found && found->Find<NetObject>()) return found;
  Log::Error("There is no template \"" + name + "\" with a NetObject on its root");
  return nullptr;
}

SceneObject& NetObjects::Build(const SceneObject& original, const Spawn& spawn) {
  const auto prepare = [&](SceneObject& copy) {
    const auto objects = copy.FindAllInChildren<NetObject>(Which::All);
    for (std::size_t i = 0; i < objects.size(); ++i) {
      NetObject& object = *objects[i];
      object.netId = spawn.ids[i];
      object.m_rootId = spawn.ids.front();
      object.m_owner = spawn.owner;
      object.m_owned = spawn.owned;
      object.m_data = spawn.data;
      Register(object);
    }
  };
  SceneObject& copy =
      SceneObject::Copy(original, {.position = spawn.position, .rotation = spawn.rotation, .prepare = prepare});
  for (const auto& component : copy.FindAll<Component>()) {
    if (auto* created = dynamic_cast<NetCreated*>(component.Get())) {
      Guarded(*component, "OnNetCreated", [&] { created->OnNetCreated(spawn.data); });
    }
  }
  return copy;
}

void NetObjects::TakeSpawn(const NetValues& values, const Caller& sender) {
  const auto wish = Match<std::vector<std::int32_t>, std::uint8_t, std::string, Vec3, Quat, Bytes>(values);
  const bool isInWorld = wish && glm::length(std::get<3>(*wish)) < FarthestPlace;
  const auto data = isInWorld ? Unnest(std::get<5>(*wish)) : std::nullopt;
  if (!data) return Log::Warning(NameOfPlayer(sender.player) + " created something that can't be read");
  const auto& [ids, owned, name, position, rotation, packed] = *wish;
  const auto original = FindTemplate(name);
  if (!original) return;
  if (original->FindAllInChildren<NetObject>(Which::All).size() != ids.size()) {
    return Log::Warning(NameOfPlayer(sender.player) + " has another \"" + name + "\" than we have");
  }
  Build(*original,
        {ids, Owned{owned}, Owned{owned} == Owned::ByMe ? sender.player : Actor{}, name, position, rotation, *data});
}

// An object that isn't here may have ended with its scene, or a moment ago: that's no fault.
void NetObjects::TakeDestroy(const NetValues& values) {
  const auto wish = Match<std::int32_t>(values);
  const auto object = wish ? Find(std::get<0>(*wish)) : nullptr;
  if (!object || object->Object().Find<NetLasting>()) return;
  if (object->m_rootId != 0 || object->mayGo) object->Object().Destroy();
}

void NetObjects::TakeOwner(const NetValues& values) {
  const auto change = Match<std::int32_t, Actor>(values);
  const auto object = change ? Find(std::get<0>(*change)) : nullptr;
  if (object && object->IsForWhoNeedsIt()) object->m_owner = std::get<1>(*change);
}

void NetObjects::TakeCall(const NetValues& values, const Caller& sender) {
  const auto call = Match<std::int32_t, std::uint8_t, Actor, std::string, Bytes>(values);
  const auto arguments = call ? Unnest(std::get<4>(*call)) : std::nullopt;
  if (!arguments) return Log::Warning(NameOfPlayer(sender.player) + " sent a call that can't be read");
  if (const auto object = Find(std::get<0>(*call))) object->CallHere(std::get<3>(*call), *arguments, sender);
}

void NetObjects::TakeStates(Actor sender, std::span<const std::uint8_t> bytes) {
  const auto packet = ReadStates(bytes);
  if (!packet) return Log::Warning(NameOfPlayer(sender) + " sent states that can't be read");
  const auto [last, isFirst] = m_lastStates.try_emplace(sender, packet->number);
  if (!isFirst && static_cast<std::int32_t>(packet->number - last->second) <= 0) return;
  last->second = packet->number;
  for (const auto& [id, news] : packet->objects) {
    if (const auto object = Find(id)) object->TakeState(sender, news);
  }
}

StatePacket NetObjects::CollectStates() {
  std::erase_if(m_objects, [](const auto& entry) { return !entry.second; });
  StatePacket packet;
  std::vector<Bytes> parts;
  for (const auto& [id, object] : std::map(m_objects)) {  // a copy, since whoever writes a state may create objects
    if (!object || object->observed.empty() || !object->Object().IsActive()) continue;
    if (!object->IsMine()) {
      object->m_written = {};
      continue;
    }
    parts.clear();
    for (const std::string& type : object->observed) parts.push_back(WritePart(object->Object(), type));
    packet.objects.push_back({id, object->m_written.News(parts)});
  }
  if (!packet.objects.empty()) packet.number = ++m_stateNumber;
  return packet;
}

void NetObject::TakeState(Actor sender, const Bytes& news) {
  const auto controller = Controller();
  if (!controller || controller->actor != sender || IsMine()) return;
  if (std::exchange(m_readFrom, sender) != sender) m_read = {};
  const auto parts = m_read.Read(news, observed.size());
  if (!parts) return AskForState();
  for (std::size_t i = 0; i < observed.size(); ++i) {
    const auto component = FindObserved(Object(), observed[i]);
    auto* reading = dynamic_cast<NetState*>(component.Get());
    if (!reading) continue;
    ByteReader reader((*parts)[i]);
    Guarded(*component, "ReadState", [&] { reading->ReadState(reader); });
  }
}

}  // namespace engine
