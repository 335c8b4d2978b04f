#pragma once
#include <string>
#include <vector>

#include "game/gui/UICanvasGroupBase.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

struct AvatarContainer;
struct StatPlayer;

// The better the connection, the more of its bars are lit.
class TableScorePingView : public Component {
 public:
  void UpdateView(float ping);  // ms

  static void Fields(auto&& field) {
    using T = TableScorePingView;
    field(Names<&T::m_sections, &T::m_badPingValue, &T::m_goodPingValue, &T::m_activeSectionColor,
                &T::m_inactiveSectionColor>);
  }

 private:
  std::vector<Ref<engine::Image>> m_sections;
  float m_badPingValue = 200, m_goodPingValue = 50;
  Color m_activeSectionColor, m_inactiveSectionColor;
};

class PlayerTableScoreController : public UICanvasGroupBase {
 public:
  void Show(const StatPlayer&);

  static void Fields(auto&& field) {
    using T = PlayerTableScoreController;
    UICanvasGroupBase::Fields(field);
    field(Names<&T::m_avatarImage, &T::m_avatarContainer, &T::m_nickName, &T::m_score, &T::m_kills, &T::m_assists,
                &T::m_deaths, &T::m_pingView>);
  }

 private:
  Ref<engine::Image> m_avatarImage;
  Ref<AvatarContainer> m_avatarContainer;
  Ref<engine::Text> m_nickName, m_score, m_kills, m_assists, m_deaths;
  Ref<TableScorePingView> m_pingView;
};

// A place in the score table, with a player or without one.
class TableScorePlayerSlot : public Component {
 public:
  void Show(int number, const StatPlayer&);
  void SetEmpty();
  void SetInfoBar(Ref<SceneObject> bar);  // takes it from where it was

  void OnEnable() override { SetEmpty(); }
  static void Fields(auto&& field) {
    using T = TableScorePlayerSlot;
    field(Names<&T::m_emptySymbol, &T::m_numberTex, &T::m_scoreController>);
  }

 private:
  std::string m_emptySymbol = "-";
  Ref<engine::Text> m_numberTex;
  Ref<PlayerTableScoreController> m_scoreController;
};

}  // namespace game
