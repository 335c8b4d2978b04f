#pragma once
#include <string>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Shows the text of a key in the text beside it.
class LocalizeText : public Component {
 public:
  void OnCreate() override;
  virtual void Localize(std::string_view text);

  static void Fields(auto&& field) { field(Names<&LocalizeText::m_localeKey>); }

 private:
  std::string m_localeKey;
};

}  // namespace game
