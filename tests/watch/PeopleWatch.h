#pragma once
#include <algorithm>
#include <map>
#include <string>

#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: other players who live are there, hold something and walk on their feet.
class PeopleWatch final : public Watch {
 public:
  PeopleWatch() {
    Broadcaster::On<LocalPlayerBecomesDead>() += By(this, [this](const LocalPlayerBecomesDead& death) {
      // Not left to the next look: by then the victim may live again.
      if (death.kill.Victim) m_seen.erase(death.kill.Victim->NickName());
    });
  }

 private:
  void Look() override {
    if (!LivingMe()) return m_seen.clear();
    for (const Ref<PlayerModel>& other : FindController<IBattleSceneController>()->OtherPlayerModels()) {
      if (other->Controller && other->Controller->IsInitialized()) WatchBody(*other->Controller);
    }
  }

  struct Seen {
    bool wasThere = false, wasArmed = false;  // since the last death
    Vec3 place{0};
    Quat thigh = {};
  };

  void WatchBody(const IGamePlayerController& other) {
    constexpr double Dressing = 5, Blinking = 0.2, Changing = 2, Gliding = 1;  // seconds
    Seen& seen = m_seen[other.NickName()];
    if (IsDown(other)) seen = {};
    if (IsDown(other) || other.IsInvisible()) return;
    const bool isThere = IsThere(other);
    seen.wasThere |= isThere;
    if (!isThere) Tell(seen.wasThere ? Blinking : Dressing, "{0} lives and can't be seen", other.NickName());
    if (isThere && !IsMarked(other)) Tell(Dressing, "one can't see whose side {0} is on", other.NickName());
    const auto held = other.CharacterInfo()->weaponParentTPS->FindAllInChildren<Renderer>();
    const bool isArmed = std::ranges::any_of(held, [](const auto& part) { return part->IsActiveAndEnabled(); });
    seen.wasArmed |= isArmed;
    if (!isArmed) Tell(seen.wasArmed ? Changing : Dressing, "{0}'s hands are empty", other.NickName());
    if (Glides(other, seen) && other.IsVisible()) Tell(Gliding, "{0} glides without moving a leg", other.NickName());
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

  // Whether the outline has the colour of the player's side.
  static bool IsMarked(const IGamePlayerController& other) {
    const auto me = FindController<IBattleSceneController>()->MyPlayer();
    const bool isRed = AreOpponents(*me, *other.CurrentPlayerModel());
    bool isMarked = false;
    other.SkinController()->ForAllThirdPersonRenderersDo([&](const Renderer& renderer) {
      for (const Ref<Material>& material : renderer.DrawnMaterials()) {
        const Vec4 edge = material->Get<Vec4>("_EdgeColorFar");
        isMarked |= material->HasPass("Outline") && (edge.x > edge.z) == isRed;
      }
    });
    return isMarked;
  }

  static bool Glides(const IGamePlayerController& other, Seen& seen) {
    constexpr float Step = 0.2f;  // metres between two looks
    constexpr float Sway = 1;     // degrees between two looks: thighs of people who stand turn that much, too
    const Vec3 place = other.Object().Position();
    const bool moves = glm::distance(std::exchange(seen.place, place), place) > Step;
    const auto& bones = other.CharacterInfo()->AllBones();
    const auto thigh = std::ranges::find_if(bones, [](const auto& bone) { return bone->name == "ThighL"; });
    if (thigh == bones.end()) return false;
    const Quat angle = (*thigh)->LocalRotation();
    const float turned = Angle(std::exchange(seen.thigh, angle) * Vec3(0, 1, 0), angle * Vec3(0, 1, 0));
    return turned < Sway && moves;
  }

  std::map<std::string, Seen> m_seen;  // by name
};

}  // namespace game
