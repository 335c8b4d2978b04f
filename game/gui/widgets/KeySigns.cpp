#include "engine/assets/Record.h"
#include "engine/render/Window.h"
#include "engine/ui/Text.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Names the keys in its text as the player's keyboard does: where an English one has W, a French one has Z.
class KeySigns final : public Component {
 public:
  void OnStart() override {
    std::string& text = Object().Find<Text>()->text;
    for (std::size_t i = 0; i < text.size(); ++i) {
      const bool standsAlone = (i == 0 || text[i - 1] == ' ') && (i + 1 == text.size() || text[i + 1] == ' ');
      if (standsAlone) text[i] = Window::SignOf(text[i]);
    }
  }
  static void Fields(auto&&) {}
};
const Registered<KeySigns> registered;

}  // namespace
}  // namespace game
