#pragma once
#include <algorithm>
#include <map>
#include <string>

#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Text.h"
#include "game/abilities/IRadarInstance.h"
#include "game/hud/others/EnemyInfoController.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: others who live are there, and hold something; of who isn't seen one reads nothing.
class PeopleWatch final : public Watch {
  void Look() override {
    if (!LivingMe()) return m_wasThere.clear();
    for (const Ref<PlayerModel>& other : FindController<IBattleSceneController>()->OtherPlayerModels()) {
      if (other->Controller && other->Controller->IsInitialized()) WatchBody(*other->Controller);
    }
    for (const Ref<EnemyInfoController>& info : Scenes::FindAll<EnemyInfoController>()) WatchName(*info);
  }

  void WatchBody(const IGamePlayerController& other) {
    constexpr double Dressing = 5, Blinking = 0.2, Changing = 2;  // seconds
    bool& wasThere = m_wasThere[other.NickName()];
    if (IsDown(other)) wasThere = false;
    if (IsDown(other) || other.IsInvisible()) return;
    const bool isThere = IsThere(other);
    wasThere |= isThere;
    if (!isThere) Tell(wasThere ? Blinking : Dressing, "{0} lives and can't be seen", other.NickName());
    const auto held = other.CharacterInfo()->weaponParentTPS->FindAllInChildren<Renderer>();
    if (std::ranges::none_of(
            held, &Renderer::IsActiveAndEnabled, [](const auto& part) -> auto& { return *part; }))
      Tell(Changing, "{0}'s hands are empty", other.NickName());
  }

  static bool IsDown(const IGamePlayerController& player) {
    return player.IsDead() || player.Object().tag == PlayerTags::DEAD;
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

  void WatchName(const EnemyInfoController& info) {
    constexpr double Stays = 1.7;  // seconds behind the last sight
    const std::string& name = info.Name()->text;
    const auto mayBeRead = [&](const Ref<PlayerModel>& player) {
      if (player->PlayerNickname != name || !player->Controller || IsDown(*player->Controller)) return false;
      const auto radar = player->Controller->Object().Find<IRadarInstance>();
      return !player->Controller->IsEnemy() || player->Controller->IsVisible() || (radar && radar->IsMarked());
    };
    if (info.IsShown() &&
        std::ranges::none_of(FindController<IBattleSceneController>()->OtherPlayerModels(), mayBeRead))
      Tell(Stays, "one reads the name of {0}, whom one can't see", name);
  }

  std::map<std::string, bool> m_wasThere;  // since the last death; by name
};

}  // namespace game
