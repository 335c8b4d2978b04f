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

    static void Fields(auto&& field) {
      using T = Settings;
      field(Names<&T::killMedalsText, &T::assistMedalsText, &T::deathMedalsText, &T::totalVictoriesText,
                  &T::totalMedalsText, &T::assistsText, &T::killsText, &T::deathsText, &T::powerText, &T::totalMatches,
                  &T::winsPercent, &T::defeatPercent, &T::winPersentBar>);
    }
  };
  static void Show(const Settings&, const PlayerState&);
};

}  // namespace game
