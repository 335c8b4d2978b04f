#include "game/audio/AudioHelper.h"

#include "engine/audio/Sounds.h"

namespace game {
namespace {

constexpr float QuietestDecibels = -40;

}  // namespace

void AudioHelper::ChangeBusVolume(std::string_view name, float volume) {
  const SoundBus* bus = Sounds::AreReady() ? Sounds::Bus(name) : nullptr;
  if (bus && bus->mixer) bus->mixer->Set(bus->name, Lerp(QuietestDecibels, 0, volume));
}

void AudioHelper::changeMusicVolume(float volume) {
  if (Sounds::AreReady()) Sounds::Board()->musicVolume = volume;
}

}  // namespace game
