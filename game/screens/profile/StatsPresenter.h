#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

class PlayerState;

// What a player has done so far, in numbers.
struct StatsPresenter {
  struct Settings {
    Ref<Text> killMedalsText, assistMedalsText, deathMedalsText, totalVictoriesText, totalMedalsText;
    Ref<Text> assistsText, killsText, deathsText, powerText, totalMatches, winsPercent, defeatPercent;
    Ref<Image> winPersentBar;
  };
  static void Show(const Settings&, const PlayerState&);
};

}  // namespace game
