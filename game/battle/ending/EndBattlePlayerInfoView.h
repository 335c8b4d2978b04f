#pragma once
#include "game/gui/widgets/Annotations.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

class EndBattleScreenPlayer;
class SmoothNumberView;

// The name above one of the winners.
class EndBattlePlayerInfoView final : public GenericAnnotation {
 public:
  void Init(const EndBattleScreenPlayer& player);

  static void Fields(auto&& field) {
    using T = EndBattlePlayerInfoView;
    GenericAnnotation::Fields(field);
    field(Names<&T::m_nameText, &T::m_scoreText, &T::m_crownImage>);
  }

 private:
  Ref<engine::Text> m_nameText;
  Ref<SmoothNumberView> m_scoreText;
  Ref<engine::Image> m_crownImage;
};

}  // namespace game
