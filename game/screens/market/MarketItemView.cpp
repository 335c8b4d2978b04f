#include "game/screens/market/MarketItemView.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/data/texts/Locale.h"
#include "game/gui/widgets/Icons.h"

namespace game {

using Element = StoreModel::VisualElement;

void MarketItemView::Init(const StoreModel& offer) {
  m_model = offer;
  m_h1Text->text = offer.Bucket.name;
  m_h2Text->text = offer.Bucket.desc;
  const bool expires = offer.ExpirationTime > 0;
  m_timerObject->SetActive(expires);
  m_layoutGroup->padding.top = expires ? 0 : 65;  // room in place of the countdown, so that the title doesn't move up
  m_layoutGroup->spacing = expires ? 14 : 20;
  ShowTimeLeft();
  if (m_isPlaced) ShowElements();
}

// Creates pictures and words only now: before the card is first shown, its m_layoutPoints have no places yet.
void MarketItemView::OnStart() {
  m_isPlaced = true;
  ShowElements();
}

void MarketItemView::ShowElements() {
  for (SceneObject* old : std::vector(m_generatedElementsParent->Children())) old->DestroyNow();
  for (const Element& element : m_model.VisualElements) CreateVisualElement(element);
}

void MarketItemView::ShowTimeLeft() {
  if (m_model.ExpirationTime <= 0) return;
  const int left = std::max(ToInt(m_model.ExpirationTime - Clock::Now()), 0);
  m_timerText->text = Locale::TryGet("market_time_left", left / 3600, left / 60 % 60, left % 60);
}

void MarketItemView::CreateVisualElement(const Element& element) {
  const LayoutPoint* point = FindBy(m_layoutPoints, element.PointId, &LayoutPoint::Id);
  if (!point) return;
  const bool isText = element.Type == Element::ElementType::Text;
  SceneObject& made = SceneObject::Create(isText ? "GeneratedText" : "GeneratedImage", point->Transform->Object());
  UiRect& rect = made.Add<UiRect>();
  rect.SetSize(Vec2(static_cast<float>(element.Size)));
  if (isText) {
    Text& text = made.Add<Text>();
    text.text = element.Value;
    text.fontSize = element.Size;
    text.color = m_generatedTextColor;
    text.alignment = Align::Center;
    text.wrap = false;
  } else {
    Image& image = made.Add<Image>();
    image.sprite = IconLoader::GetIcon(element.Value);
    image.keepAspect = true;
    image.touchable = false;
  }
  made.SetParent(m_generatedElementsParent);
  made.SetLocalRotation(AngleAxis(static_cast<float>(element.Rotation), {0, 0, 1}));
  made.SetLocalScale(Vec3(1));
}

static const Registered<MarketItemView> registered;

}  // namespace game
