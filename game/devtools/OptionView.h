#pragma once
#include <string_view>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/devtools/DebugOptions.h"

namespace engine {
class Text;
}

namespace game {

// A row that shows an option and changes it, by the switch, the slider or the field that it has.
class OptionView : public Component {
 public:
  static OptionView& Create(const DebugOption& option, SceneObject& list);  // `option` must have something to tune
  void OnFrame() override;                                                  // shows what others have changed

  static void Fields(auto&& field) { field(Names<&OptionView::m_name>); }

 private:
  void Init(const DebugOption& option);
  void Write(std::string_view text);
  void Show(std::string_view text);

  Ref<Text> m_name;
  const DebugOption* m_option = nullptr;
  std::string m_shown;
};

}  // namespace game
