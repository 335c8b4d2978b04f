#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/meta/rewards/StoreItems.h"

namespace engine {
class LineGroup;
class Text;
class UiRect;
}  // namespace engine

namespace game {

// The card of an offer in the market. The server says which pictures and words it shows, and at which m_layoutPoints.
class MarketItemView : public Component {
 public:
  void Init(const StoreModel&);  // may be called again, for another offer
  const StoreModel& Model() const { return m_model; }
  void SetWorn(bool isWorn) { m_worn->SetActive(isWorn); }  // true: the character beside the card wears the offer
  Delegate<const StoreModel&> Purchase;                     // called by a press on the button
  Delegate<const StoreModel&> Described;                    // called by a press on the rest of the card

  void OnButtonClick() { Purchase(m_model); }
  void OnCardClick() { Described(m_model); }
  void OnStart() override;
  void OnFrame() override { ShowTimeLeft(); }

  static void Fields(auto&& field) {
    using T = MarketItemView;
    field(Names<&T::m_generatedTextColor, &T::m_layoutGroup, &T::m_timerObject, &T::m_timerText, &T::m_h1Text,
                &T::m_h2Text, &T::m_layoutPoints, &T::m_generatedElementsParent, &T::m_worn, &T::OnButtonClick,
                &T::OnCardClick>);
  }

 private:
  struct LayoutPoint {
    Ref<UiRect> Transform;
    int Id = 0;
  };
  void ShowTimeLeft();
  void ShowElements();
  void CreateVisualElement(const StoreModel::VisualElement&);

  Color m_generatedTextColor;
  Ref<LineGroup> m_layoutGroup;
  Ref<SceneObject> m_timerObject, m_generatedElementsParent, m_worn;
  Ref<Text> m_timerText, m_h1Text, m_h2Text;
  std::vector<LayoutPoint> m_layoutPoints;
  StoreModel m_model;
  bool m_isPlaced = false;
};

}  // namespace game
