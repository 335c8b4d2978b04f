#pragma once
#include <optional>

#include "engine/core/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/hud/BattleScreen.h"
#include "game/hud/others/EnemyInfoController.h"
#include "game/input/IInputController.h"
#include "game/input/UIButtonController.h"
#include "game/player/movement/TestMover.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/TestBattle.h"

namespace game {

// For tests: the battle's screen over a running battle, with a player who uses it.
struct HudTest : testing::Test {
  explicit HudTest(bool hasTouchScreen = true, std::optional<GameModeType> withObjectives = {},
                   Team mine = Team::blue) {
    Device::Current().hasTouchScreen = hasTouchScreen;
    battle.me->model->Team = mine;
    ControllersManager::Instance().RemoveController(battle.input);
    if (withObjectives) {
      battle.ChangeMode(*withObjectives);
      battle.scene.Add<ObjectPool>("Pool");
      SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Viaduct"));
      Scenes::Loaded().Raise(Scenes::Active(), LoadMode::Additive);  // as when a map's scene has been loaded
      battle.scene.Frames(2);
    }
    SceneObject::Copy(*Resources::Load<SceneObject>("Gui/StaticCanvas"));
    SceneObject::Copy(*Resources::Load<SceneObject>("Gui/Pointer"));
    SceneObject::Create("Screen").Add("UIControlsController");
    AddControls();
    Broadcaster::Raise(PlayerCreated{*battle.me});
    screen = Gui().TryGet<BattleScreen>();
    screen->ScreenCanvas()->Enable(true);
    Listen();
    battle.scene.Frames(30);
    battle.scene.Errors();
  }
  void AddControls() {
    SceneObject& controls = SceneObject::Create("Controls");
    controls.SetActive(false);  // until its settings are set
    EXPECT_TRUE(SetField(*controls.Add("InputController"), "inputSettings", R"("Data/InputSettingsContainer")"));
    controls.SetActive(true);
    input = controls.Find<IInputController>().Get();
  }
  void Listen() {
    input->eFireChangeState += Delegate<bool, bool>([this](bool click, bool held) {
      story += click ? "shot " : held ? "fire " : "ceased ";
    });
    input->eAbility += Delegate<bool>([this](bool held) { story += held ? "ability " : "thrown "; });
    const auto tell = [this](const char* what) { return Delegate<>([this, what] { story += what; }); };
    input->eReloading += tell("reload ");
    input->eAim += tell("aim ");
    input->eMeleeAttack += tell("knife ");
    input->Tackle += tell("tackle ");
    input->ToggleWeapon += tell("weapon ");
  }
  std::string Story() {
    battle.scene.Frames(2);
    return std::exchange(story, {});
  }
  static Vec2 Middle(const Ref<UIButtonController>& button) { return MiddleOf(button->Object()); }
  // All visible texts of that name, one after the other.
  static std::string ReadAll(const SceneObject& in, std::string_view name) {
    std::string texts;
    for (const Ref<Text>& text : in.FindAllInChildren<Text>())
      if (text->Object().name == name && text->Object().FindInParents<CanvasGroup>()->Alpha() > 0)
        texts += text->text + " ";
    return texts;
  }
  static bool IsRed(const Color& color) { return color.r > color.b; }  // everything of opponents is red
  // Whether the part and all objects above it are on and not faded out.
  static bool IsSeen(const Component& part) {
    if (!part.IsActiveAndEnabled()) return false;
    for (Ref<SceneObject> at = part.Object(); at; at = at->Parent()) {
      const Ref<CanvasGroup> group = at->Find<CanvasGroup>();
      const Ref<Canvas> canvas = at->Find<Canvas>();
      if ((group && group->Alpha() == 0) || (canvas && !canvas->IsEnabled()) || at->LocalScale().x == 0) return false;
    }
    return true;
  }
  bool IsSeen(const std::string& path) const {
    return IsSeen(*screen->Object().FindChild("_screenCanvas/" + path)->FindInChildren<Graphic>(Which::All));
  }
  // Kills the player, and lets them come back to life.
  void Die() {
    TestPlayer& me = *battle.me;
    me.isDead = true;
    me.PlayerWasKilled.Raise({.Killer = battle.opponent, .Victim = me});
    me.LocalPlayerStartDying.Raise({.Killer = battle.opponent});
    battle.scene.Run(1);
    me.LocalPlayerBecomesDead.Raise({.Killer = battle.opponent, .KillerName = "Eve", .Seconds = 3});
    battle.scene.Run(1);
    me.PlayerWeaponController()->TrySelectMainWeapon(0);
    me.isDead = false;
    me.LocalPlayerRespawned.Raise(me);
  }
  void Charge(float points) {
    dynamic_cast<ActiveAbilityController&>(*battle.me->PlayerAbilityController()->ActiveAbility())
        .SetCurrentPoints(points);
  }
  // The signs over the head of the player with that name.
  static SceneObject& Over(std::string_view name) {
    const auto all = Scenes::FindAll<EnemyInfoController>();
    const auto isTheirs = [name](const auto& info) {
      return info->Object().FindChild("info/labelName")->template Find<Text>()->text == name;
    };
    return (*std::ranges::find_if(all, isTheirs))->Object();
  }
  std::string Read(const std::string& path) const {
    const Ref<SceneObject> edges = screen->Object().FindChild("_screenCanvas/edges");
    return edges->FindChild(path)->Find<Text>()->text;
  }
  // How full the bar of that name is, 0 to 1.
  static float FillOf(const SceneObject& in, std::string_view bar) {
    return in.FindChild(bar)->Find<Image>()->FillAmount();
  }
  void Key(char key, bool down) { Input::Current().Press(KeyCode{key}, down); }

  TestBattle battle{
      MovingPlayer() +
      R"(, "PlayerAbilityController": {}, "RadarInstance": {}, "PlayerWeaponController": {}, "PointsController": {},
         "KillsController": {}, "TargetFinderController": {}, "PlayerCameraController": {}, "CameraFOVController": {},
         "SupportAimController": {"settings": "Data/SupportAimSettingsContainer"}, "AutoAimIndicatorController": {})"};
  IInputController* input = nullptr;
  Ref<BattleScreen> screen;
  std::string story;
};

}  // namespace game
