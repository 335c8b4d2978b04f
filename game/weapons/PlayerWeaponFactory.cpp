#include "game/weapons/PlayerWeaponFactory.h"

#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Format.h"

namespace game {

void PlayerWeaponFactory::CreateWeapon(std::string_view resourceName, const Hand& hand,
                                       Delegate<Ref<SceneObject>> result) {
  const auto place = [hand, result](Ref<SceneObject> weapon) {
    if (weapon && !hand.parent) {
      CinderLog::LogWarning("Nobody holds {0} any more", weapon->name);
      weapon->Destroy();
      return result(nullptr);
    }
    if (weapon) PlaceWeaponToHolder(*weapon, hand);
    result(weapon);
  };
  using enum OperationPriority;
  TheGame::ioc().getClass<IWeaponFactory>()->GetWeapon(
      resourceName, hand.isFirstPerson ? WeaponVisionType::FirstPerson : WeaponVisionType::ThirdPerson,
      hand.isFirstPerson ? High : Medium, place);
}

Ref<SceneObject> PlayerWeaponFactory::CreateActiveAbility(std::string_view abilityName, const Hand& hand) {
  const std::string path = Format("Abilities/ActiveAbilities/{0}/{1}", hand.isFirstPerson ? "FPS" : "TPS", abilityName);
  const Ref<SceneObject> origin = TheGame::ioc().getClass<IResourceManager>()->GetResource<SceneObject>(path);
  if (!origin) return nullptr;
  SceneObject& ability = SceneObject::Copy(*origin);
  PlaceWeaponToHolder(ability, hand);
  return ability;
}

void PlayerWeaponFactory::PlaceWeaponToHolder(SceneObject& weapon, const Hand& hand) {
  weapon.SetParent(hand.parent, Keep::LocalPose);
  weapon.SetLocalPosition(hand.position);
  weapon.SetLocalRotation(FromEuler(hand.rotation));
}

}  // namespace game
