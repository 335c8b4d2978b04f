#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Text.h"
#include "game/abilities/IRadarInstance.h"
#include "game/hud/others/EnemyInfoController.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "tests/watch/Me.h"

namespace game {

// For tests: others who live are there, and hold a gun; of who isn't seen one reads nothing. Nobody begins in sight of an
// opponent, or in somebody.
class PeopleWatch {
 public:
  std::vector<std::string> Faults() {
    constexpr std::uint64_t Every = 6;  // frames
    if (Clock::Frame() % Every != 0) return m_faults;
    m_faults.clear();
    const Ref<IGamePlayerController> me = LivingMe();
    if (!me) return m_seen.clear(), m_faults;
    for (const Ref<PlayerModel>& other : FindController<IBattleSceneController>()->OtherPlayerModels()) {
      if (other->Controller && other->Controller->IsInitialized()) Watch(*other->Controller);
    }
    WatchNames();
    return m_faults;
  }

 private:
  struct Seen {
    double since = Clock::Now(), died = -100, inSight = -100;
    bool isDressed = false;  // was there once
  };

  void Watch(const IGamePlayerController& other) {
    constexpr double Dressing = 3, Returning = 5;  // seconds
    Seen& seen = m_seen[other.NickName()];
    const double now = Clock::Now();
    if (other.IsDead() || other.Object().tag == PlayerTags::DEAD) seen.died = now;
    if (now < seen.died + Returning || other.IsInvisible()) return;
    const bool isThere = IsThere(other);
    seen.isDressed |= isThere;
    if (!isThere && (seen.isDressed || now > seen.since + Dressing))
      m_faults.push_back("somebody lives and can't be seen");
  }

  static bool IsThere(const IGamePlayerController& other) {
    bool isThere = false;
    other.SkinController()->ForAllThirdPersonRenderersDo([&](const Renderer& renderer) {
      bool isWhole = renderer.IsActiveAndEnabled();
      for (const Ref<Material>& material : renderer.DrawnMaterials())
        isWhole = isWhole && !material->HasKeyword("_Dissolve") && material->Get<float>("_Dissolve") == 0;
      isThere |= isWhole;
    });
    return isThere;
  }

  void WatchNames() {
    constexpr double Stays = 1.7;  // seconds behind the last sight
    for (const auto& info : Scenes::FindAll<EnemyInfoController>()) {
      for (const Ref<PlayerModel>& enemy : FindController<IBattleSceneController>()->EnemyModels()) {
        if (enemy->PlayerNickname != info->Name()->text || !enemy->Controller) continue;
        double& inSight = m_seen[enemy->PlayerNickname].inSight;
        const auto radar = enemy->Controller->Object().Find<IRadarInstance>();
        if (!info->IsShown() || enemy->Controller->IsVisible() || (radar && radar->IsMarked())) inSight = Clock::Now();
        if (Clock::Now() > inSight + Stays) m_faults.push_back("one reads a name through a wall");
      }
    }
  }

  std::map<std::string, Seen> m_seen;  // by name
  std::vector<std::string> m_faults;
};

}  // namespace game
