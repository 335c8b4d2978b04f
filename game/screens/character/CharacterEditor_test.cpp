#include "engine/core/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/data/IconContainers.h"
#include "game/gui/Presenters.h"
#include "game/input/cameras/InventoryCameraController.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/screens/TestLobby.h"
#include "game/screens/character/CharacterEditorScreen.h"
#include "game/screens/profile/AvatarDialog.h"

namespace game {
namespace {

struct CharacterEditor : LobbyTest {
  CharacterEditor() : LobbyTest("veteran") {
    Tap("wardrobe");
    scene.Run(1);
    view = FindController<InventoryPlayerView>();
  }
  const PlayerAppearance& Tried() const { return view->SkinController().Configuration(); }
  // The nth tile, from 1 on.
  void Choose(int tile) {
    int place = 0;
    for (const Ref<EditorScreenItem>& item : Scenes::FindAll<EditorScreenItem>()) {
      if (++place == tile) item->OnPointerClick(*std::make_unique<PointerEvent>());
    }
    scene.Run(0.2);
  }
  Ref<InventoryPlayerView> view;
};

TEST_F(CharacterEditor, ShowsOneselfWholeInEveryWindow) {
  const Camera& camera = *Camera::Main();
  for (const auto& [width, height] : {std::pair(2560, 1080), {1280, 720}, {1024, 768}, {960, 1040}}) {
    Window::Resize(width, height);
    scene.Run(2);
    const float panel = RectOf(*Scenes::FindNamed("useButton"))->WorldCorners()[0].x;
    for (const float side : {-0.4f, 0.4f}) {  // as far as the elbows reach
      const float x = camera.ToScreen(Vec3(side, 1.2f, 0) + view->Object().Position()).x;
      EXPECT_TRUE(x > 0 && x < panel) << x << " of " << panel << ", " << width << "x" << height;
    }
  }
}

TEST_F(CharacterEditor, WhatIsTriedOnIsWornOnceItIsApplied) {
  EXPECT_EQ(Seen(), "InventoryStartScreen CharacterEditorScreen ");
  const std::string body = Tried().BodyId;
  Choose(2);
  EXPECT_NE(Tried().BodyId, body);
  Tap("bodyPartsTogglers2");
  EXPECT_EQ(Tried().BodyId, body) << "another part begins with what one wears";
  Choose(2);
  EXPECT_EQ(Heard(), "");
  Tap("useButton");
  EXPECT_TRUE(Heard().starts_with("[\"player_set_avatar\",{\"i\":1}]\n[\"player_set_skin\"")) << "it shows the face";
  EXPECT_EQ(TapOn("useButton"), "useButton is not interactable") << "all that is tried on is worn";
  EXPECT_EQ(Profile().SkinConfiguration().HeadId, Tried().HeadId);
  EXPECT_EQ(FindController<LobbyPlayerController>()->SkinController()->Configuration()->HeadId, Tried().HeadId)
      << "so others see it, too";
  const auto picture = [](int tile) {
    return Scenes::FindAll<EditorScreenItem>()[std::size_t(tile - 1)]
        ->Object()
        .FindChild("iconImage")
        ->Find<Image>()
        ->sprite;
  };
  const Ref<Sprite> head = picture(2);
  Tap("bodyPartsTogglers3");
  EXPECT_EQ(picture(1), head) << "who wears no helmet sees himself";
  Choose(2);
  EXPECT_NE(Tried(), Profile().SkinConfiguration());
  Tap("_backButton");
  EXPECT_EQ(Tried(), Profile().SkinConfiguration());
  scene.Run(1);
  EXPECT_EQ(Seen(), "");
  EXPECT_TRUE(Scenes::Find<LobbyScreen>());
}

TEST_F(CharacterEditor, WhateverIsAppliedIsKept) {
  ChooseAvatar(3);
  for (const char* part : {"bodyPartsTogglers1", "bodyPartsTogglers2", "bodyPartsTogglers3"}) {
    Tap(part);
    Choose(2);
    const PlayerAppearance chosen = Tried();
    EXPECT_NE(chosen, Profile().SkinConfiguration());
    Tap("useButton");
    EXPECT_EQ(Profile().SkinConfiguration(), chosen) << part;
    for (const char* next : {"bodyPartsTogglers1", "bodyPartsTogglers3", part}) {
      for (const Ref<EditorScreenItem>& item : Scenes::FindAll<EditorScreenItem>()) {
        for (const char* mark : {"selectedOutline", "usedIcon"})
          EXPECT_EQ(item->Object().FindChild(mark)->IsActive(), item->IsCurrentlyInUse()) << mark << " of " << part;
      }
      Tap(next);
    }
  }
  EXPECT_EQ(Profile().AvatarIndex(), 3) << "as is the picture that one has chosen oneself";
}

TEST_F(LobbyTest, TheWardrobeHasWhatWasJustBought) {
  for (const char* step : {"wardrobe", "_resourcesView/more", "skinsTab", "_item/buy", "_okButton", "_backButton"})
    Tap(step);
  EXPECT_EQ(Scenes::FindAll<EditorScreenItem>().size(), 2u);
  EXPECT_TRUE(Scenes::FindNamed("_hint")) << "there is more";
}

TEST_F(CharacterEditor, AnotherBodyIsWornAtOnce) {
  const BodyType before = Profile().SkinConfiguration().Type;
  Tap("bodyTypeToggle");
  EXPECT_NE(Profile().SkinConfiguration().Type, before);
  EXPECT_EQ(Tried(), Profile().SkinConfiguration());
  const auto isOn = [] { return Scenes::FindNamed("bodyTypeToggle")->Find<Toggle>()->IsOn(); };
  const bool wasOn = isOn();
  Tap("_backButton"), scene.Run(1);
  Tap("wardrobe"), scene.Run(1);
  EXPECT_EQ(isOn(), wasOn) << "the next time, too";
}

TEST_F(CharacterEditor, WhatWasTriedOnIsOffAfterTheMarket) {
  Choose(3);
  Tap("_resourcesView/more");
  Tap("_backButton");
  EXPECT_EQ(Tried(), Profile().SkinConfiguration());
  EXPECT_EQ(TapOn("useButton"), "useButton is not interactable");
}

TEST_F(CharacterEditor, TheProfileIsOneStepFromTheLobbyToo) {
  Profile().SetAvatarIndex(3);
  Tap("avatarButton");
  scene.Run(1);
  EXPECT_EQ(Seen(), "ProfileScreen ");
  EXPECT_EQ(Scenes::FindNamed("_avatarImage")->Find<Image>()->sprite,
            Resources::Load<AvatarContainer>("Data/AvatarContainer")->At(3));
  const Vec3 person = Scenes::Find<InventoryCameraController>()->Camera()->ToScreen(view->Object().Position());
  EXPECT_LT(person.x, 0.4f * float(Device::Current().screenWidth)) << "beside the page, not behind it";
  Tap("_backButton");
  EXPECT_EQ(Seen(), "");
  EXPECT_FALSE(Scenes::Find<LobbyScreen>()->IsHidden());
}

TEST_F(CharacterEditor, TheProfileIsNoDeadEndAfterABattle) {
  view->Open(/*openRewardPopup=*/true);
  ShowProfile();
  scene.Run(1);
  Tap("_backButton");
  Tap("_backButton");
  EXPECT_EQ(Heard(), "[\"lobby_join\",{\"i\":0}]\n");
}

}  // namespace
}  // namespace game
