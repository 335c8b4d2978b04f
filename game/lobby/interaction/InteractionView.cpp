#include "game/lobby/interaction/InteractionView.h"

#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/gui/widgets/effects/Animations.h"

namespace game {

void InteractionView::Show(const Interaction& interaction, Ref<Sprite> defaultIcon) {
  m_interaction = interaction;
  m_text->text = interaction.Name;
  m_icon->sprite = interaction.Icon ? interaction.Icon : defaultIcon;
  Object().SetActive(true);
  if (interaction.InteractionType == Interaction::Type::Back) Object().SetSiblingIndex(0);
}

void NestedInteractionView::AnimateUp() { m_iconAnimator->AnimateUp(); }
void NestedInteractionView::AnimateDown() { m_iconAnimator->AnimateDown(); }

static const Registered<InteractionView> registered;
static const Registered<NestedInteractionView> registeredNested;

}  // namespace game
