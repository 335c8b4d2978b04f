#include "game/hud/layout/ElementDataCollection.h"

#include <algorithm>

#include "engine/ui/UiRect.h"
#include "game/data/settings/ClientSettingsPreset.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/TheGame.h"

namespace game {
namespace {

// Whether one could find and touch a control with this place and size.
bool IsSound(const ElementDataCollection::ElementData& element) {
  constexpr float Farthest = 2000, Smallest = 0.1f, Largest = 5;
  return IsFinite(element.AnchoredPosition) && glm::length(element.AnchoredPosition) < Farthest &&
         element.Scale >= Smallest && element.Scale <= Largest;
}

}  // namespace

ElementDataCollection ElementDataCollection::Of(std::span<const Ref<ConfigurableElement>> elements) {
  ElementDataCollection layout;
  for (const Ref<ConfigurableElement>& element : elements)
    layout.m_Elements.push_back({element->Id(), element->Scale(), element->AnchoredPosition()});
  return layout;
}

ElementDataCollection ElementDataCollection::Stored() {
  const Ref<IClientSettings> settings = TheGame::ioc().getClass<IClientSettings>();
  const std::string& own = settings->Controls().LayoutConfiguration;
  ElementDataCollection layout;
  if (own.empty() || !ReadJson(own, layout) || layout.m_Elements.empty()) {
    layout = {};
    (void)ReadJson(settings->Container().layout, layout);
  }
  return layout;
}

std::string ElementDataCollection::ToJson() const { return WriteJson(*this); }

void ElementDataCollection::ApplyTo(std::span<const Ref<ConfigurableElement>> elements) const {
  for (const ElementData& data : m_Elements) {
    const auto element = std::ranges::find(elements, data.Id, [](const auto& each) { return each->Id(); });
    if (element != elements.end() && IsSound(data)) (*element)->Restore(data);
  }
}

Vec2 ConfigurableElement::AnchoredPosition() const { return RectOf(Object())->AnchoredPosition(); }

void ConfigurableElement::SetScale(float scale) {
  UiRect& rect = *RectOf(Object());
  if (!m_referencedSize) m_referencedSize = rect.Size();
  m_scale = scale;
  rect.SetSize(*m_referencedSize * scale);
}

void ConfigurableElement::Restore(const ElementDataCollection::ElementData& data) {
  SetScale(data.Scale);
  m_defaulfAncoredPosition = data.AnchoredPosition;
  RectOf(Object())->SetAnchoredPosition(data.AnchoredPosition);
}

static const Registered<ConfigurableElement> registered;

}  // namespace game
