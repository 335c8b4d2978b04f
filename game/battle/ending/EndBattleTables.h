#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "game/battle/BattleFinishedData.h"
#include "game/data/IconContainers.h"
#include "game/gui/widgets/effects/Animations.h"

namespace engine {
class CanvasGroup;
class Image;
class Text;
class UiRect;
}  // namespace engine

namespace game {

// One player's line in a score table.
class EndBattleScoreTablePlayer : public BaseGameObject {
 public:
  void Setup(const BattleFinishedPlayer& player, const AvatarContainer& avatars);
  void SetVisible(bool visible);

  static void Fields(auto&& field) {
    using T = EndBattleScoreTablePlayer;
    field(Names<&T::m_localPlayerNickNameColor, &T::m_localPlayerBG, &T::m_avatarImage, &T::m_nickNameText,
                &T::m_scoreText, &T::m_topPlayerIcon, &T::m_group>);
  }

 private:
  Color m_localPlayerNickNameColor;
  Ref<Image> m_localPlayerBG, m_avatarImage, m_topPlayerIcon;
  Ref<Text> m_nickNameText, m_scoreText;
  Ref<CanvasGroup> m_group;
};

// A score table after the battle. It stays hidden unless it is the one for the battle's mode.
class EndBattleAbstractTable : public BaseGameObject {
 public:
  virtual void Init(Ref<BattleFinishedData> data, Ref<AvatarContainer> avatars);
  virtual void Activate() = 0;  // called as the page with the table appears
  void OnCreate() override;

 protected:
  using Rows = std::vector<Ref<EndBattleScoreTablePlayer>>;
  const BattleFinishedData& Data() const { return *m_data; }
  void Fill(const Rows& rows, const std::function<bool(const BattleFinishedPlayer&)>& which) const;

 private:
  Ref<BattleFinishedData> m_data;
  Ref<AvatarContainer> m_avatars;
};

class DMEndBattleScoreTable final : public EndBattleAbstractTable {
 public:
  void Init(Ref<BattleFinishedData> data, Ref<AvatarContainer> avatars) override;
  void Activate() override {}
  static void Fields(auto&& field) {
    using T = DMEndBattleScoreTable;
    field(Names<&T::m_players, &T::m_backgrondToFit, &T::m_minBackgrondHeight>);
  }

 private:
  void FitBackground(std::size_t players);

  Rows m_players;
  Ref<UiRect> m_backgrondToFit;
  float m_minBackgrondHeight = 375;
};

class TDMEndBattleScoreTable final : public EndBattleAbstractTable {
 public:
  void Init(Ref<BattleFinishedData> data, Ref<AvatarContainer> avatars) override;
  void Activate() override;
  void OnCreate() override;
  static void Fields(auto&& field) {
    using T = TDMEndBattleScoreTable;
    field(Names<&T::m_tweeningRects, &T::m_friendScore, &T::m_enemyScore, &T::m_friendTeam, &T::m_enemyTeam>);
  }

 private:
  std::vector<TweeningRectData> m_tweeningRects;
  Ref<Text> m_friendScore, m_enemyScore;
  Rows m_friendTeam, m_enemyTeam;
};

// Shows who was the best in one kind of score.
class EndBattleBestPlayerBy final : public BaseGameObject {
 public:
  void Setup(const BattleFinishedData& data, const AvatarContainer& avatars, const UIMedalContainer& medals);
  static void Fields(auto&& field) {
    using T = EndBattleBestPlayerBy;
    field(Names<&T::m_avatarImage, &T::m_medalImage, &T::m_scoreCountText, &T::m_scoreNameText, &T::m_bestByScoreType>);
  }

 private:
  Ref<Image> m_avatarImage, m_medalImage;
  Ref<Text> m_scoreCountText, m_scoreNameText;
  ScoreType m_bestByScoreType = ScoreType::None;
};

}  // namespace game
