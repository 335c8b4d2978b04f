#pragma once
#include "engine/ui/Widgets.h"
#include "game/meta/PlayerAppearance.h"

namespace game {

// The tab of one part of the body.
class EditorScreenCategody : public Component {
 public:
  Event<game::BodyPart, bool> Changed;
  game::BodyPart BodyPart() const { return m_bodyPart; }
  void SetIsOn(bool on) { m_toggle->Set(on); }

  void OnCreate() override { m_toggle->changed += {this, &EditorScreenCategody::OnStateChanged}; }
  static void Fields(auto&& field) { field(Names<&EditorScreenCategody::m_toggle, &EditorScreenCategody::m_bodyPart>); }

 private:
  void OnStateChanged(bool on) { Changed.Raise(m_bodyPart, on); }

  Ref<engine::Toggle> m_toggle;
  game::BodyPart m_bodyPart = game::BodyPart::Helmet;
};

}  // namespace game
