#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/bots/TestBots.h"
#include "game/data/players/PlayerSkinContainer.h"

namespace engine {
struct Button;
class Text;
}  // namespace engine

namespace game {

// Two arrows that choose one of several names.
class NameChoice final : public Component {
 public:
  void Init(std::vector<std::string> names, std::function<void()> byArrow = {});  // the first one is chosen
  void Choose(std::size_t index);
  void Choose(std::string_view name);  // unknown: the first
  void SetInteractable(bool);          // whether the arrows can be pressed
  const std::string& Name() const { return m_names.at(m_chosen); }
  std::size_t Index() const { return m_chosen; }

  void OnCreate() override;
  static void Fields(auto&& field) { field(Names<&NameChoice::m_less, &NameChoice::m_more, &NameChoice::m_name>); }

 private:
  void Step(bool next);

  Ref<Button> m_less, m_more;
  Ref<Text> m_name;
  std::vector<std::string> m_names;
  std::function<void()> m_byArrow;
  std::size_t m_chosen = 0;
};

// Chooses a part of a character's look and, where the screen has a row for it, the ability that comes with the part.
class CharacterEditorBodyPartView final : public Component {
 public:
  // Gets the id of the chosen part, or of its ability; "": no ability.
  using OnSelected = std::function<void(BodyPart, const std::string& id)>;
  static constexpr std::string_view NotAbilityContainer = "NotAbilityContainer";

  void Init(std::string_view selectedId, std::string_view currentAbility, OnSelected onSelected,
            OnSelected onAbilitySelected, const std::vector<const PlayerSkinContainer::IBodyPart*>& bodyParts);
  void UpdateCurrentValues(std::string_view id, std::string_view ability);
  game::BodyPart BodyPart() const { return m_bodyPart; }
  const std::string& CurrentId() const { return m_parts->Name(); }

  static void Fields(auto&& field) {
    using T = CharacterEditorBodyPartView;
    field(Names<&T::m_bodyPart, &T::m_parts>);
    field(Names<&T::m_abilityContainer>, Optional);
  }

 private:
  void OfferAbilities();

  game::BodyPart m_bodyPart = game::BodyPart::Helmet;
  Ref<NameChoice> m_parts, m_abilityContainer;
};

class CharacterEditorBodyTypeView final : public Component {
 public:
  void Init(BodyType current, const std::function<void(BodyType)>& onSelected);
  BodyType Current() const { return static_cast<BodyType>(m_types->Index()); }

  static void Fields(auto&& field) { field(Names<&CharacterEditorBodyTypeView::m_types>); }

 private:
  Ref<NameChoice> m_types;
};

// Chooses what a test bot wears, and what it shoots with.
class CharacterSkinsSelection final : public Component {
 public:
  void Init(int number, const BotSettingsData& bot);
  BotSettingsData Bot() const;
  void Randomize();

  static void Fields(auto&& field) {
    using T = CharacterSkinsSelection;
    field(Names<&T::m_number, &T::m_type, &T::m_buttons, &T::m_weapon, &T::Randomize>);
  }

 private:
  void Dress(const PlayerAppearance& look);

  Ref<Text> m_number;
  Ref<CharacterEditorBodyTypeView> m_type;
  std::vector<Ref<CharacterEditorBodyPartView>> m_buttons;
  Ref<NameChoice> m_weapon;
};

}  // namespace game
