#include "game/audio/AudioHelper.h"

#include "engine/audio/PlaylistPlayer.h"
#include "engine/audio/SoundEvents.h"
#include "engine/audio/Sounds.h"
#include "engine/core/Engine.h"
#include "game/audio/AudioGroupLoader.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/tools/Format.h"
#include "game/startup/content/IResourceManager.h"

namespace game {
namespace {

constexpr std::string_view AudioGroupsPath = "Audio/AudioGroups/{0}/{1}", AudioEventPath = "Audio/AudioEvents/{0}";
constexpr float QuietestDecibels = -40;

Ref<SceneObject> Instantiate(const std::string& path, std::string_view name) {
  const auto found = TheGame::ioc().getClass<IResourceManager>()->GetResource<SceneObject>(path);
  if (!found) return nullptr;
  return SceneObject::Copy(*found, {.prepare = [name](SceneObject& copy) { copy.name = std::string(name); }});
}

}  // namespace

void AudioHelper::playGUISounds(std::string_view variation) { Sounds::Play(DefaultGUISoundPath, variation); }

void AudioHelper::changeMusicVolume(float volume) {
  if (!Sounds::AreReady()) return;
  const bool isOff = !(volume > 0), wasOff = !(std::exchange(Sounds::Board()->musicVolume, volume) > 0);
  if (isOff == wasOff) return;
  for (const Ref<PlaylistPlayer>& player : Scenes::FindAll<PlaylistPlayer>()) {
    if (player->IsReady()) isOff ? player->Stop() : player->Play();
  }
  for (const Ref<AudioGroupLoader>& loader : Scenes::FindAll<AudioGroupLoader>()) {
    isOff ? loader->destroyAudioGroup() : loader->createAudioGroup();
  }
}

void AudioHelper::ChangeBusVolume(std::string_view name, float volume) {
  const SoundBus* bus = Sounds::AreReady() ? Sounds::Bus(name) : nullptr;
  if (bus && bus->mixer) bus->mixer->Set(bus->name, Lerp(QuietestDecibels, 0, volume));
}

void AudioHelper::loadAudioGroup(std::string_view typeFolder, std::string_view group, std::string_view bus) {
  if (!Sounds::AreReady() || Sounds::Group(group)) return;
  const Ref<SceneObject> loaded = Instantiate(Format(AudioGroupsPath, typeFolder, group), group);
  if (!loaded) return;
  loaded->SetParent(Sounds::Board()->Object());
  Sounds::Board()->Refresh();
  if (!bus.empty()) Sounds::Route(group, bus);
}

Ref<SoundEvents> AudioHelper::loadAudioEvent(std::string_view event) {
  const Ref<SceneObject> loaded = Instantiate(Format(AudioEventPath, event), event);
  return loaded ? loaded->Find<SoundEvents>() : nullptr;
}

}  // namespace game
