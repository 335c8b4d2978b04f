#pragma once
#include "game/gui/UICanvasGroupBase.h"
#include "game/meta/rewards/StoreItems.h"

namespace engine {
class Image;
class Text;
struct Sprite;
}  // namespace engine

namespace game {

// A picture with a number.
class BattlePassContentView : public BaseGameObject {
 public:
  void Setup(Ref<Sprite>, int value);  // none: the picture stays

  static void Fields(auto&& field) { field(Names<&BattlePassContentView::m_image, &BattlePassContentView::m_value>); }

 private:
  Ref<engine::Image> m_image;
  Ref<engine::Text> m_value;
};

// What a step gives: up to three currencies, or one thing.
class BattlePassRewardView : public Component {
 public:
  void Init(const CS_RewardBucket&, bool isCollected);

  static void Fields(auto&& field) {
    using T = BattlePassRewardView;
    field(Names<&T::m_mainGroup, &T::m_coinsGroup, &T::m_coinsView, &T::m_generalView, &T::m_collected>);
  }

 private:
  struct CoinsViews {
    Ref<BattlePassContentView> HardExp, SoftCoin, HardCoin;
  };
  void ShowCoins(const CS_Coin&);

  Ref<engine::CanvasGroup> m_mainGroup, m_coinsGroup;
  CoinsViews m_coinsView;
  Ref<BattlePassContentView> m_generalView;
  Ref<SceneObject> m_collected;
};

class BattlePassColumn : public UICanvasGroupBase {
 public:
  void Init(const BattlePassStepModel&);

  static void Fields(auto&& field) {
    using T = BattlePassColumn;
    UICanvasGroupBase::Fields(field);
    field(Names<&T::m_metalReward, &T::m_premReward, &T::m_columnLabel>);
  }

 private:
  Ref<BattlePassRewardView> m_metalReward, m_premReward;  // for everybody; for who has the pass
  Ref<engine::Text> m_columnLabel;
};

}  // namespace game
