#pragma once
#include <algorithm>
#include <cstdio>
#include <map>
#include <string>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "game/player/IPlayerController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"

namespace game {

// For tests: watches how the characters move on this client, in the lobby and in a battle.
class Onlooker {
 public:
  void Watch() {  // each frame
    for (const auto& player : Scenes::FindAll<IPlayerController>()) {
      if (!player->IsInitialized()) continue;
      const Vec3 now = player->Object().Position();
      const auto [seen, isNew] = m_seen.try_emplace(player->View()->Owner().number, Seen{.place = now});
      seen->second.See(now, Waves(*player));
    }
  }

  // What this client's player (`me`) or all others have done since the last call: "Ann in BodyM1 walked 3.2 m, at most
  // 0.06 a frame, shook 0.01, to 7.1 -4.5, waved; ".
  std::string Tell(bool me) {
    std::string told;
    for (const auto& player : Scenes::FindAll<IPlayerController>()) {
      const auto seen = m_seen.find(player->View()->Owner().number);
      if (player->IsCurrentPlayer() != me || seen == m_seen.end()) continue;
      const Ref<RoomPlayer> owner = player->View()->Controller();  // none: this client has lost the room
      if (!player->IsInitialized() || !owner) continue;
      const auto skin = player->Object().Find<RuntimePlayerSkinController>();
      told += owner->name + " in " + skin->Configuration()->BodyId + " " + seen->second.Tell() + "; ";
      seen->second = {.place = seen->second.place};
    }
    return told;
  }

 private:
  static bool Waves(const IPlayerController& player) {
    const auto animator = player.Object().FindInChildren<Animator>();
    return animator && animator->State().nameHash == NameHash("Emojis");
  }

  struct Seen {
    Vec3 place{0};
    float way = 0, longest = 0, lastStep = 0, shaken = 0;
    bool hasWaved = false;

    void See(Vec3 now, bool waves) {
      // Seconds of a usual frame. A busy machine has longer ones: their steps are cut down to what a usual frame would
      // have brought.
      constexpr float Usual = 1 / 60.0f;
      float step = glm::distance(now, std::exchange(place, now));
      way += step;
      step *= std::min(Usual / Clock::FrameTime(), 1.0f);
      longest = std::max(longest, step);
      shaken = std::max(shaken, std::abs(step - std::exchange(lastStep, step)));
      hasWaved |= waves;
    }
    std::string Tell() const {
      char text[200];
      std::snprintf(text, sizeof text, "walked %.2f m, at most %.3f a frame, shook %.3f, to %.1f %.1f%s", double(way),
                    double(longest), double(shaken), double(place.x), double(place.z), hasWaved ? ", waved" : "");
      return text;
    }
  };
  std::map<int, Seen> m_seen;  // by actor
};

}  // namespace game
