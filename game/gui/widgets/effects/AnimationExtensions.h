#pragma once
#include "engine/animation/ClipPlayer.h"
#include "game/foundation/Game.h"

namespace game {

// Clips by their place in the player's list.
struct AnimationExtensions {
  static ClipPlayer::Entry* GetClipByIndex(ClipPlayer& player, int index) {  // null: there are fewer clips
    const auto place = static_cast<std::size_t>(index);
    return place < player.clips.size() ? &player.clips[place] : nullptr;
  }
  static void PlayClipByIndex(ClipPlayer& player, int index) {
    if (const auto* entry = GetClipByIndex(player, index)) player.Play(entry->clip->name);
  }
  static bool IsPlayingByIndex(ClipPlayer& player, int index) {
    const auto* entry = GetClipByIndex(player, index);
    return entry && entry->enabled;
  }
};

}  // namespace game
