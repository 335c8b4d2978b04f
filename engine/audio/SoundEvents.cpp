#include "engine/audio/SoundEvents.h"

#include "engine/audio/PlaylistPlayer.h"

namespace engine {

void SoundEvents::OnStart() {
  for (const Ref<PlaylistPlayer>& player : Scenes::FindAll<PlaylistPlayer>()) player->Play(playlist);
}

static const Registered<SoundEvents> registered;

}  // namespace engine
