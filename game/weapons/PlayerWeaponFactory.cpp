#include "game/weapons/PlayerWeaponFactory.h"

#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Format.h"
#include "game/meta/EquippedObjects.h"
#include "game/weapons/IWeaponController.h"

namespace game {

void PlayerWeaponFactory::CreateWeapon(std::string_view resourceName, const Hand& hand,
                                       Delegate<Ref<SceneObject>> result) {
  const auto place = [hand, result](Ref<SceneObject> weapon) {
    if (weapon && !hand.parent) {
      CinderLog::LogWarning("Looks like weapon holder for {0} already destroyed, weapon object will be destroyed",
                            weapon->name);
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

void PlayerWeaponFactory::CreateMainWeapon(const MainWeaponModel& equipped, const Hand& hand,
                                           Delegate<Ref<SceneObject>> result) {
  const ServerWeaponContainer* config = WeaponConfigs().Find(equipped.Id());
  if (config && config->ResourceName() == equipped.ServerContainer.ResourceName())
    return CreateWeapon(config->ResourceName(), hand, result);
  CinderLog::LogError("Unable to find preset server config with id {0}", equipped.Id());
  result(nullptr);
}

Ref<IWeaponController> PlayerWeaponFactory::CreateWeaponController(std::string_view subPath,
                                                                   std::string_view weaponName, const Hand& hand) {
  const Ref<SceneObject> made =
      Create(Format("Weapons/Prefabs/{0}/{1}{2}", hand.isFirstPerson ? "FPS" : "TPS", subPath, weaponName), hand);
  const Ref<IWeaponController> weapon = made ? made->Find<IWeaponController>() : nullptr;
  if (weapon) {
    weapon->DeactivateWeapon(true);
  } else {
    CinderLog::LogError("Create weapon is null. Weapon name:{0}", weaponName);
  }
  return weapon;
}

Ref<SceneObject> PlayerWeaponFactory::CreateActiveAbility(std::string_view abilityName, const Hand& hand) {
  return Create(Format("Abilities/ActiveAbilities/{0}/{1}", hand.isFirstPerson ? "FPS" : "TPS", abilityName), hand);
}

Ref<SceneObject> PlayerWeaponFactory::Create(const std::string& path, const Hand& hand) {
  const Ref<SceneObject> origin = TheGame::ioc().getClass<IResourceManager>()->GetResource<SceneObject>(path);
  if (!origin) return nullptr;
  SceneObject& copy = SceneObject::Copy(*origin);
  PlaceWeaponToHolder(copy, hand);
  return copy;
}

void PlayerWeaponFactory::PlaceWeaponToHolder(SceneObject& weapon, const Hand& hand) {
  weapon.SetParent(hand.parent, Keep::LocalPose);
  weapon.SetLocalPosition(hand.position);
  weapon.SetLocalRotation(FromEuler(hand.rotation));
}

}  // namespace game
