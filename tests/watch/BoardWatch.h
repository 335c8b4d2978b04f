#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/Objectives.h"
#include "game/battle/score/IPointsController.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/hud/BattleScreen.h"
#include "game/hud/score/TableScoreController.h"
#include "game/player/PlayerTags.h"
#include "game/session/IConnectionController.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: what the battle's screen says of the player and of others is true in the room.
class BoardWatch final : public Watch {
 public:
  BoardWatch() {
    Broadcaster::On<LocalPlayerBecomesDead>() += By(this, [this](const LocalPlayerBecomesDead& death) {
      m_died[death.kill.VictimName] = Clock::Now();  // not at the next look: by then the victim may live again
    });
  }

 private:
  void Look() override {
    const auto room = FindController<IBattleSceneController>();
    if (!room) return m_here.clear();
    m_people.clear();
    for (const Ref<PlayerModel>& player : room->AllPlayerModels()) {
      if (!player->Controller) continue;
      m_people[player->PlayerNickname] = player->Controller;
      if (const Ref<PlayerModel> me = room->MyPlayer())
        m_here[{player->PlayerNickname, AreOpponents(*me, *player)}] = Clock::Now();
      if (player->Controller->Object().tag == PlayerTags::DEAD) m_died[player->PlayerNickname] = Clock::Now();
    }
    const Ref<IGamePlayerController> me = LivingMe();
    const Ref<BattleScreen> screen = me ? Gui().TryGet<BattleScreen>() : nullptr;
    if (!screen) return;
    WatchMine(screen->Object(), *me);
    for (const Ref<Text>& text : screen->Object().FindAllInChildren<Text>()) WatchName(*text);
    if (const auto table = Gui().TryGet<TableScoreController>()) {
      for (const Ref<Text>& text : table->Object().FindAllInChildren<Text>()) WatchRow(*text);
    }
  }

  // The text `name` below `part` of the screen has to say `truth`.
  void Compare(const SceneObject& screen, std::string_view part, std::string_view name, int truth) {
    for (const Ref<Text>& text : screen.FindAllInChildren<Text>()) {
      if (text->Object().name != name || text->Object().Path().find("/" + std::string(part) + "/") == std::string::npos)
        continue;
      if (text->text != std::to_string(truth)) Tell(Patience, "{0} doesn't say what is so", part);
      return;
    }
  }

  void WatchMine(const SceneObject& screen, const IGamePlayerController& me) {
    Compare(screen, "health", "m_CurrentValueText", me.Health().hp);
    Compare(screen, "armour", "m_CurrentValueText", me.Health().armor);
    const Ref<IWeaponController> gun = me.PlayerWeaponController()->CurrentWeapon();
    if (gun && !gun->IsReloading()) Compare(screen, "rounds", "_currentAmmo", gun->CurrentClipAmmo());
    if (!HasTeams() || FindController<IWagonController>()) return;
    const auto room = FindController<IBattleSceneController>();
    const Team mine = me.CurrentPlayerModel()->Team;
    Compare(screen, "friend", "friendScoreLabel", room->TeamScore(mine));
    Compare(screen, "enemy", "enemyScoreLabel", room->TeamScore(mine == Team::red ? Team::blue : Team::red));
  }

  // Checks that opponents' names are red, friends' blue, and that whoever is listed as killed has died. What was true
  // in the last `Shown` seconds counts, too: the list of kills keeps its names nearly that long.
  void WatchName(const Text& text) {
    if (!m_people.contains(text.text)) return;
    constexpr float Clearly = 0.3f;
    constexpr double Shown = 6;  // seconds
    const float red = text.color.r - text.color.b;
    if (std::abs(red) > Clearly && Clock::Now() > m_here[{text.text, red > 0}] + Shown)
      Tell(Patience, "{0} has the other side's colour", text.text);
    if (text.Object().name == "labelKilledName" && m_died[text.text] < Clock::Now() - Shown)
      Tell(Patience, "{0} is said to have fallen, and hasn't", text.text);
  }

  void WatchRow(const Text& text) {
    const auto player = m_people.find(text.text);
    if (text.Object().name != "nickName" || player == m_people.end()) return;
    const StatPlayer& row = player->second->PointsController()->StatInfo();
    const std::pair<const char*, int> all[] = {
        {"score", row.points}, {"kills", row.kills}, {"assists", row.assists}, {"deaths", row.deaths}};
    for (const auto& [name, truth] : all) {
      for (const SceneObject* sibling : text.Object().Parent()->Children()) {
        if (sibling->name == name && sibling->Find<Text>()->text != std::to_string(truth))
          Tell(AtATable, "the table tells other {0} than {1} has", name, text.text);
      }
    }
  }

  static constexpr double Patience = 1.5;                      // seconds
  static constexpr double AtATable = 0.5;                      // seconds; players only glance at a table
  std::map<std::string, Ref<IGamePlayerController>> m_people;  // by name
  std::map<std::pair<std::string, bool>, double> m_here;       // when last seen; by name, and whether as an opponent
  std::map<std::string, double> m_died;
};

}  // namespace game
