#include <gmock/gmock.h>

#include "engine/assets/Json.h"
#include "engine/core/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/settings/SettingsModel.h"
#include "game/gui/widgets/scrolling/CustomHorizontalScroller.h"
#include "game/screens/TestLobby.h"
#include "game/screens/abilities/AbilityCardCarousel.h"
#include "game/screens/abilities/AbilityCardView.h"
#include "game/screens/abilities/AbilitySelectionDialog.h"
#include "game/screens/abilities/ChangeExtraWeaponDialog.h"

namespace game {
namespace {

struct Abilities : LobbyTest {
  Abilities() { Open(); }

  void Open() {
    dialog = FindController<IInventoryPlayerView>()->Init<AbilitySelectionDialog>();
    dialog->Init(Ability(Profile().ActiveAbility()), /*showCarousel=*/true);
    scene.Run(1);
  }
  static Ref<ActiveAbility> Ability(std::string_view id) {
    return TheGame::ioc().getClass<IAbilitiesData>()->GetActiveAbilityByPresetId(id);
  }
  static std::string Selected() { return AbilityCardCarousel::Instance()->SelectedCard()->presetId; }
  bool CanChoose() { return Scenes::FindNamed("_applyButton") != nullptr; }

  void Drag(float pixels, float seconds) {
    const float middle = static_cast<float>(Device::Current().screenWidth) / 2;
    const int frames = static_cast<int>(seconds * 60);
    Input::Current().Land(7, {middle, 500});
    for (int frame = 1; frame <= frames; ++frame) {
      scene.Frames();
      Input::Current().Move(7, {middle + pixels * static_cast<float>(frame) / static_cast<float>(frames), 500});
    }
    scene.Frames(3);  // the carousel hears of the finger a little later
    Input::Current().Lift(7);
    scene.Run(2);
  }

  Ref<AbilitySelectionDialog> dialog;
};

TEST_F(Abilities, OneIsChosenWithAFlickAndAPress) {
  EXPECT_EQ(Selected(), "GrenadeAbility");
  EXPECT_FALSE(CanChoose()) << "it is equipped";
  const auto locks = [] {
    std::string cards;
    for (const Ref<AbilityCardView>& card : Scenes::FindAll<AbilityCardView>())
      cards += card->Object().FindChild("Flip/Front")->Find<engine::CanvasGroup>()->Alpha() > 0 ? 'x' : '-';
    return cards;
  };
  EXPECT_THAT(locks(), testing::MatchesRegex("-+x+")) << "those of higher levels";
  Drag(-150, 0.1f);
  EXPECT_EQ(Selected(), "AidKitAbility");
  Tap("_applyButton");
  EXPECT_EQ(Heard(), "[\"player_set_ability\",{\"s\":\"AidKitAbility\"}]\n");
  EXPECT_EQ(Profile().ActiveAbility(), "AidKitAbility");
  EXPECT_EQ(Seen(), "");

  Open();
  EXPECT_EQ(Selected(), "AidKitAbility");
  Drag(60, 0.1f);
  Drag(350, 0.1f);
  EXPECT_FALSE(CanChoose()) << "before the first come the last, for the highest levels";
  EXPECT_THAT(Scenes::FindNamed("_whyNot")->Find<Text>()->text, testing::StartsWith("From level "));
  std::string chosen;
  dialog->OnClose += [&] { chosen = dialog->SelectedAbility()->presetId; };
  Tap("_backButton");
  EXPECT_EQ(chosen, "AidKitAbility");
  EXPECT_EQ(Heard(), "");
  Open();
  EXPECT_EQ(Selected(), "AidKitAbility") << "not the one that one last looked at";
  for (const char* step : {"_backButton", "_rightBlockGroup/_battleButton", "_cardsButton"}) Tap(step), scene.Run(1);
  Drag(150, 0.1f);
  Tap("_applyButton"), scene.Run(1);
  EXPECT_EQ(Scenes::FindNamed("_abilityName")->Find<Text>()->text, "Grenade") << "one's gear shows the new one";
  Tap("_cardsButton"), scene.Run(1);
  Json profile = (*ParseJson(*ReadFile("build/content/meta/accounts.json")))["player"];
  profile["di"]["level"] = 20;
  ASSERT_TRUE(Profile().Restore(profile.dump()));
  EXPECT_THAT(locks(), testing::MatchesRegex("-+")) << "until one gets there";
}

TEST_F(Abilities, ACardComesToRestInFrontAndTurnsOverWhenTapped) {
  const auto isBackSeen = [] {
    const auto isFront = [](const Ref<AbilityCardView>& card) { return card->AbilityModel()->presetId == Selected(); };
    const auto cards = Scenes::FindAll<AbilityCardView>();
    const SceneObject& front = (*std::ranges::find_if(cards, isFront))->Object();
    return front.FindChild("Flip/Back")->Find<engine::CanvasGroup>()->Alpha() == 1;
  };
  Drag(-420, 1);
  const float count = static_cast<float>(Scenes::FindAll<AbilityCardView>().size());
  const float cards = Scenes::Find<CustomHorizontalScroller>()->NormalizedValue * count;
  EXPECT_NEAR(cards, std::round(cards), 0.02f);
  Tap("_scrollRect");
  EXPECT_TRUE(isBackSeen());
  const auto said = [](const char* name) { return Scenes::FindNamed(name)->Find<Text>()->text; };
  EXPECT_GT(said("description").size(), said("header").size()) << "what it does";
  Tap("_scrollRect");
  EXPECT_FALSE(isBackSeen());
  const std::string before = Selected();
  const auto corners = RectOf(*Scenes::FindNamed("_renderTextureTransform"))->WorldCorners();
  Input::Current().Tap(glm::mix(Vec2(corners[0]), Vec2(corners[2]), Vec2(0.76f, 0.5f)));
  scene.Run(2);
  EXPECT_NE(Selected(), before) << "the one beside it comes to the front";
}

// A lost connection takes the dialog away without its closing animation.
TEST_F(Abilities, NothingStaysBlockedWhenTheDialogIsTakenAway) {
  Gui().Close(*dialog, false);
  scene.Run(1);
  EXPECT_FALSE(AbilityCardCarousel::Instance()->IsOpened());
  Tap("buttonSettings");
  EXPECT_EQ(scene.Log(), "");
}

TEST(Scroller, TurnsAsFarOnASlowMachine) {
  const auto turned = [](int framesPerSecond) {
    TestScene scene;
    auto& scroller = scene.Add<CustomHorizontalScroller>();
    PointerEvent finger{.delta = {-400.0f / static_cast<float>(framesPerSecond), 0}};
    scroller.OnPointerDown(finger);
    for (int frame = 0; frame < framesPerSecond; ++frame) {
      scroller.OnDrag(finger);
      Engine::Current().Step(1.0 / framesPerSecond);
    }
    const float dragged = scroller.NormalizedValue;
    scroller.OnEndDrag(finger);
    scroller.SetMagnetPosition(0.5f);
    for (int frame = 0; frame < 3 * framesPerSecond; ++frame) Engine::Current().Step(1.0 / framesPerSecond);
    EXPECT_NEAR(scroller.NormalizedValue, 0.5f, 0.01f) << framesPerSecond;
    return dragged;
  };
  EXPECT_GT(turned(60), 0.1f);
  EXPECT_NEAR(turned(60), turned(15), 0.01f);
}

struct ExtraWeapon : LobbyTest {
  ExtraWeapon() { Open(); }
  void Open() {
    dialog = Gui().Show<ChangeExtraWeaponDialog>();
    scene.Run(1);
  }
  static std::string Ability() { return Scenes::FindNamed("m_AbilityNameText")->Find<Text>()->text; }
  Ref<ChangeExtraWeaponDialog> dialog;
};

TEST_F(ExtraWeapon, IsKeptWithTheAbilityThatOneStepsTo) {
  EXPECT_EQ(Ability(), "Grenade");
  const std::size_t all = TheGame::ioc().getClass<IAbilitiesData>()->AllActiveAbilities().size();
  for (std::size_t step = 0; step < all; ++step) Tap("ability/left");
  EXPECT_EQ(Ability(), "Grenade") << "once round";
  while (Ability() != "Medkit") Tap("ability/right");
  Tap("_grenadeLauncherToggle");
  ExtraWeaponType chosen{};
  dialog->ExtraWeaponChanged += [&](ExtraWeaponType type) { chosen = type; };
  Tap("frame/close");
  EXPECT_EQ(chosen, ExtraWeaponType::RocketLauncher);
  EXPECT_EQ(SettingsModel::Instance().CurrentConfig().ExtraWeapon, 2);
  EXPECT_EQ(Heard(), "[\"player_set_ability\",{\"s\":\"AidKitAbility\"}]\n");
  Open();
  EXPECT_EQ(Ability(), "Medkit");
  EXPECT_TRUE(Scenes::FindNamed("_grenadeLauncherToggle")->Find<Toggle>()->IsOn());
}

}  // namespace
}  // namespace game
