#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "engine/core/Scene.h"
#include "game/meta/EquippedObjects.h"
#include "game/rendering/ShadowPrimitiveData.h"

namespace engine {
class Camera;
class CharacterController;
class NetObject;
}  // namespace engine

namespace game {

struct IGamePlayerController;
struct IPlayerController;
struct IPointsController;
class FloatingNickname;

enum class Team : std::uint8_t { none, red, blue };  // sent as a number, and in payloads by name

// One character in the scene, in the lobby or in a battle. Its controller owns it; others keep a Ref.
struct PlayerModel : Tracked {
  std::string ID;                         // profile id; of a bot: the bot's
  bool IsPlayer = true, IsLocal = false;  // a person; owned by this client
  game::Team Team = game::Team::none;
  std::string PlayerNickname;
  Ref<SceneObject> PlayerTransform, CameraHolder;
  Ref<Camera> MainCamera;
  Ref<NetObject> PhotonView;
  SelectedWeaponsAndAbilities Weapons;
  std::vector<ShadowPrimitiveData> ShadowData;

  Ref<IGamePlayerController> Controller;  // in a battle
  Ref<IPointsController> PointsController;
  Ref<engine::CharacterController> CharacterController;

  Ref<IPlayerController> LobbyController;  // in the lobby
  Ref<FloatingNickname> Nickname;
};

}  // namespace game
