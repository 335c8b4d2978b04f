#pragma once
#include <functional>
#include <string>
#include <vector>
#include "game/data/AbilitySkinsContainer.h"
#include "game/meta/PlayerAppearance.h"
#include "game/player/PlayerComponent.h"

namespace engine {
class Renderer;
}

namespace game {

struct ArmorAbility;
struct PlayerSkinContainer;

// The looks of a character in a room. The owner's client tells the others.
class RuntimePlayerSkinController : public PlayerComponent {
 public:
  const PlayerAppearance* Configuration() const;  // null: not dressed yet
  Ref<PlayerSkinContainer> SkinContainer() const;
  Ref<SceneObject> HeadPoint() const;
  std::vector<Ref<ArmorAbility>> GetAllAbilities() const;
  std::string GetBodyPartId(BodyPart) const;

  void SendCurrentConfiguration();  // the profile's
  void SendCurrentConfiguration(const PlayerAppearance&);
  void SetBodyPart(BodyPart, std::string id);
  void SetBodyType(BodyType);

  void EnableThirdPersonRenderers(bool);
  void ForAllThirdPersonRenderersDo(std::function<void(Renderer&)>);
  void SetMaterialForSkin(AbilitySkinType, bool fpv);  // None: its own

  Event<> Updated;                                  // by this client
  Event<> RemoteUpdated;                            // by its owner's
  static void SetRemoveAdditionalComponents(bool);  // for all characters
};

}  // namespace game
