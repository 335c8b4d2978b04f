#pragma once
#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Curve.h"
#include "engine/core/Scene.h"
#include "game/data/players/PlayerContainer.h"

namespace game {

enum class InputTrigger { None = -1, Left, Right, Both };

struct OffsetContainer {
  InputTrigger inputTrigger = InputTrigger::Left;
  float inputTimeThreshold = 1;  // seconds
  Curve transitionModifer;
  Vec3 defaultOffset{-0.5f, 1.35f, 2.5f}, inputOffset{-0.1f, 1.35f, 2.8f};
  float transitionSpeedToDefault = 0.25f, transitionSpeedToInput = 0.25f;
};
struct LookContainer {
  InputTrigger inputTrigger = InputTrigger::Left;
  float inputTimeThreshold = 1, transitionSpeed = 0.25f, defaultAngle = 0;
};
struct AnimationTrigger {  // the camera moves while the character is in this state
  std::string stateName = "StateName";
  Vec3 positionOffset{0.5f, 0.8f, 2.7f}, lookPointOffset{-0.7f, 1, 0};
  float time = 2;
  Curve curve;
};

struct LobbyCameraContainer : SerializableContainer {
  game::OffsetContainer offsetContainer;
  game::LookContainer lookContainer;
  std::vector<AnimationTrigger> animationTriggers;
  Vec3 characterEditorCameraPositionOffset{0.5f, 0.8f, 2.7f}, characterEditorLookPointOffset{-0.7f, 1, 0};
  LayerMask worldLayers;
  Ref<PlayerContainer> playerSettings;
  float targetRendererToggleDistance = 0.5f, cameraCollisionOffset = 0.5f;  // metres

  // The first trigger whose state's name suits; null: none.
  const AnimationTrigger* FindTrigger(const std::function<bool(std::string_view stateName)>& suits) const {
    const auto found = std::ranges::find_if(animationTriggers, suits, &AnimationTrigger::stateName);
    return found == animationTriggers.end() ? nullptr : &*found;
  }

  static void Fields(auto&& field) {
    using T = LobbyCameraContainer;
    field(Names<&T::offsetContainer, &T::lookContainer, &T::animationTriggers, &T::characterEditorCameraPositionOffset,
                &T::characterEditorLookPointOffset, &T::worldLayers, &T::playerSettings,
                &T::targetRendererToggleDistance, &T::cameraCollisionOffset>);
  }
};

// The camera of whoever watches others.
struct SpectatorCameraContainer : SerializableContainer {
  Vec3 offset{-0.5f, 1.35f, 2.5f};                        // where the camera is, seen from the player whom it shows
  LayerMask worldLayers;                                  // the camera can't pass them
  float timeToWaitBeforeDeath = 2, cameraFlightTime = 1;  // seconds

  static void Fields(auto&& field) {
    using T = SpectatorCameraContainer;
    field(Names<&T::offset, &T::worldLayers, &T::timeToWaitBeforeDeath, &T::cameraFlightTime>);
  }
};

struct LobbyPlayerContainer : Asset {
  float speedDump = 3, rotationDump = 20;
  Curve playerSpeedModifer, playerRotationModifer;
  float obstacleDistance = 1.85f, joystickDeadZone = 0.15f;

  static void Fields(auto&& field) {
    using T = LobbyPlayerContainer;
    field(Names<&T::speedDump, &T::rotationDump, &T::playerSpeedModifer, &T::playerRotationModifer,
                &T::obstacleDistance, &T::joystickDeadZone>);
  }
};

}  // namespace game
