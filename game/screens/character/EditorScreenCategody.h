#pragma once
#include "game/gui/widgets/ToggleScreenCategory.h"
#include "game/meta/PlayerAppearance.h"

namespace game {

// The tab of one part of the body.
class EditorScreenCategody : public ToggleScreenCategory {
 public:
  Event<game::BodyPart, bool> Changed;
  game::BodyPart BodyPart() const { return m_bodyPart; }
  void OnStateChanged(bool on) override { Changed.Raise(m_bodyPart, on); }

  static void Fields(auto&& field) {
    ToggleScreenCategory::Fields(field);
    field("bodyPart", &EditorScreenCategody::m_bodyPart);
  }

 private:
  game::BodyPart m_bodyPart = game::BodyPart::Helmet;
};

}  // namespace game
