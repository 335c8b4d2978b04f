#pragma once
#include <functional>
#include <string_view>

#include "game/gui/widgets/Icons.h"

namespace engine {
struct Button;
}

namespace game {

// A button whose text also chooses its picture.
class ContextButton : public Component {
 public:
  void Init(int index, std::function<void(ContextButton&)> onButtonPressed);  // call it once
  void SetInteractable(bool);
  void SetLabel(std::string_view);
  int Index() const { return m_index; }

  static void Fields(auto&& field) {
    field(Names<&ContextButton::m_label, &ContextButton::m_spritesMap, &ContextButton::m_image>);
  }

 private:
  Ref<engine::Text> m_label;
  SpritesMap m_spritesMap;
  Ref<engine::Image> m_image;
  Ref<engine::Button> m_button;  // null before Init
  int m_index = 0;
};

}  // namespace game
