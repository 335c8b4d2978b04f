#pragma once
#include <algorithm>
#include <string>
#include <string_view>

#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "engine/ui/drawing/DrawingBuilder.h"
#include "game/data/IconContainers.h"
#include "game/gui/IGuiManager.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/screens/RewardScreen.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: what the menus say of the player is so in the profile.
class ProfileWatch final : public Watch {
  void Look() override {
    if (!TheGame::ioc().containClass<IGuiManager>() || !TheGame::ioc().containClass<IGameModel>()) return;
    if (Info().Health == 0) return;  // a test has sent a part of a profile only
    for (const Drawn& drawn : DrawingBuilder::Current().AllDrawn()) {
      if (const auto* text = dynamic_cast<const Text*>(drawn.graphic.Get())) Compare(*text);
      if (const auto* image = dynamic_cast<const Image*>(drawn.graphic.Get())) Compare(*image);
    }
  }

  // A text called `name` on the screen `within` has to say the `truth`.
  struct Said {
    std::string_view within, name;
    std::string (*truth)();
  };
  static const PlayerResources& Money() { return Profile().Resources(); }
  static const PlayerDynamicInfo& Info() { return Profile().PlayerDynamicInfo(); }
  static const PlayerRating& Rating() { return Profile().PlayerRating(); }
  static RemoteTierConfig NextLevel() {
    const auto* next = FindBy(Model().GameConfig().tiers, Info().Level + 1, &RemoteTierConfig::id);
    return next ? *next : RemoteTierConfig();
  }
  static constexpr Said All[] = {
      {"/LobbyScreen/", "nickNameText", [] { return Profile().Name(); }},
      {"/LobbyScreen/", "_hpText", [] { return ToText(Info().Health); }},
      {"/LobbyScreen/", "_armorText", [] { return ToText(Info().Armor); }},
      {"/LobbyFooter/", "healthText", [] { return ToText(Info().Health); }},
      {"/LobbyFooter/", "armorText", [] { return ToText(Info().Armor); }},
      {"/LobbyFooter/", "labelExp", [] { return ToText(Money().Exp); }},
      {"/LobbyFooter/", "labelSoft", [] { return ToText(Money().Soft); }},
      {"/LobbyFooter/", "labelHard", [] { return ToText(Money().Hard); }},
      {"/LevelUpScreen/", "_healthText", [] { return ToText(Info().Health); }},
      {"/LevelUpScreen/", "_armorText", [] { return ToText(Info().Armor); }},
      {"/WeaponArsenalScreen/", "_currentHpText", [] { return ToText(Info().Health); }},
      {"/WeaponArsenalScreen/", "_currentArmorText", [] { return ToText(Info().Armor); }},
      {"/WeaponArsenalScreen/", "_addHpText", [] { return "+ " + ToText(NextLevel().health - Info().Health); }},
      {"/WeaponArsenalScreen/", "_addArmorText", [] { return "+ " + ToText(NextLevel().armor - Info().Armor); }},
      {"/ProfileScreen/", "killsText", [] { return ToText(Rating().TotalKill); }},
      {"/ProfileScreen/", "assistsText", [] { return ToText(Rating().TotalAssists); }},
      {"/ProfileScreen/", "deathsText", [] { return ToText(Rating().TotalDeath); }},
      {"/ProfileScreen/", "totalMatches", [] { return ToText(Profile().BattleCount()); }},
  };

  // The offer's card has to show the server's price.
  void ComparePrice(const Text& title) {
    const SceneObject& card = *title.Object().Parent()->Parent();
    const StoreModel* offer =
        FindBy(Model().ShopItems().Items, title.text, [](const auto& o) { return o.Bucket.name; });
    const auto isPrice = [&](const Ref<Text>& text) { return text->text == ToText(offer->Price.h); };
    if (offer && std::ranges::none_of(card.FindAllInChildren<Text>(), isPrice))
      Tell(1, "{0} doesn't say what it costs", title.text);
  }

  void Compare(const Image& image) {
    const std::string& name = image.Object().name;
    if (name != "_divisionImage" && name != "avatarImage" && name != "_avatarImage") return;
    const std::string path = image.Object().Path();
    const auto isOn = [&](const char* screen) { return path.find(screen) != path.npos; };
    if (!isOn("/LobbyScreen/") && !isOn("/ProfileScreen/") && !isOn("/CharacterEditorScreen/")) return;
    if (image.sprite != (name == "_divisionImage" ? Emblem() : Avatar())) Tell(1, "{0} isn't one's own", path);
  }
  static Ref<Sprite> Avatar() {
    return Resources::Load<AvatarContainer>("Data/AvatarContainer")->At(Profile().AvatarIndex());
  }
  static Ref<Sprite> Emblem() {
    const auto* level = FindBy(Model().GameConfig().tiers, Info().Level, &RemoteTierConfig::id);
    const auto emblems = Resources::Load<LevelIconsContainer>("Data/LevelIconsContainer");
    return level ? emblems->GetDivisionSprite(level->battle_bucket) : nullptr;
  }
  void Compare(const Text& text) {
    if (text.Object().name == "title" && text.Object().Path().find("/MarketScreen/_offers/") != std::string::npos)
      ComparePrice(text);
    for (const Said& said : All) {
      if (text.Object().name != said.name) continue;
      const std::string path = text.Object().Path();
      if (path.find(said.within) == path.npos) continue;
      const bool isReward = said.within == "/LobbyFooter/" && Gui().TryGet<RewardScreen>();
      if (isReward) continue;  // that screen adds the money as it flies in
      const std::string truth = said.truth();
      if (text.text != truth) Tell(1, "{0} says {1} instead of {2}", path, text.text, truth);
    }
  }
};

}  // namespace game
