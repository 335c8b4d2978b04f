#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "engine/core/Scene.h"
#include "game/gui/PageType.h"

namespace engine {
class Collider;
struct RoomPlayer;
struct Sprite;
}  // namespace engine

namespace game {

enum class EmotionType : std::int16_t { None, Wave, Fuck };  // sent to the room
enum class ObjectType { Unknown = -1, Actor = 0, World = 2 };

// What one can do with something in the lobby. A tree: an entry opens a page, plays an emote, or holds more entries.
struct Interaction {
  enum class Type { Back = -1, NestedInteractions, OpenPage, Emote };
  std::string Name;
  Ref<Sprite> Icon;
  Type InteractionType = Type::NestedInteractions;
  std::vector<Interaction> NestedInteractions;
  PageType Page = PageType::None;
  EmotionType Emotion = EmotionType::None;
  bool IsDifferentFrom(const Interaction&) const;  // children are only counted
};

class InteractableObject : public Component {
 public:
  static const std::vector<Ref<InteractableObject>>& All();
  static Ref<InteractableObject> Find(const Collider& trigger);
  std::string Name() const;  // the player's, if it stands for one
  ObjectType Type() const;
  Vec3 GetCenter() const;
  const game::Interaction& Interaction() const;
  Ref<Sprite> Icon() const;
  void SetIcon(Ref<Sprite>);
  Ref<RoomPlayer> PhotonPlayer() const;
  void SetPlayer(Ref<RoomPlayer>);
};

struct LobbyEmojiController : Component {  // beside each character
  void Emote(EmotionType);                 // for the whole room
};

}  // namespace game
