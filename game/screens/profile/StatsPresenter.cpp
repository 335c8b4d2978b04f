#include "game/screens/profile/StatsPresenter.h"

#include <cmath>

#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/tools/Format.h"
#include "game/meta/PlayerState.h"

namespace game {
namespace {

std::string Percent(float share) { return Format("{0}%", static_cast<int>(std::nearbyint(share * 100))); }

}  // namespace

void StatsPresenter::Show(const Settings& views, const PlayerState& player) {
  const PlayerRating& rating = player.PlayerRating();
  const int total = rating.Win + rating.Defeat;
  const auto shareOf = [total](int count) { return total > 0 ? static_cast<float>(count) / total : 0; };
  views.winPersentBar->SetFillAmount(total > 0 ? shareOf(rating.Win) : 0.5f);
  views.winsPercent->text = Percent(shareOf(rating.Win));
  views.defeatPercent->text = Percent(shareOf(rating.Defeat));
  views.totalVictoriesText->text = Format(Locale::TryGet("profile_victories"), rating.Win);

  views.killMedalsText->text = ToText(rating.TopKill);
  views.assistMedalsText->text = ToText(rating.TopAssists);
  views.deathMedalsText->text = ToText(rating.MinDeath);
  views.totalMedalsText->text = ToText(rating.TopKill + rating.TopAssists + rating.MinDeath);

  views.killsText->text = ToText(rating.TotalKill);
  views.assistsText->text = ToText(rating.TotalAssists);
  views.deathsText->text = ToText(rating.TotalDeath);
  views.powerText->text =
      rating.TotalDeath ? Format("{0:F2}", static_cast<float>(rating.TotalKill) / rating.TotalDeath) : Locale::TryGet("no_value");
  views.totalMatches->text = ToText(player.BattleCount());
}

}  // namespace game
