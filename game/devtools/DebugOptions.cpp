#include "game/devtools/DebugOptions.h"

#include "engine/core/Engine.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/Config.h"
#include "game/data/settings/SettingsModel.h"
#include "game/devtools/ConsoleView.h"
#include "game/devtools/FreeCamera.h"
#include "game/devtools/Tuning.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/IGuiManager.h"
#include "game/meta/IGameModel.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/IPlayerMoveController.h"
#include "game/presentation/outline/OutlineStateData.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "game/rendering/IQualitySettingsManager.h"
#include "game/rendering/studio/LightProbeAsset.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/IWeaponController.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

constexpr TunedSource Set{[] { return TunedRecord(SettingsModel::Instance().CurrentConfig()); },
                          [] {
                            SettingsModel& model = SettingsModel::Instance();
                            model.SelectConfig(model.CurrentConfig());
                          },
                          Tuning::IsFromTables};

TunedRecord Tune(Ref<Tracked> object) { return object ? TunedRecord(*object) : TunedRecord(); }

// The preset of what the local player holds; all weapons with the same name share it.
TunedRecord TunePreset(const IEquippedObject& equipped) { return Tune(dynamic_cast<Asset*>(equipped.Preset().Get())); }

Ref<PlayerModel> LocalPlayer() {
  const auto scene = FindController<IBattleSceneController>();
  return scene ? scene->MyPlayer() : nullptr;
}

std::vector<Ref<IWeaponPreset>> WeaponsOf(bool isMelee) {
  std::vector<Ref<IWeaponPreset>> presets;
  const Ref<IWeaponFactory> factory = TheGame::ioc().getClass<IWeaponFactory>();
  for (const RemoteWeaponConfig& weapon : Model().GameConfig().weapons) {
    const Ref<IWeaponPreset> preset = factory->GetWeaponPreset(weapon.sid);
    if (preset && (preset->Type() == WeaponType::Melee) == isMelee && !std::ranges::count(presets, preset))
      presets.push_back(preset);
  }
  return presets;
}
bool IsChosen(bool isMelee) { return WeaponToTune() && (WeaponToTune()->Type() == WeaponType::Melee) == isMelee; }

TunedRecord TuneGun() {
  if (IsChosen(/*isMelee=*/false)) return Tune(dynamic_cast<Asset*>(WeaponToTune().Get()));
  const auto hands = FindController<IPlayerWeaponController>();
  const auto gun = hands ? hands->CurrentWeapon() : nullptr;
  return gun ? TunePreset(gun->EquippedWeaponData()) : TunedRecord();
}
TunedRecord TuneKnife() {
  if (IsChosen(/*isMelee=*/true)) return Tune(dynamic_cast<Asset*>(WeaponToTune().Get()));
  return LocalPlayer() ? TunePreset(LocalPlayer()->Weapons.MeleeWeapon) : TunedRecord();
}
TunedRecord TuneFeet() {
  return LocalPlayer() ? Tune(dynamic_cast<Component*>(LocalPlayer()->Controller->PlayerMoveController().Get()))
                       : TunedRecord();
}

constexpr TunedSource Gun{.find = TuneGun, .weapons = [] { return WeaponsOf(/*isMelee=*/false); }};
constexpr TunedSource Knife{.find = TuneKnife, .weapons = [] { return WeaponsOf(/*isMelee=*/true); }};
constexpr TunedSource Feet{TuneFeet};
constexpr TunedSource Bots{[] { return Tune(Resources::Load<Asset>("Data/BotsConfigContainer")); }};
constexpr TunedSource Crowds{[] { return Tune(Resources::Load<Asset>("Data/PlayerCollisionSettingsContainer")); }};
constexpr TunedSource ShotRing{[] { return Tune(Resources::Load<Asset>("Data/ShootIndicatorContainer")); }};

constexpr TunedSource Outlines{[] {
                                 Resources::Load<OutlineStateData>("Data/OutlineStateData");
                                 return TunedRecord(OutlineStateData::SRDebuggerProxy());
                               },
                               [] {
                                 Resources::Load<OutlineStateData>("Data/OutlineStateData")->m_UseSRDebugger = true;
                                 OutlineStateData::SRDebuggerProxy().Save();
                               }};

std::string ActiveQuality() {
  const auto quality = FindController<IQualitySettingsManager>();
  return quality && quality->SelectedQuality() ? quality->SelectedQuality()->qualityName : "";
}

// Switches that last until the game ends.
struct RuntimeSwitches {
  std::string Quality;
  bool FiguresOnScreen = false, RemoveAdditionalComponents = false, ShowNewArsenal = true, BestPicture = false;

  static RuntimeSwitches& Current() {
    static Global<RuntimeSwitches> current;
    return *current;
  }
  void Apply() const {
    if (const auto quality = FindController<IQualitySettingsManager>()) {
      quality->ChangeDebugInfoVisible(FiguresOnScreen);
      if (Quality != ActiveQuality()) quality->ActivatePreset(Quality, /*firstTime=*/false);
    }
    if (const auto pipeline = CinderPipelineAsset::Current()) pipeline->bestForDevelopers = BestPicture;
    RuntimePlayerSkinController::SetRemoveAdditionalComponents(RemoveAdditionalComponents);
    SettingsModel::Instance().ShowNewArsenal = ShowNewArsenal;
  }
};
constexpr TunedSource Switches{[] {
                                 RuntimeSwitches::Current().Quality = ActiveQuality();
                                 return TunedRecord(RuntimeSwitches::Current());
                               },
                               [] { RuntimeSwitches::Current().Apply(); }};

constexpr DebugOption Options[] = {
    {"Common", "Match duration, seconds (0: the mode's)", Set, "MatchDuration"},
    {"Common", "Death time", Set, "DeathTime", 1, 5},
    {"Common", "Everybody's tracers", Set, "SyncTracers"},
    {"Common", "The backup pistol shoots", Set, "IsBackupWeaponActive"},
    {"Common", "An empty gun reloads when it is drawn", Set, "ReloadOnChangeWeapon"},
    {"Common", "Battle's screen and own hands (off for films)", Set, "BattleUIEnabled"},
    {"Common", "Show weapon sparks", Set, "ShowWeaponSparksGraphics"},

    {"Personal", "Speed move", Set, "SpeedRun", 0, 10},
    {"Personal", "Strafe penalty", Set, "StrafePenalty", 0, 1},
    {"Personal", "Back penalty", Set, "BackPenalty", 0, 1},
    {"Personal", "Sprint angle", Set, "JoystickForwardAngle", 0, 180},
    {"Personal", "Jump", Set, "Jump", 0, 2},
    {"Personal", "Gravity", Set, "Gravity", 0, 2},
    {"Personal", "Health (0: the profile's)", Set, "MaxHp"},
    {"Personal", "Armor (0: the profile's)", Set, "MaxArmor"},
    {"Personal", "Invincible", Set, "Invincibility"},
    {"Personal", "Kill UI anim. delay", Set, "UIKillAnimationDelay", 0, 5},
    {"Personal", "Field of view", Set, "FOVPlayer", 30, 90},
    {"Personal", "View of weapons (0: each its own)", Set, "FOVWeapon", 0, 90},
    {"Personal", "Outline", Set, "Outline"},
    {"Personal", "Outline alpha", Set, "OutlineAlpha", 0, 1},
    {"Personal", "Outline fill", Set, "OutlineFill"},
    {"Personal", "Stroke alpha", Set, "StrokeAlpha", 0, 1},

    {"Sprint and jump", "Sprint", Feet, "sprintBuff", 0, 1},
    {"Sprint and jump", "Sprint from this angle", Feet, "sprintAngle", 0, 180},
    {"Sprint and jump", "Sprint from this push of the stick", Feet, "sprintInput", 0, 1},
    {"Sprint and jump", "Jump speed", Feet, "jumpingSettings.jumpSpeed", 0, 20},
    {"Sprint and jump", "Between jumps, seconds", Feet, "jumpingSettings.timeBetweenJumps", 0, 2},

    {"Camera", "Style: Direct or Inertial", Set, "CameraStyle.Type"},
    {"Camera", "Min delta", Set, "CameraStyle.DeltaMin"},
    {"Camera", "Max delta", Set, "CameraStyle.DeltaMax"},
    {"Camera", "React delta", Set, "CameraStyle.DeltaToReact"},
    {"Camera", "Small numbers multipler", Set, "CameraStyle.SmallNumbersMultipler"},
    {"Camera", "60 FPS: camera sens", Set, "Camera60Sens"},
    {"Camera", "60 FPS: speed change", Set, "Camera60SpeedChange"},
    {"Camera", "60 FPS: speed rotate", Set, "Camera60SpeedRotate"},
    {"Camera", "Drop: camera sens", Set, "CameraDropSens"},
    {"Camera", "Drop: speed change", Set, "CameraDropSpeedChange"},
    {"Camera", "Drop: speed rotate", Set, "CameraDropSpeedRotate"},

    {"Controls", "Dynamic joystick", Set, "DynamicJoystick"},
    {"Controls", "Joystick dead zone, horizontal", Set, "JoystickHDeadZone", 0, 90},
    {"Controls", "Joystick dead zone, vertical", Set, "JoystickVDeadZone", 0, 90},
    {"Controls", "Shoot on finger down", Set, "ShootOnRightSideClick"},
    {"Controls", "New weapon selection", Set, "NewWeaponSelection"},
    {"Controls", "Aim help: full speed from, metres", Set, "InterpolationDistance", 0, 20},
    {"Controls", "Blur", Set, "Blur"},

    {"Weapon", "Shoots by itself", Gun, "isAutoShoot"},
    {"Weapon", "Auto shoot start delay", Gun, "autoShootStartDelay", 0, 2},
    {"Weapon", "Auto shoot delay", Gun, "autoShootDelay", 0, 2},
    {"Weapon", "Auto shoot up to this camera speed", Gun, "maxCameraSpeedForShoot"},
    {"Weapon", "Aim help, distance", Gun, "distanceAutoAim", 0, 100},
    {"Weapon", "Aim help, radius", Gun, "radiusAutoAim", 0, 5},
    {"Weapon", "Time to drop aim", Gun, "timeToDropAim", 0, 5},
    {"Weapon", "Aiming, part of the view", Gun, "aimFOV", 0, 1},
    {"Weapon", "Aiming, seconds", Gun, "aimFovTime", 0, 2},
    {"Weapon", "Aiming, sensitivity", Gun, "sensAimPercent", 0, 2},
    {"Weapon", "Shoot FOV idle", Gun, "shootFovIdleMul", 0, 3},
    {"Weapon", "Shoot FOV move", Gun, "shootFovMoveMul", 0, 3},
    {"Weapon", "Shoot FOV time", Gun, "shootFovTime", 0, 2},
    {"Weapon", "View of the weapon", Gun, "fov", 20, 90},
    {"Weapon", "View of the weapon, aiming", Gun, "fovAim", 20, 90},

    {"Knife", "Damage", Knife, "damage"},
    {"Knife", "Activation distance", Knife, "distanceToAttack", 0, 10},
    {"Knife", "Deactivation distance", Knife, "failDistanceToAttack", 0, 10},
    {"Knife", "Activation angle", Knife, "angleToAttack", 0, 180},
    {"Knife", "Deactivation angle", Knife, "failAngleToAttack", 0, 180},

    {"Bots", "New bots take these values", Bots, "UseBotsPreset"},
    {"Bots", "They see this far", Bots, "vision_distance", 0, 60},
    {"Bots", "They see this wide, degrees", Bots, "vision_angle", 0, 180},
    {"Bots", "They attack from", Bots, "attack_distance", 0, 60},
    {"Bots", "Hits, percent", Bots, "chance_probability_hit", 0, 100},
    {"Bots", "Headshots, percent", Bots, "chance_headshot", 0, 100},
    {"Bots", "Dodge at least", Bots, "dodge_distance_min", 0, 10},
    {"Bots", "Dodge at most", Bots, "dodge_distance_max", 0, 10},
    {"Bots", "Rest after a dodge", Bots, "dodge_stop_time", 0, 10},
    {"Bots", "Dodges when hit, percent", Bots, "chance_counter_attack", 0, 100},
    {"Bots", "Fights back above this health, %", Bots, "counter_attack_hp", 0, 100},

    {"Outline", "Edge enemy", Outlines, "OutlineColorEnemyDebug"},
    {"Outline", "Edge friend", Outlines, "OutlineColorFriendDebug"},
    {"Outline", "Edge thickness near", Outlines, "EdgeThicknessNearDebug", 0, 10},
    {"Outline", "Edge thickness far", Outlines, "EdgeThicknessFarDebug", 0, 10},
    {"Outline", "Strokes", Outlines, "StrokeEnabledDebug"},
    {"Outline", "Stroke enemy", Outlines, "StrokeColorEnemyDebug"},
    {"Outline", "Stroke friend", Outlines, "StrokeColorFriendDebug"},
    {"Outline", "Stroke near", Outlines, "StrokesNearDebug", 0, 100},
    {"Outline", "Stroke far", Outlines, "StrokesFarDebug", 0, 100},
    {"Outline", "Stroke scale", Outlines, "StrokeScaleDebug", 0, 5},
    {"Outline", "Stroke scroll", Outlines, "StrokeScrollSpeedDebug", 0, 5},

    {"Graphics", "Quality: low, medium or high", Switches, "Quality"},
    {"Graphics", "As good as it gets, however slow", Switches, "BestPicture"},
    {"Graphics", "Figures on screen", Switches, "FiguresOnScreen"},
    {"Graphics", "Show new arsenal", Switches, "ShowNewArsenal"},
    {"Graphics", "Remove additional components", Switches, "RemoveAdditionalComponents"},

    {"Collision", "In lobby: min distance", Crowds, "minDstance"},
    {"Collision", "In lobby: min crowd size", Crowds, "minCrowdSize"},
    {"Collision", "In battle: with enemy", Crowds, "enemyCollision"},
    {"Collision", "In battle: with friend", Crowds, "friendCollision"},

    {"Shoot indicator", "Start color", ShotRing, "startColor"},
    {"Shoot indicator", "End color", ShotRing, "endColor"},
    {"Shoot indicator", "Duration", ShotRing, "duration", 0, 3},
    {"Shoot indicator", "Start radius", ShotRing, "startRadius"},
    {"Shoot indicator", "End radius", ShotRing, "endRadius"},
};

void Open(std::string_view view) { Gui().Show(view); }

void TakeNextSet() {
  SettingsModel& model = SettingsModel::Instance();
  const std::vector<SettingsData>& sets = model.SavedConfigs();
  model.OverwriteConfig(sets[static_cast<std::size_t>(model.SelectedConfigIndex() + 1) % sets.size()]);
}

void FollowTablesOrStop() {
  SettingsModel& model = SettingsModel::Instance();
  model.SetDownloadPresets(!model.DownloadPresets());
  if (Config::Instance().SheetsUrl.empty()) CinderLog::LogWarning("The configuration has no sheetsUrl");
}

constexpr DebugAction Actions[] = {
    {"Utilities", "Start a battle of any mode and map", [] { Open("StartBattleDialog"); }},
    {"Utilities", "Extra weapon", [] { Open("ChangeExtraWeaponDialog"); }},
    {"Utilities", "Fetch weapon data from server", [] { Model().GameConfig().TryFetch(); }},
    {"Utilities", "Copy the next set over this one", TakeNextSet},
    {"Utilities", "Clear player prefs", [] { Tuning::Current().ResetAll(); }},
    {"Utilities", "Console (back-quote key, or a shake)", ConsoleView::ShowOrHide},
    {"Utilities", "Fly around", FlyFreely},
    {"Utilities", "Save how light falls off, as Lut4.png", [] { LutGen::LUT(); }},
    {"Utilities", "Layout of the controls", [] { Open("ButtonConfiguratorScreen"); }},
    {"Utilities", "Follow the designers' online tables, or stop", FollowTablesOrStop},
};

}  // namespace

std::span<const DebugOption> DebugOptions() { return Options; }

Ref<IWeaponPreset>& WeaponToTune() {
  static Global<Ref<IWeaponPreset>> chosen;
  return *chosen;
}

std::string CopyCategory(std::string_view category) {
  std::string values;
  for (const DebugOption& option : Options) {
    if (option.category != category) continue;
    if (&option.source == &Set) return WriteJson(SettingsModel::Instance().CurrentConfig(), {.indent = true});
    if (const TunedRecord record = option.source.find())
      values += (values.empty() ? "" : ", ") + record.ToJson(option.field);
  }
  return "{ " + values + " }";
}

std::span<const DebugAction> DebugActions() { return Actions; }

}  // namespace game
