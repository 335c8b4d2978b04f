#include <cmath>
#include <optional>
#include <string>

#include "engine/animation/Animator.h"
#include "engine/core/PlainText.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/IInventoryScreen.h"
#include "game/gui/Presenters.h"
#include "game/input/cameras/InventoryCameraController.h"
#include "game/lobby/LobbyFooter.h"
#include "game/lobby/LobbyScreen.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/lobby/preview/InventoryPlayerViewNavigator.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/server/Request.h"
#include "game/screens/SocialSignIn.h"
#include "game/screens/profile/AvatarDialog.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

void ShowLobby(bool shown) {
  if (const auto lobby = Gui().TryGet<LobbyScreen>()) lobby->Hide(!shown);
  const Ref<LobbyFooter> footer = Gui().TryGet<LobbyFooter>();
  if (!footer) return;
  footer->SetActiveRightGroup(shown);
  footer->SetHeaderVisible(shown);
}

std::string Percent(float share) { return Format("{0}%", static_cast<int>(std::nearbyint(share * 100))); }

// What a player has done so far, in numbers.
struct StatsPresenter {
  struct Settings {
    Ref<Text> killMedalsText, assistMedalsText, deathMedalsText, totalVictoriesText, totalMedalsText;
    Ref<Text> assistsText, killsText, deathsText, powerText, totalMatches, winsPercent, defeatPercent;
    Ref<Image> winPersentBar;
  };
  static void Show(const Settings& views, const PlayerState& player) {
    const PlayerRating& rating = player.PlayerRating();
    const int total = rating.Win + rating.Defeat;
    const auto shareOf = [total](int count) { return total > 0 ? static_cast<float>(count) / total : 0; };
    views.winPersentBar->SetFillAmount(total > 0 ? shareOf(rating.Win) : 0.5f);
    views.winsPercent->text = Percent(shareOf(rating.Win));
    views.defeatPercent->text = Percent(shareOf(rating.Defeat));
    views.totalVictoriesText->text = Format(Locale::TryGet("profile_victories"), rating.Win);

    views.killMedalsText->text = ToText(rating.TopKill);
    views.assistMedalsText->text = ToText(rating.TopAssists);
    views.deathMedalsText->text = ToText(rating.MinDeath);
    views.totalMedalsText->text = ToText(rating.TopKill + rating.TopAssists + rating.MinDeath);

    views.killsText->text = ToText(rating.TotalKill);
    views.assistsText->text = ToText(rating.TotalAssists);
    views.deathsText->text = ToText(rating.TotalDeath);
    views.powerText->text = rating.TotalDeath
                                ? Format("{0:F2}", static_cast<float>(rating.TotalKill) / rating.TotalDeath)
                                : Locale::TryGet("no_value");
    views.totalMatches->text = ToText(player.BattleCount());
  }
};

// The player's own page: name, picture, and what they have done so far.
class ProfileScreen final : public InventoryScreen, public IInventoryPlayerViewOperator {
 public:
  Event<Ref<Sprite>> AvatarChanged;
  Event<const std::string&> NicknameChanged;

  bool ShowPlayerCanvas() const override { return true; }
  void SetCameraController(InventoryCameraController& camera) override { m_viewNavigator->cameraController = camera; }

  void OnNameEditEnd() {
    const std::string name = m_nameInputField->text;
    if (IsBlank(name)) {
      m_nameInputField->text = Profile().Name();
      return;
    }
    FindController<IConnectionController>()->SetNickName(name);
    ClientServerController::Request().Player_Update(ClientServerCommands::player_set_name, name);
    NicknameChanged.Raise(name);
  }
  void OnAvatarButtonPressed() {
    m_avatarDialog->Reset();
    m_avatarDialog->Open();
  }
  void OnOkButtonPressed() {
    m_avatarDialog->Save();
    m_avatarImage->sprite = m_avatarDialog->AvatarSprite();
    AvatarChanged.Raise(m_avatarDialog->AvatarSprite());
  }
  void OnFacebookButtonPressed() { m_signIn->LogInOrOut(); }

  void OnStart() override {
    StatsPresenter::Show(m_statsPresenterSettings, Profile());
    m_avatarDialog.emplace(m_avatarDialogSettings);
    m_avatarImage->sprite = m_avatarDialog->AvatarSprite();
    m_signIn.emplace(m_facebookButtonImage, m_facebookButtonText);
    m_nameInputField->characterLimit = Model().GameConfig().userNameMaxLength;
    m_nameInputField->text = Profile().Name();
    m_player3dView = FindController<InventoryPlayerView>();
    m_player3dView->SetAdditiveOffset(*this, m_cameraOffset);
  }
  void Close() override {
    if (m_avatarDialog) m_avatarDialog->Close();
    GuiController::Close();
  }
  bool OnAndroidBackButton() override {  // closes only the AvatarDialog if that is open
    if (!m_avatarDialog || !m_avatarDialog->IsOpened()) return GuiController::OnAndroidBackButton();
    m_avatarDialog->Close();
    return true;
  }
  void OnDestroy() override {
    if (!m_player3dView) return;
    m_player3dView->ResetAdditiveOffset(*this);
    m_player3dView->ResetCamera();
  }

  static void Fields(auto&& field) {
    using T = ProfileScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_facebookButtonText, &T::m_facebookButtonImage, &T::m_avatarImage, &T::m_nameInputField,
                &T::m_statsPresenterSettings, &T::m_avatarDialogSettings, &T::m_cameraOffset, &T::m_viewNavigator>);
    field(Names<&T::OnNameEditEnd, &T::OnAvatarButtonPressed, &T::OnOkButtonPressed, &T::OnFacebookButtonPressed>);
  }

 private:
  Ref<Text> m_facebookButtonText;
  Ref<Image> m_facebookButtonImage, m_avatarImage;
  Ref<InputField> m_nameInputField;
  StatsPresenter::Settings m_statsPresenterSettings;
  AvatarDialog::Settings m_avatarDialogSettings;
  Vec3 m_cameraOffset{1, 0, 0};
  Ref<InventoryPlayerViewNavigator> m_viewNavigator;

  Ref<InventoryPlayerView> m_player3dView;
  std::optional<AvatarDialog> m_avatarDialog;
  std::optional<SocialSignIn> m_signIn;
};
const Registered<ProfileScreen> registered;

}  // namespace

void ShowProfile() {
  const auto player = FindController<InventoryPlayerView>();
  player->ResetCamera();
  const Ref<ProfileScreen> screen = player->Init<ProfileScreen>();
  ShowLobby(false);
  screen->OnClosed += {&Gui(), [] { ShowLobby(true); }};
}

}  // namespace game
