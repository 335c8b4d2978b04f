#pragma once
#include "game/gui/GuiController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

struct StoreModel;

// Describes one thing from the market, and has the button that buys it.
class StoreItemDescriptionDialog : public GuiController {
 public:
  void Init(const StoreModel& item, Delegate<> onBuyButtonClick);
  SceneObject& ShowLook();  // shows a LookView instead of the icon, and returns its object
  void OnBuyButtonClick();
  void OnExitButtonClick() { Close(); }

  static void Fields(auto&& field) {
    GuiController::Fields(field);
    using T = StoreItemDescriptionDialog;
    field(Names<&T::m_h1, &T::m_h2, &T::m_price, &T::m_itemImage, &T::m_look, &T::OnBuyButtonClick,
                &T::OnExitButtonClick>);
  }

 private:
  Ref<engine::Text> m_h1, m_h2, m_price;
  Ref<engine::Image> m_itemImage;
  Ref<SceneObject> m_look;
  Delegate<> m_onBuyButtonClick;
};

}  // namespace game
