#include "engine/audio/SoundEvents.h"

#include "engine/audio/PlaylistPlayer.h"
#include "engine/audio/Sounds.h"

namespace engine {
namespace {

void Do(const std::vector<SoundAction>& actions, Ref<SceneObject> origin) {
  for (const SoundAction& action : actions) {
    if (!action.group.empty()) Sounds::Play(action.group, action.variation, origin);
    if (action.playlist.empty()) continue;
    for (const Ref<PlaylistPlayer>& player : Scenes::FindAll<PlaylistPlayer>()) {
      if (action.playlist == "-") {
        player->Stop();
      } else {
        player->Play(action.playlist);
      }
    }
  }
}

}  // namespace

void SoundEvents::OnStart() { Do(onStart, Object()); }

void Sounds::Fire(std::string_view event, Ref<SceneObject> origin) {
  for (const Ref<SoundEvents>& listener : Scenes::FindAll<SoundEvents>()) {
    const auto found = listener->onEvent.find(std::string(event));
    if (found != listener->onEvent.end()) Do(found->second, origin);
  }
}

static const Registered<SoundEvents> registered;

}  // namespace engine
