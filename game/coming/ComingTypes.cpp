// Components and assets that documents name already and nobody has written yet, by the folder where they will stand. A name
// goes once its class is there.
#include "engine/assets/Record.h"

static const bool areExpected = [] {
  using engine::ExpectTypes;
  // player
  ExpectTypes(R"(
PlayerCollisionController PlayerController PlayerMoveController TackleController
)");
  // presentation
  ExpectTypes(R"(
AnimationSyncController BarrelSmokeNew_FX CameraEffectsManager ColorsMap DecalController DecalsManager
OutlineStateData PlayerDecalsController PlayerEffectController PlayerEffectDataContainer PlayerOutlineController
PlayerPortalContainer PlayerPortalController PlayerRagdollCreater PortalContainer PortalController RagdollController
RagdollOnKill RagdollPool RagdollSkeleton RagdollSkinController SceneDecalController VFXProvider
)");
  // rendering
  ExpectTypes(R"(
SubResolutionRendering
)");
  // weapons
  ExpectTypes(R"(
BackupWeaponController BuckshotWeaponController BulletWeaponController CameraAnimationController
EmptyMeleeWeaponController EmptyWeaponController FlamethrowerWeaponController MeleeWeaponController
PlayerWeaponController Projectile ProjectileLifeController RecoilController TracerController
UFPSCustomCameraController UFPSCustomWeaponController WeaponCameraController WeaponView WeaponVisualHelper
)");
  // abilities
  ExpectTypes(R"(
DashAbilityController DashAbilityEffectModel EmptyActiveAbilityController GrenadeAbilityController GrenadeController
GrenadeOutlineData HealingGrenadeAbilityController HealingGrenadeController InvincibilityAbilityController
InvisibilityAbilityController Landmine MarkerAbilityController MarkerController Minefield MinefieldAbilityController
PlayerAbilityController PlayerBuffController PlayerHealingController PlayerWeaponAbilityHandler Radar
RadarAbilityController RadarController RadarEffectController RadarInstance ScanerAbilityController
ShieldDomeAbilityController ShieldDomeAbilityEffectContainer ShieldDomeController StunAbilityController StunCone
)");
  // battle
  ExpectTypes(R"(
BattleModeController BattleSceneController ControlPoint ControlPointCollection DMEndBattleScoreTable
EndBattleBestPlayerBy EndBattlePlayerInfoView EndBattleScoreTablePlayer EndBattleScreenAnnotationController
EndBattleScreenPlayer EndBattleScreenPlayerCollection EndBattleScreenTableController JumpPadController KillsController
ObjectAvailabilityController OvertimeController PlayerPointCaptureController PointsController StuffController
StuffManager StuffSpawnController TDMEndBattleScoreTable WagonController WagonPlayersController
)");
  // bots
  ExpectTypes(R"(
BotController BotMoveController BotPool BotWeaponController
)");
  // input
  ExpectTypes(R"(
AutoAimIndicatorController CameraAimSensController CameraFOVController InputController PlayerCameraController
SpectatorCameraController SupportAimController TargetFinderController UIControlsController
)");
  // lobby
  ExpectTypes(R"(
ChangeNameDialog InventoryBackgroundScreen InventoryCameraController InventoryPlayerView InventoryPlayerViewNavigator
LobbyFooter MatchPendingScreen PlayerResourcesView ShopWepaonController StartBattleDialog TaskRewardView TaskSlotView
TasksView
)");
  // arsenal
  ExpectTypes(R"(
ArsenalLeveLineView CarouselVerticalScroller ChangeExtraWeaponDialog ChangeMainWeaponDialog GridsCellController
InventoryStartScreen LevelView PaintView PainterItem PlayerProgressView ScrollSwipeControl ShopWeaponRotator SkinItem
StartScreenSlotView StatsInfoView TierView TreeColumn UILine UISpline UpgradeButton UpgradeElement UpgradeTreeBuilder
WeaponArsenalScreen WeaponBlock WeaponGridBuilder WeaponRotation WeaponScreen WeaponScreenSlotView
WeaponSelectionScreen WeaponSlot WeaponSlotsWidget WeaponUpgradeInfoLine WeaponUpgradeScreen
)");
  // screens
  ExpectTypes(R"(
CharacterEditorBodyTypeView CharacterEditorScreen EditorScreenCategody EditorScreenItem FirstLoginScreen LookView
ProfileScreen RewardBooster
)");
  // tutorial
  ExpectTypes(R"(
HelpTooltip
)");
  return true;
}();
