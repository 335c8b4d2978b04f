#include "game/screens/RewardScreen.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/animation/Motion.h"
#include "engine/core/Engine.h"
#include "engine/core/PlainText.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/arsenal/InventoryStartScreen.h"
#include "game/audio/AudioHelper.h"
#include "game/battle/EndBattleScene.h"
#include "game/data/players/PlayerSkinContainer.h"
#include "game/data/texts/Locale.h"
#include "game/data/weapons/WeaponSkinContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Format.h"
#include "game/lobby/LobbyFooter.h"
#include "game/lobby/PlayerResourcesView.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/presentation/skin/ISkinsSceneController.h"
#include "game/screens/LevelUpScreen.h"
#include "game/services/AnalyticsEvents.h"
#include "game/services/StatisticSystem.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

using SkinReward = game::MatchReward::SkinReward;
using SkinType = game::MatchReward::SkinType;

constexpr float RevealSeconds = 0.6f;  // until the first card opens

std::string Plus(int amount) { return "+" + ToText(amount); }

// Index in `tiers` of the level that `experience` gives. Never the last one, since the next level is shown, too.
std::size_t TierOf(const std::vector<RemoteTierConfig>& tiers, int experience) {
  std::size_t tier = 0;
  while (tier + 2 < tiers.size() && tiers[tier + 1].exp <= experience) ++tier;
  return tier;
}

}  // namespace

void RewardScreen::Setup(game::DisplayMode mode) {
  GuiController::Setup(mode);
  StartRoutine(WaitForReward());
}

Routine RewardScreen::WaitForReward() {
  constexpr double Patience = 10;
  const double latest = Clock::Now() + Patience;
  const auto reward = [] {
    const Ref<BattleFinishedData> result = EndBattleScene::LastBattleFinishedData();
    return result && result->MatchReward ? &*result->MatchReward : nullptr;
  };
  m_busy.emplace("WAITING FOR SERVER");
  co_await until([=] { return reward() || Clock::Now() > latest; });
  m_busy.reset();
  if (!reward()) co_return Close();
  Show(*reward());
}

void RewardScreen::Show(const game::MatchReward& reward) {
  const BattleFinishedData& result = *EndBattleScene::LastBattleFinishedData();
  const std::string rank = result.PlaceInWords();
  m_screenName = Locale::TryGet("match_result_" + ToLower(EnumName(result.Result)));
  if (!rank.empty()) m_screenName += " · " + rank;
  const auto& gained = reward.IsPremium() ? reward.PremiumReward : reward.StandardReward;
  ShowBar(gained);
  ShowBonuses(reward);
  StartRoutine(Count(m_pointsEarnedText, reward.TotalPoints, 0.1f));
  m_softReward->SetActive(gained.Soft > 0);
  StartRoutine(Count(m_softRewardText, gained.Soft, RevealSeconds));
  m_hardReward->SetActive(gained.Hard > 0);
  StartRoutine(Count(m_hardRewardText, gained.Hard, RevealSeconds));
  for (const SkinReward& won : reward.Skins()) AddCard(won);
  ShowExperience(gained.HardExp);
  if (auto levelUp = StatisticSystem::CreateEvent<LevelUpEvent>()) StatisticSystem::SendEvent(*levelUp);

  constexpr float Apart = 0.16f;  // seconds between two cards
  int place = 0;
  for (SceneObject* card : m_rewardsParent->Children()) {
    if (!card->IsSetActive()) continue;
    Call(RevealSeconds + Apart * static_cast<float>(place), [] { AudioHelper::playGUISounds("sound_prize"); });
    card->Find<Animator>()->SetFloat("Pace", 1 / static_cast<float>(++place));
  }
  m_mainPanel->Object().Parent()->Find<Animator>()->SetTrigger("reveal");
}

// Shows the player's money as it was before the reward, which is added when the player takes it. This screen may open
// again after some of the reward is spent, so no amount is shown below 0.
void RewardScreen::ShowBar(const game::MatchReward::Reward& gained) {
  m_footer = GuiManager().TryGet<LobbyFooter>();
  if (!m_footer) {
    m_footer = GuiManager().Show<LobbyFooter>(game::DisplayMode::Persistent);
    m_footer->Init();
  }
  m_footer->SetScreenName(m_screenName);
  m_footer->SetActiveRightGroup(false);
  m_footer->ResourcesView()->EnableUpdate(false);
  const PlayerResources& now = Profile().Resources();
  m_footer->ResourcesView()->ModifyResources(
      {.Soft = -std::min(gained.Soft, now.Soft), .Hard = -std::min(gained.Hard, now.Hard)});
}

void RewardScreen::ShowBonuses(const game::MatchReward& reward) {
  m_firstPlaceBlock->SetActive(reward.FirstPlaceBonus > 0);
  m_firstPlaceScoreText->text = Plus(reward.FirstPlaceBonus);
  m_teamWinBlock->SetActive(reward.TeamWinBonus > 0);
  m_teamWinScoreText->text = Plus(reward.TeamWinBonus);
  if (reward.FirstPlaceBonus > 0 || reward.TeamWinBonus > 0) return;
  m_leftPanel->SetActive(false);
  m_mainPanel->SetAnchoredPosition({0, m_mainPanel->AnchoredPosition().y});
}

void RewardScreen::ShowExperience(int gained) {
  const std::vector<RemoteTierConfig>& tiers = Model().GameConfig().tiers;
  const int now = Profile().Resources().Exp, before = now - gained;
  const std::size_t tier = TierOf(tiers, before);
  ShowBadge(tier, *m_currentDivisionImage, *m_currentLevelObject, *m_currentLevelExtraImage);
  ShowBadge(tier + 1, *m_nextDivisionImage, *m_nextLevelObject, *m_nextLevelExtraImage);
  const int from = tiers[tier].exp, to = tiers[tier + 1].exp;
  m_isLevelUp = before < to && now >= to;
  m_leftXpText->text = ToText(from);
  m_rightXpText->text = ToText(to);
  m_xpGainedText->text = Plus(gained);
  const auto share = [&](int experience) {
    return std::clamp(static_cast<float>(experience - from) / static_cast<float>(to - from), 0.0f, 1.0f);
  };
  StartRoutine(FillBar(share(before), share(now)));
}

// The first level of a division shows the division's emblem, each other level its number.
void RewardScreen::ShowBadge(std::size_t tier, Image& division, SceneObject& level, Image& levelImage) {
  const std::vector<RemoteTierConfig>& tiers = Model().GameConfig().tiers;
  const bool isFirst = tier == 0 || tiers[tier - 1].battle_bucket != tiers[tier].battle_bucket;
  division.Object().SetActive(isFirst);
  level.SetActive(!isFirst);
  if (isFirst) {
    division.sprite = m_levelIconsContainer->GetDivisionSprite(tiers[tier].battle_bucket);
  } else {
    levelImage.sprite = m_levelIconsContainer->GetLevelSprite(static_cast<int>(tier) + 1);
  }
}

Routine RewardScreen::Count(Ref<Text> text, int amount, float delay) {
  constexpr float CountSeconds = 0.5f;
  text->text = ToText(0);
  co_await seconds(delay);
  for (float part = 0; part < 1;) {
    co_await nextFrame();
    part = std::min(part + Clock::FrameTime() / CountSeconds, 1.0f);
    text->text = ToText(static_cast<int>(std::lround(static_cast<float>(amount) * Eased(Ease::Out, part))));
  }
}

Routine RewardScreen::FillBar(float from, float to) {
  const Vec2 full{m_xpBarBack->Size().x, m_xpBarFill->Size().y};
  const auto show = [this, full](float share) { m_xpBarFill->SetSize({full.x * share, full.y}); };
  show(from);
  m_xpGainedText->Enable(false);
  co_await seconds(RevealSeconds);
  AudioHelper::playGUISounds("sound_count");
  for (float passed = 0; passed < m_xpFillTime; passed += Clock::FrameTime()) {
    show(std::lerp(from, to, passed / m_xpFillTime));
    co_await nextFrame();
  }
  show(to);
  m_xpGainedText->Enable(true);
  if (to < 1) co_return;
  // The bar is full: the pictures of the next level are no longer grey.
  for (const Ref<Image>& badge : {m_nextDivisionImage, m_nextLevelExtraImage}) badge->material = nullptr;
}

void RewardScreen::AddCard(const SkinReward& won) {
  const Ref<SceneObject> filled = won.Type == SkinType::Avatar   ? FillAvatar(won.Id)
                                  : won.Type == SkinType::Weapon ? FillWeaponSkin(won.Id)
                                                                 : FillCharacterSkin(won);
  if (!filled) return CinderLog::LogError("Cannot find {0} skin with id {1}", EnumName(won.Type), won.Id);
  SceneObject::Copy(*filled, {.parent = m_rewardsParent}).SetActive(true);
}

Ref<SceneObject> RewardScreen::FillCharacterSkin(const SkinReward& won) {
  const auto part = static_cast<BodyPart>(won.Type);
  const RemoteCharacterSkin* skin = FindBy(Model().GameConfig().Skins(part), won.Id, &RemoteCharacterSkin::id);
  if (!skin) return nullptr;
  const auto skins = FindController<ISkinsSceneController>();
  const auto* look = skins->GetSkinContainer(BodyType{skin->gt})->GetElementInCollection(part, skin->sid);
  m_characterSkinRewardImage->sprite = TheGame::ioc().getClass<IResourceManager>()->GetResource<Sprite>(look->icon);
  const float height = part == BodyPart::Body ? m_torsoHeight : m_baseHeight;
  m_characterSkinRewardBackground->SetSize({m_characterSkinRewardBackground->Size().x, height});
  return m_characterSkinReward;
}

Ref<SceneObject> RewardScreen::FillAvatar(int id) {
  const RemoteCharacterSkin* avatar = FindBy(Model().GameConfig().skin_avatar, id, &RemoteCharacterSkin::id);
  const auto index = avatar ? ReadNumber<std::size_t>(avatar->sid) : std::nullopt;
  if (!index || *index >= m_avatarContainer->avatars.size()) return nullptr;
  m_avatarRewardImage->sprite = m_avatarContainer->avatars[*index];
  return m_avatarReward;
}

Ref<SceneObject> RewardScreen::FillWeaponSkin(int id) {
  const RemoteSkinConfig* won = FindBy(Model().GameConfig().weaponSkin, id, &RemoteSkinConfig::id);
  const auto all = Resources::Load<WeaponSkinCollection>("Weapons/WeaponShare/WeaponSkinCollection");
  const auto* skin = FindBy(all->skinsData, won ? won->sid : "", &SkinData::skinId);
  if (!skin) return nullptr;
  const Ref<Sprite> picture = skin->Picture();
  m_weaponSkinRewardImage->sprite = picture;
  m_weaponSkinRewardImage->color = picture ? Color{1, 1, 1, 1} : skin->skinColor;
  return m_weaponSkinReward;
}

// After a new level LevelUpScreen follows, else InventoryStartScreen. From both one comes to the lobby.
void RewardScreen::OnTakeRewardPressed() {
  m_leadsOn = true;
  if (m_softReward->IsActive()) m_footer->ResourcesView()->FlyCoinsIn(m_softReward->Position());
  Close();
  EndBattleScene::SetData(nullptr);
  if (m_isLevelUp) return GuiManager().Show<LevelUpScreen>(game::DisplayMode::DialogAddFront)->Init(m_screenName);
  FindController<IInventoryPlayerView>()->Init<InventoryStartScreen>(/*openRewardPopup=*/EndBattleScene::Unload());
}

void RewardScreen::OnShowAgainPressed() {
  m_leadsOn = true;
  Close();
  GuiManager().Show<RewardScreen>(game::DisplayMode::DialogAddFront);
}

// Shows the present money in the lobby's bar again, when this screen closes or the market opens over it.
void RewardScreen::ShowMoney() {
  if (!m_footer) return;
  m_footer->ResourcesView()->EnableUpdate(true);
  m_footer->ResourcesView()->SetResources(Profile().Resources());
}

void RewardScreen::OnHide(bool hidden) {
  if (hidden) ShowMoney();
}

void RewardScreen::Close() {
  GuiController::Close();
  ShowMoney();
  if (m_footer) m_footer->SetActiveRightGroup(true);
  if (m_leadsOn) return;
  EndBattleScene::SetData(nullptr);
  ReturnToLobby();
}

static const Registered<RewardScreen> registered;

}  // namespace game
