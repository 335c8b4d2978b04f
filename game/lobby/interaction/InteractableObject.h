#pragma once
#include <string>
#include <vector>

#include "game/lobby/interaction/Interaction.h"

namespace engine {
class Collider;
struct RoomPlayer;
}  // namespace engine

namespace game {

enum class ObjectType { Unknown = -1, Actor = 0, World = 2 };

// A thing or another player in the lobby that offers interactions to whoever stands in its trigger.
class InteractableObject : public Component {
 public:
  static Ref<InteractableObject> Find(const Collider& trigger);

  std::string Name() const;  // the player's name, if the object stands for a player
  ObjectType Type() const { return m_type; }
  Vec3 GetCenter() const;
  const game::Interaction& Interaction() const { return m_interaction; }
  void SetInteractions(std::vector<InteractionData> stored);

  Ref<Sprite> Icon() const { return m_icon; }
  void SetIcon(Ref<Sprite> icon) { m_icon = icon; }
  Ref<RoomPlayer> PhotonPlayer() const { return m_photonPlayer; }
  bool IsPlayer() const { return bool(m_photonPlayer); }
  void SetPlayer(Ref<RoomPlayer> player) { m_photonPlayer = player; }

  void OnCreate() override;
  void OnDestroy() override;
  static void Fields(auto&& field) {
    using T = InteractableObject;
    field(Names<&T::m_type, &T::m_interactions>);
    field(Names<&T::m_center>, Optional);
  }

 private:
  ObjectType m_type = ObjectType::World;
  Ref<SceneObject> m_center;
  std::vector<InteractionData> m_interactions;
  game::Interaction m_interaction;
  Ref<Collider> m_trigger;
  Ref<Sprite> m_icon;
  Ref<RoomPlayer> m_photonPlayer;
};

}  // namespace game
