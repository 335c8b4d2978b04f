#include <algorithm>

#include "engine/core/Random.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/bots/TestBots.h"
#include "game/foundation/ControllersManager.h"
#include "game/gui/GuiController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/presentation/skin/ISkinsSceneController.h"

namespace game {
namespace {

// One of several names, by arrows.
class NameChoice final : public Component {
 public:
  void Init(std::vector<std::string> names) {
    m_names = std::move(names);
    m_less->clicked += {this, [this] { Choose(m_chosen == 0 ? m_names.size() - 1 : m_chosen - 1); }};
    m_more->clicked += {this, [this] { Choose(m_chosen + 1); }};
    Choose(0);
  }
  void Choose(std::size_t index) {
    m_chosen = index < m_names.size() ? index : 0;
    m_name->text = m_names.at(m_chosen);
  }
  void Choose(std::string_view name) { Choose(std::size_t(std::ranges::find(m_names, name) - m_names.begin())); }
  void ChooseAny() { Choose(std::size_t(Random::Shared().Below(static_cast<int>(m_names.size())))); }
  const std::string& Name() const { return m_names.at(m_chosen); }
  std::size_t Index() const { return m_chosen; }

  static void Fields(auto&& field) { field(Names<&NameChoice::m_less, &NameChoice::m_more, &NameChoice::m_name>); }

 private:
  Ref<Button> m_less, m_more;
  Ref<Text> m_name;
  std::vector<std::string> m_names;
  std::size_t m_chosen = 0;
};

// A test bot: what it wears, and what it shoots with.
class CharacterSkinsSelection final : public Component {
 public:
  void Init(int number, const BotSettingsData* bot);
  BotSettingsData Bot() const {
    return {.BodyPart = {m_helmet->Name(), m_head->Name(), m_body->Name(), BodyType::HumanMale},
            .WeaponId = static_cast<int>(m_weapon->Index())};
  }
  void Randomize() {
    for (const auto& part : {m_helmet, m_head, m_body}) part->ChooseAny();
  }

  static void Fields(auto&& field) {
    using T = CharacterSkinsSelection;
    field(Names<&T::m_number, &T::m_helmet, &T::m_head, &T::m_body, &T::m_weapon, &T::Randomize>);
  }

 private:
  Ref<Text> m_number;
  Ref<NameChoice> m_helmet, m_head, m_body, m_weapon;
};

std::vector<std::string> PartsOf(BodyPart part) {
  std::vector<std::string> ids;
  const auto wardrobe = FindController<ISkinsSceneController>()->GetSkinContainer(BodyType::HumanMale);
  for (const auto* one : wardrobe->GetCollectionByBodyPart(part)) ids.push_back(one->id);
  return ids;
}

std::vector<std::string> Weapons() {
  std::vector<std::string> names;
  for (const auto& weapon : Model().GameConfig().weapons) names.push_back(weapon.sid);
  return names;
}

void CharacterSkinsSelection::Init(int number, const BotSettingsData* bot) {
  m_number->text = "Bot " + std::to_string(number);
  m_helmet->Init(PartsOf(BodyPart::Helmet));
  m_head->Init(PartsOf(BodyPart::Head));
  m_body->Init(PartsOf(BodyPart::Body));
  m_weapon->Init(Weapons());
  if (!bot) return;
  m_helmet->Choose(bot->BodyPart.HelmetId);
  m_head->Choose(bot->BodyPart.HeadId);
  m_body->Choose(bot->BodyPart.BodyId);
  m_weapon->Choose(static_cast<std::size_t>(bot->WeaponId));
}

// Dresses the bots of the artists' mode.
class SettingsTestBotsDialog final : public GuiController {
 public:
  void OnStart() override;
  void Save();
  void Clear();

  static void Fields(auto&& field) {
    using T = SettingsTestBotsDialog;
    GuiController::Fields(field);
    field(Names<&T::m_dropdown, &T::m_skinsPrefab, &T::m_contentSkins, &T::Save, &T::Clear>);
  }

 private:
  void OnSelect(int value);  // one more than that

  Ref<Dropdown> m_dropdown;
  Ref<SceneObject> m_skinsPrefab, m_contentSkins;
  std::vector<Ref<CharacterSkinsSelection>> m_rows;
  BotsSettingsData m_stored;
};

void SettingsTestBotsDialog::OnStart() {
  m_stored = BotsSettingsData::Load();
  m_dropdown->options = {"1", "2", "3", "4"};
  m_dropdown->SetQuietly(std::max(static_cast<int>(m_stored.data.size()) - 1, 0));
  m_dropdown->changed += {this, &SettingsTestBotsDialog::OnSelect};
  OnSelect(m_dropdown->Value());
}

void SettingsTestBotsDialog::OnSelect(int value) {
  const auto wanted = static_cast<std::size_t>(value) + 1;
  for (; m_rows.size() > wanted; m_rows.pop_back()) m_rows.back()->Object().Destroy();
  while (m_rows.size() < wanted) {
    const std::size_t number = m_rows.size();
    SceneObject& row = SceneObject::Copy(*m_skinsPrefab, {.parent = m_contentSkins});
    m_rows.push_back(row.Find<CharacterSkinsSelection>());
    m_rows.back()->Init(static_cast<int>(number) + 1, number < m_stored.data.size() ? &m_stored.data[number] : nullptr);
  }
}

void SettingsTestBotsDialog::Save() {
  BotsSettingsData bots;
  for (const auto& row : m_rows) bots.data.push_back(row->Bot());
  bots.Save();
  Close();
}

void SettingsTestBotsDialog::Clear() {
  m_stored = {};
  m_stored.Save();
  m_dropdown->Set(0);
}

const Registered<NameChoice> registeredChoice;
const Registered<CharacterSkinsSelection> registeredRow;
const Registered<SettingsTestBotsDialog> registered;

}  // namespace
}  // namespace game
