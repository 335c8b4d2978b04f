#include "game/battle/ending/EndBattleTables.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/data/ModeData.h"
#include "game/foundation/tools/Format.h"

namespace game {

void EndBattleScoreTablePlayer::Setup(const BattleFinishedPlayer& player, const AvatarContainer& avatars) {
  const bool isMe = player.IsLocalPlayer && player.IsPlayer;
  SetVisible(true);
  m_avatarImage->sprite = avatars.At(player.AvatarIndex);
  m_nickNameText->text = player.Name;
  if (isMe) m_nickNameText->color = m_localPlayerNickNameColor;
  m_localPlayerBG->Enable(isMe);
  m_scoreText->text = ToText(player.Scores.at(ScoreType::Points));
  m_topPlayerIcon->Enable(player.Place == 1);
}

void EndBattleScoreTablePlayer::SetVisible(bool visible) { m_group->SetAlpha(visible ? 1 : 0); }

void EndBattleAbstractTable::OnCreate() { Object().Find<Canvas>()->Enable(false); }

void EndBattleAbstractTable::Init(Ref<BattleFinishedData> data, Ref<AvatarContainer> avatars) {
  m_data = data;
  m_avatars = avatars;
  Object().Find<Canvas>()->Enable(true);
}

void EndBattleAbstractTable::Fill(const Rows& rows,
                                  const std::function<bool(const BattleFinishedPlayer&)>& which) const {
  auto row = rows.begin();
  for (const BattleFinishedPlayer& player : m_data->AllPlayers) {
    if (row != rows.end() && which(player)) (*row++)->Setup(player, *m_avatars);
  }
  for (; row != rows.end(); ++row) (*row)->SetVisible(false);
}

void DMEndBattleScoreTable::Init(Ref<BattleFinishedData> data, Ref<AvatarContainer> avatars) {
  EndBattleAbstractTable::Init(data, avatars);
  Fill(m_players, [](const BattleFinishedPlayer&) { return true; });
  FitBackground(data->AllPlayers.size());
}

void DMEndBattleScoreTable::FitBackground(std::size_t players) {
  constexpr float FullTable = 8;
  const Vec2 full = m_backgrondToFit->Size();
  const float share = std::min(static_cast<float>(players) / FullTable, 1.0f);
  m_backgrondToFit->SetSize({full.x, std::lerp(m_minBackgrondHeight, full.y, share)});
}

void TDMEndBattleScoreTable::OnCreate() {
  EndBattleAbstractTable::OnCreate();
  for (const TweeningRectData& rect : m_tweeningRects) rect.m_Rect->Object().SetActive(false);
}

void TDMEndBattleScoreTable::Init(Ref<BattleFinishedData> data, Ref<AvatarContainer> avatars) {
  EndBattleAbstractTable::Init(data, avatars);
  m_friendScore->text = ToText(data->FriendScore);
  m_enemyScore->text = ToText(data->EnemyScore);
}

void TDMEndBattleScoreTable::Activate() {
  if (const auto animator = Object().Find<Animator>()) animator->SetTrigger("Activate");
  for (const TweeningRectData& rect : m_tweeningRects) StartRoutine(SlideIn(rect));
  const Team ours = Data().isLocalTeamBlue ? Team::blue : Team::red;
  Fill(m_friendTeam, [ours](const BattleFinishedPlayer& player) { return player.Team == ours; });
  Fill(m_enemyTeam, [ours](const BattleFinishedPlayer& player) { return player.Team != ours; });
}

void EndBattleBestPlayerBy::Setup(const BattleFinishedData& data, const AvatarContainer& avatars,
                                  const UIMedalContainer& medals) {
  const BattleFinishedPlayer* best = data.BestScorePlayer(m_bestByScoreType);
  const bool isCounted = m_bestByScoreType != ScoreType::Assists || HasTeams(data.Mode);
  const bool isEarned = best && (m_bestByScoreType == ScoreType::Deaths || best->Scores.at(m_bestByScoreType) > 0);
  Object().SetActive(isEarned && isCounted);
  if (!Object().IsSetActive()) return;
  m_avatarImage->sprite = avatars.At(best->AvatarIndex);
  m_medalImage->sprite = medals.GetSprite(m_bestByScoreType);
  m_scoreCountText->text = ToText(best->Scores.at(m_bestByScoreType));
  m_scoreNameText->text = best->Name;
}

static const Registered<EndBattleScoreTablePlayer> registeredRow;
static const Registered<DMEndBattleScoreTable> registered;
static const Registered<TDMEndBattleScoreTable> registeredOfTeams;
static const Registered<EndBattleBestPlayerBy> registeredBest;

}  // namespace game
