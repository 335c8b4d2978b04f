#include "game/audio/AudioHelper.h"

#include <ranges>
#include <vector>

#include "engine/audio/PlaylistPlayer.h"
#include "engine/audio/SoundEvents.h"
#include "engine/audio/Sounds.h"
#include "engine/core/Engine.h"
#include "engine/core/PlainText.h"
#include "game/audio/AudioGroupLoader.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/tools/Format.h"

namespace game {
namespace {

constexpr std::string_view AudioGroupsPath = "Audio/AudioGroups/{0}/{1}", AudioEventPath = "Audio/AudioEvents/{0}";
constexpr std::string_view DynamicGroupPath = "Audio/DynamicGroup", MixerPath = "Audio/Mixer";
constexpr float QuietestDecibels = -40;

struct State {
  bool isSfxEnabled = true, isMusicEnabled = true;
  std::vector<std::string> dynamicLoadedSounds;
};
Global<State> state;

Ref<SceneObject> Instantiate(const std::string& path, std::string_view name, Ref<SceneObject> parent = {}) {
  const auto found = TheGame::ioc().getClass<IResourceManager>()->GetResource<SceneObject>(path);
  if (!found) return nullptr;
  return SceneObject::Copy(*found,
                           {.parent = parent, .prepare = [name](SceneObject& copy) { copy.name = std::string(name); }});
}

void UnpackGroups(SceneObject& groups, Ref<SceneObject> parent) {
  const Ref<SceneObject> dynamic = Instantiate(std::string(DynamicGroupPath), "DynamicGroup", parent);
  if (!dynamic) return groups.Destroy();
  groups.SetParent(dynamic);
  if (const auto creator = dynamic->Find<SoundGroupCreator>()) creator->Create();
  dynamic->Destroy();
  state->dynamicLoadedSounds.push_back(groups.name);
}

// Goes through the AudioGroupLoaders of sound effects (`withGroup`), or through those of music.
template <class Action> void ForLoaders(bool withGroup, Action&& action) {
  for (const Ref<AudioGroupLoader>& loader : Scenes::FindAll<AudioGroupLoader>() | std::views::reverse) {
    if (loader && loader->loadGroup == withGroup) action(*loader);
  }
}

}  // namespace

void AudioHelper::playGUISounds(std::string_view variation) { Sounds::Play(DefaultGUISoundPath, variation); }

void AudioHelper::playSound(std::string_view group, std::string_view variation) {
  if (state->isSfxEnabled) Sounds::Play(group, variation);
}

void AudioHelper::play3DSounds(std::string_view group, SceneObject& at, std::string_view variation) {
  Sounds::Play(group, variation, at);
}

void AudioHelper::PlaySounds(std::string_view group, SceneObject& follow) { Sounds::Play(group, {}, follow, true); }

void AudioHelper::StopSound(std::string_view group, Ref<SceneObject> startedAt) { Sounds::Stop(group, startedAt); }

void AudioHelper::fireAudioEvent(std::string_view event, AudioEventType type, SceneObject& origin) {
  const bool isOff = (type == AudioEventType::SFXEvent && !state->isSfxEnabled) ||
                     (type == AudioEventType::MusicEvent && !state->isMusicEnabled);
  if (!isOff && Sounds::AreReady()) Sounds::Fire(event, origin);
}

void AudioHelper::changeSFXVolume(float volume) {
  if (!Sounds::AreReady()) return;
  SetSfxEnabled(volume > 0);
  Sounds::Board()->volume = volume;
}

void AudioHelper::changeMusicVolume(float volume) {
  if (!Sounds::AreReady()) return;
  SetMusicEnabled(volume > 0);
  Sounds::Board()->musicVolume = volume;
}

bool AudioHelper::sfxEnabled() { return state->isSfxEnabled; }
bool AudioHelper::musicEnabled() { return state->isMusicEnabled; }

void AudioHelper::SetSfxEnabled(bool enabled) {
  if (std::exchange(state->isSfxEnabled, enabled) == enabled) return;
  ForLoaders(true, [enabled](AudioGroupLoader& loader) {
    if (enabled) {
      loader.createAudioGroup();
      loadAudioGroup(DefaultGUISoundPath);
    } else {
      loader.destroyAudioGroup();
      unloadAudioGroup(DefaultGUISoundPath);
    }
  });
}

void AudioHelper::SetMusicEnabled(bool enabled) {
  if (std::exchange(state->isMusicEnabled, enabled) == enabled) return;
  for (const Ref<PlaylistPlayer>& player : Scenes::FindAll<PlaylistPlayer>()) {
    if (!player->IsReady()) continue;
    enabled ? player->Play() : player->Stop();
  }
  ForLoaders(false, [enabled](AudioGroupLoader& loader) {
    loader.destroyAudioGroup();  // even if `enabled`: playlists start only when their events are loaded anew
    if (enabled) loader.createAudioGroup();
  });
}

void AudioHelper::ChangeBusVolume(std::string_view name, float volume) {
  const SoundBus* bus = Sounds::AreReady() ? Sounds::Bus(name) : nullptr;
  if (bus && bus->mixer) bus->mixer->Set(bus->name, Lerp(QuietestDecibels, 0, volume));
}

void AudioHelper::ChangeSnapshot(std::string_view name, float seconds) {
  if (const auto mixer = Resources::Load<Mixer>(MixerPath)) mixer->Blend({{std::string(name), 1.0f}}, seconds);
}

Ref<SceneObject> AudioHelper::loadAudioGroup(std::string_view group, const AudioGroupPlace& place) {
  if (!state->isSfxEnabled || !Sounds::AreReady() || Sounds::Group(group)) return nullptr;
  Ref<SceneObject> loaded = Instantiate(Format(AudioGroupsPath, place.typeFolder, group), group);
  if (loaded && !loaded->Find<SoundGroup>()) {
    UnpackGroups(*loaded, place.dynamicParent);
    loaded = nullptr;
  }
  if (loaded) {
    loaded->SetParent(Sounds::Board()->Object());
    Sounds::Board()->Refresh();
  }
  if (!place.bus.empty()) Sounds::Route(group, place.bus);
  return loaded;
}

void AudioHelper::unloadAudioGroup(std::string_view group) {
  if (Sounds::AreReady()) Sounds::RemoveGroup(group);
}

void AudioHelper::unloadAllDynamicAudioGroups() {
  for (const std::string& group : std::exchange(state->dynamicLoadedSounds, {})) unloadAudioGroup(group);
}

Ref<SoundEvents> AudioHelper::loadAudioEvent(std::string_view event) {
  const Ref<SceneObject> loaded = Instantiate(Format(AudioEventPath, event), event);
  return loaded ? loaded->Find<SoundEvents>() : nullptr;
}

std::string_view AudioHelper::getVariationNameWithoutIndex(std::string_view name) {
  const std::size_t underscore = name.rfind('_');
  if (underscore == std::string_view::npos) return name;
  return ReadNumber<int>(name.substr(underscore + 1)) ? name.substr(0, underscore) : name;
}

}  // namespace game
