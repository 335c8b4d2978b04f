#pragma once
#include "engine/animation/ClipPlayer.h"
#include "game/foundation/Game.h"

namespace game {

// Finds and plays clips by their index in the ClipPlayer.
struct AnimationExtensions {
  static ClipPlayer::Entry* GetClipByIndex(ClipPlayer& player, int index) {  // null: no such index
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
