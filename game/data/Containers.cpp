// Designer data with little or no code of its own.
#include <algorithm>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "game/data/MapInfoContainer.h"
#include "game/data/ModeContainers.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/data/TunedContainers.h"
#include "game/data/abilities/AbilitySkinsContainer.h"
#include "game/data/abilities/RadarAbilityEffectContainer.h"
#include "game/data/players/BotContainers.h"
#include "game/data/players/InputSettingsContainer.h"
#include "game/data/players/LobbyContainers.h"
#include "game/data/players/TackleContainer.h"
#include "game/data/settings/SettingsModel.h"

namespace game {

Ref<Material> AbilitySkinsContainer::GetMaterial(bool fpv, AbilitySkinType type) const {
  const AbilitySkinsData* skin = FindBy(skinsData, type, &AbilitySkinsData::type);
  const Ref<Material> original = !skin ? nullptr : fpv ? skin->materialFpv : skin->materialTpv;
  if (!original) return nullptr;
  Material& material = CopyAsset(*original);
  material.SetKeyword(fpv ? skin->keywordFpv : skin->keywordTpv, true);
  return material;
}

const InertionData* InertionDataCollection::GetData(std::string_view id) const {
  return FindBy(inertionData, id, &InertionData::id);
}

float JoystickContainer::DeadZoneVAngle() const {
  return useSettings ? SettingsModel::Instance().CurrentConfig().JoystickVDeadZone : deadZoneVAngle;
}
float JoystickContainer::DeadZoneHAngle() const {
  return useSettings ? SettingsModel::Instance().CurrentConfig().JoystickHDeadZone : deadZoneHAngle;
}

namespace {

template <class... Containers> struct AllRegistered : Registered<Containers>... {};
const AllRegistered<AbilitySkinsContainer, BotsConfigContainer, ControlPointContainer, DamageEffectsContainer,
                    GlobalBattleSettingsContainer, GlobalSaturationContainer, GraphicEffectsContainer,
                    HealEffectContainer, InputSettingsContainer, JoystickContainer, LobbyCameraContainer,
                    LobbyPlayerContainer, MapInfoContainer, PlayerCollisionSettingsContainer,
                    RadarAbilityEffectContainer, RagdollContainer, ShootIndicatorContainer, SpectatorCameraContainer,
                    SubResolutionContainer, TackleContainer, WagonContainer>
    registered;

}  // namespace
}  // namespace game
