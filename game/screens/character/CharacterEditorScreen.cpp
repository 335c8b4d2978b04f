#include "game/screens/character/CharacterEditorScreen.h"

#include <algorithm>

#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Widgets.h"
#include "game/data/IconContainers.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/Presenters.h"
#include "game/gui/widgets/controls/SetInteractable.h"
#include "game/gui/widgets/controls/ToggleScreenCategory.h"
#include "game/input/cameras/InventoryCameraController.h"
#include "game/lobby/camera/LobbyCameraController.h"
#include "game/lobby/people/LobbyPlayerController.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/lobby/preview/InventoryPlayerViewNavigator.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/server/ServerEvents.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/services/StatisticSystem.h"

namespace game {
namespace {

void ReportCosmetics(const PlayerState& player) {
  auto event = StatisticSystem::CreateEvent<CharacterCosmeticsEvent>();
  if (!event) return;
  const PlayerAppearance& worn = player.SkinConfiguration();
  event->CharacterName = player.Name();
  event->CharacterCosmeticFace = worn.HeadId;
  event->CharacterCosmeticHeadgear = worn.HelmetId;
  event->CharacterCosmeticSkin = worn.BodyId;
  event->CharacterGender = EnumName(worn.Type);
  StatisticSystem::SendEvent(*event);
}

}  // namespace

// The tab of one part of the body.
class EditorScreenCategody final : public ToggleScreenCategory {
 public:
  Event<game::BodyPart, bool> Changed;
  game::BodyPart BodyPart() const { return m_bodyPart; }

  static void Fields(auto&& field) {
    ToggleScreenCategory::Fields(field);
    field(Names<&EditorScreenCategody::m_bodyPart>);
  }

 private:
  void OnStateChanged(bool on) override { Changed.Raise(m_bodyPart, on); }

  game::BodyPart m_bodyPart = game::BodyPart::Helmet;
};
static const Registered<EditorScreenCategody> registeredCategory;

void CharacterEditorScreen::OnCreate() {
  GuiController::OnCreate();
  m_currentItemsCollection.emplace(*m_contentLayout);
  m_avatarButton->clicked += {this, &CharacterEditorScreen::OnAvatarButtonPressed};
  m_useButton->interactable = false;
  m_useButton->clicked += {this, &CharacterEditorScreen::SaveConfigurationAndSendToServer};
  m_bodyTypeToggle->changed += {this, &CharacterEditorScreen::OnBodyTypeToggleChanged};
  for (const auto& category : m_bodyPartsTogglers) {
    category->Changed += {this, &CharacterEditorScreen::OnBodyPartCategorySelected};
  }
}

void CharacterEditorScreen::Setup(game::DisplayMode mode) {
  GuiController::Setup(mode);
  m_headerCanvas->overrideSorting = true;
  m_headerCanvas->sortingOrder = OwnCanvas()->sortingOrder + 2;
}

void CharacterEditorScreen::Init(InventoryCameraController& cameraController) {
  for (const auto& category : m_bodyPartsTogglers) category->SetIsOn(category->BodyPart() == m_defaultBodyPartOpened);
  m_player3dView = FindController<InventoryPlayerView>();
  m_player3dView->SetAdditiveOffset(*this, m_cameraOffset);
  m_viewNavigator->cameraController = cameraController;
  if (const auto lobby = LobbyCameraController::Current()) lobby->SetCharacterEditorState();
  if (const auto me = FindController<LobbyPlayerController>()) {
    m_localLobbyRuntimeSkinController = me->Object().Find<RuntimePlayerSkinController>();
  }
  Broadcaster::On<PlayerUpdatedByServer>() += {this, &CharacterEditorScreen::OnPlayerUpdatedBySever};
  Profile().OnAvatarChanged += {this, [this](int) { ShowAvatar(); }};
  ShowAvatar();
  m_currentBodyType = Profile().SkinConfiguration().Type;
  m_bodyTypeToggle->SetQuietly(m_currentBodyType == BodyType::HumanMale);
  OnBodyPartCategorySelected(m_defaultBodyPartOpened, true);
}

void CharacterEditorScreen::ShowAvatar() { m_avatarImage->sprite = m_avatars->At(Profile().AvatarIndex()); }

void CharacterEditorScreen::OnBodyPartCategorySelected(BodyPart part, bool on) {
  if (!on || !m_player3dView) return;  // m_player3dView is null before Init
  m_currentBodyPart = part;
  if (m_useButton->interactable) GuiManager().ShowAlert(Locale::TryGet("help_apply"));
  m_player3dView->UpdateSkin(/*resetConfiguration=*/true);
  LetApply();
  RebuildItemsList();
}

void CharacterEditorScreen::RebuildItemsList() {
  m_contentLayout->SetItemSize(m_currentBodyPart == BodyPart::Body ? m_torsoCellSize : m_defaultCellSize);
  const PlayerSkinController& skin = m_player3dView->SkinController();
  const PlayerSkinContainer& wardrobe = *skin.CurrentContainer();
  const auto owned = OwnedParts();
  m_currentItemsCollection->Show(owned, *wardrobe.GetElementInCollection(BodyPart::Head, skin.Configuration().HeadId),
                                 {this, &CharacterEditorScreen::OnBodyPartItemSelected});
  m_hint->SetActive(owned.size() < wardrobe.GetCollectionByBodyPart(m_currentBodyPart).size());
}

std::vector<const PlayerSkinContainer::IBodyPart*> CharacterEditorScreen::OwnedParts() const {
  const PlayerDynamicInfo& info = Profile().PlayerDynamicInfo();
  const std::vector<int>* owned[] = {&info.HelmetSkins, &info.HeadSkins, &info.BodySkins};
  const auto wardrobe = m_player3dView->SkinController().CurrentContainer()->GetCollectionByBodyPart(m_currentBodyPart);

  std::vector<const PlayerSkinContainer::IBodyPart*> found;
  for (const int id : *owned[static_cast<int>(m_currentBodyPart)]) {
    for (const RemoteCharacterSkin& skin : Model().GameConfig().Skins(m_currentBodyPart)) {
      const auto part = std::ranges::find(wardrobe, skin.sid, [](const auto* each) { return each->id; });
      const bool isNew = skin.id == id && part != wardrobe.end() && std::ranges::count(found, *part) == 0;
      if (isNew) found.push_back(*part);
    }
  }
  return found;
}

void CharacterEditorScreen::OnBodyPartItemSelected(const std::string& id) {
  m_player3dView->SkinController().SetBodyPart(m_currentBodyPart, id);
  m_player3dView->UpdateSkin(/*resetConfiguration=*/false);
  m_currentItemsCollection->Select(id);
  LetApply();
}

// Enables the button while the player tries on something that isn't worn yet.
void CharacterEditorScreen::LetApply() {
  SetInteractable(*m_useButton, m_player3dView->SkinController().Configuration() != Profile().SkinConfiguration());
}

void CharacterEditorScreen::OnBodyTypeToggleChanged(bool isMale) {
  const BodyType type = isMale ? BodyType::HumanMale : BodyType::HumanFemale;
  if (std::exchange(m_currentBodyType, type) == type) return;
  m_player3dView->SkinController().SetBodyType(type);
  SaveConfigurationAndSendToServer();
  RebuildItemsList();
}

void CharacterEditorScreen::SaveConfigurationAndSendToServer() {
  m_saving.emplace("", Broadcaster::On<PlayerUpdatedByServer>(), nullptr, nullptr);
  SendAppearance(Profile().SkinConfiguration(), m_player3dView->SkinController().Configuration());
}

void CharacterEditorScreen::OnPlayerUpdatedBySever() {
  LetApply();
  if (m_localLobbyRuntimeSkinController) m_localLobbyRuntimeSkinController->SendCurrentConfiguration();
  m_currentItemsCollection->Select(Profile().SkinConfiguration().Part(m_currentBodyPart));
  ReportCosmetics(Profile());
}

// In the lobby the profile opens instead of this screen, elsewhere in front of it.
void CharacterEditorScreen::OnAvatarButtonPressed() {
  if (!m_localLobbyRuntimeSkinController) return ShowProfile();
  m_player3dView->Close(Delegate<>(ShowProfile));
}

// Renews the screen after a visit to the market: the player may own more now, and what was tried on here is gone.
void CharacterEditorScreen::OnHide(bool hidden) {
  if (!m_player3dView) return;
  if (hidden) return m_contentLayout->SavePosition();
  LetApply();
  RebuildItemsList();
  m_contentLayout->RestorePosition();
}

void CharacterEditorScreen::OnDisable() {
  if (!m_player3dView) return;
  m_player3dView->UpdateSkin(/*resetConfiguration=*/true);
  m_player3dView->ResetAdditiveOffset(*this);
}

static const Registered<CharacterEditorScreen> registered;

}  // namespace game
