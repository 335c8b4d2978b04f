// Registers the designers' data that has no code of its own.
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "game/data/MapInfoContainer.h"
#include "game/data/ModeContainers.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/data/UnreadContainers.h"
#include "game/data/abilities/RadarAbilityEffectContainer.h"
#include "game/data/players/BotContainers.h"
#include "game/data/players/LobbyContainers.h"
#include "game/data/players/TackleContainer.h"

namespace game {
namespace {

template <class... Containers> struct AllRegistered : Registered<Containers>... {};
const AllRegistered<AutoExposureContainer, BotsConfigContainer, ControlPointContainer, DamageEffectsContainer,
                    GlobalBattleSettingsContainer, GlobalSaturationContainer, GraphicEffectsContainer,
                    HealEffectContainer, LayoutPreset, LobbyCameraContainer, LobbyPlayerContainer, MapInfoContainer,
                    RadarAbilityEffectContainer, RagdollContainer, SpectatorCameraContainer, SubResolutionContainer,
                    TackleContainer, TrajectoryContainer, WagonContainer, WeaponPainterContainer>
    registered;

}  // namespace
}  // namespace game
