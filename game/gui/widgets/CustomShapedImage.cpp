#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Lets touches through where its picture is transparent.
class CustomShapedImage final : public Component {
 public:
  void OnCreate() override {
    if (m_graphics && m_alphaThreshold > 0) m_graphics->touchAlpha = m_alphaThreshold;
  }
  static void Fields(auto&& field) {
    field(Names<&CustomShapedImage::m_graphics>, Optional);
    field(Names<&CustomShapedImage::m_alphaThreshold>);
  }

 private:
  Ref<Image> m_graphics;
  float m_alphaThreshold = 0;
};
const Registered<CustomShapedImage> registered;

}  // namespace
}  // namespace game
