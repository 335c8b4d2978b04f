#include "game/devtools/CharacterSkinsSelection.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/tools/Collections.h"
#include "game/meta/IGameModel.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/presentation/skin/ISkinsSceneController.h"

namespace game {
namespace {

constexpr const char* None = "None";

std::vector<const PlayerSkinContainer::IBodyPart*> PartsOf(BodyType type, BodyPart part) {
  return FindController<ISkinsSceneController>()->GetSkinContainer(type)->GetCollectionByBodyPart(part);
}

}  // namespace

void NameChoice::OnCreate() {
  m_less->clicked += {this, [this] { Step(/*next=*/false); }};
  m_more->clicked += {this, [this] { Step(/*next=*/true); }};
}

void NameChoice::Init(std::vector<std::string> names, std::function<void()> byArrow) {
  m_names = std::move(names);
  m_byArrow = std::move(byArrow);
  Choose(0);
}

void NameChoice::Choose(std::size_t index) {
  m_chosen = index < m_names.size() ? index : 0;
  m_name->text = Name();
}

void NameChoice::Choose(std::string_view name) {
  Choose(static_cast<std::size_t>(std::ranges::find(m_names, name) - m_names.begin()));
}

void NameChoice::SetInteractable(bool on) { m_less->interactable = m_more->interactable = on; }

void NameChoice::Step(bool next) {
  Choose(loopedIndex(m_chosen, m_names.size(), next));
  if (m_byArrow) m_byArrow();
}

void CharacterEditorBodyPartView::Init(std::string_view selectedId, std::string_view currentAbility,
                                       OnSelected onSelected, OnSelected onAbilitySelected,
                                       const std::vector<const PlayerSkinContainer::IBodyPart*>& bodyParts) {
  std::vector<std::string> names, abilities{None};
  for (const PlayerSkinContainer::IBodyPart* part : bodyParts) names.push_back(part->id);
  m_parts->Init(names, [this, onSelected] {
    OfferAbilities();
    onSelected(m_bodyPart, CurrentId());
  });
  if (m_abilityContainer) {
    for (const Ref<ArmorAbility>& ability : TheGame::ioc().getClass<IAbilitiesData>()->AllArmorAbilities())
      abilities.push_back(ability->presetId);
    m_abilityContainer->Init(abilities, [this, onAbilitySelected] {
      onAbilitySelected(m_bodyPart, m_abilityContainer->Index() == 0 ? "" : m_abilityContainer->Name());
    });
    m_abilityContainer->Object().SetActive(currentAbility != NotAbilityContainer);
  }
  UpdateCurrentValues(selectedId, currentAbility);
}

void CharacterEditorBodyPartView::UpdateCurrentValues(std::string_view id, std::string_view ability) {
  m_parts->Choose(id);
  if (m_abilityContainer) m_abilityContainer->Choose(ability);
  OfferAbilities();
}

// An ability belongs to a piece of clothing: where nothing is worn there is none to choose.
void CharacterEditorBodyPartView::OfferAbilities() {
  if (m_abilityContainer) m_abilityContainer->SetInteractable(CurrentId() != None);
}

void CharacterEditorBodyTypeView::Init(BodyType current, const std::function<void(BodyType)>& onSelected) {
  m_types->Init({std::string(EnumName(BodyType::HumanMale)), std::string(EnumName(BodyType::HumanFemale))},
                [this, onSelected] { onSelected(Current()); });
  m_types->Choose(static_cast<std::size_t>(current));
}

void CharacterSkinsSelection::Init(int number, const BotSettingsData& bot) {
  m_number->text = "Bot " + std::to_string(number);
  m_type->Init(bot.BodyPart.Type, [this](BodyType) { Dress(Bot().BodyPart); });
  Dress(bot.BodyPart);
  std::vector<std::string> weapons;
  for (const auto& weapon : Model().GameConfig().weapons) weapons.push_back(weapon.sid);
  m_weapon->Init(weapons);
  m_weapon->Choose(static_cast<std::size_t>(bot.WeaponId));
}

// Offers what this body type can wear, with the parts of `look` chosen.
void CharacterSkinsSelection::Dress(const PlayerAppearance& look) {
  const auto nobodyAsks = [](BodyPart, const std::string&) {};
  for (const Ref<CharacterEditorBodyPartView>& part : m_buttons) {
    part->Init(look.Part(part->BodyPart()), CharacterEditorBodyPartView::NotAbilityContainer, nobodyAsks, nobodyAsks,
               PartsOf(m_type->Current(), part->BodyPart()));
  }
}

BotSettingsData CharacterSkinsSelection::Bot() const {
  PlayerAppearance look{.Type = m_type->Current()};
  for (const Ref<CharacterEditorBodyPartView>& part : m_buttons)
    look = look.WithPart(part->BodyPart(), part->CurrentId());
  return {.BodyPart = {look}, .WeaponId = static_cast<int>(m_weapon->Index())};
}

void CharacterSkinsSelection::Randomize() {
  for (const Ref<CharacterEditorBodyPartView>& part : m_buttons) {
    const auto parts = PartsOf(m_type->Current(), part->BodyPart());
    const int any = Random::Shared().Below(static_cast<int>(parts.size()));
    part->UpdateCurrentValues(parts[static_cast<std::size_t>(any)]->id, "");
  }
}

static const Registered<NameChoice> registeredChoice;
static const Registered<CharacterEditorBodyPartView> registeredPart;
static const Registered<CharacterEditorBodyTypeView> registeredType;
static const Registered<CharacterSkinsSelection> registered;

}  // namespace game
