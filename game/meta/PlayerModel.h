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

enum class Team : std::uint8_t { none, red, blue };  // sent by number and by name: change neither

// One character in the scene, in the lobby or in a battle. Its controller owns it; others keep a Ref.
struct PlayerModel : Tracked {
  std::string ID;        // a person's profile id, or the bot's id
  bool IsPlayer = true;  // a person, not a bot; in the lobby true only for this client's own player
  bool IsLocal = false;  // this client's own player
  game::Team Team = game::Team::none;
  std::string PlayerNickname;
  Ref<SceneObject> PlayerTransform, CameraHolder;
  Ref<Camera> MainCamera;
  Ref<NetObject> PhotonView;
  SelectedWeaponsAndAbilities Weapons;
  std::vector<ShadowPrimitiveData> ShadowData;

  Ref<IGamePlayerController> Controller;  // only in a battle
  Ref<IPointsController> PointsController;
  Ref<engine::CharacterController> CharacterController;

  Ref<IPlayerController> LobbyController;  // only in the lobby
  Ref<FloatingNickname> Nickname;
};

}  // namespace game
