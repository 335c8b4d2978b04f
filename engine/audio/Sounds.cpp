#include "engine/audio/Sounds.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Voices.h"
#include "engine/core/Engine.h"
#include "engine/core/Random.h"

namespace engine {
namespace {

float FromDecibels(float decibels) { return std::pow(10.0f, decibels / 20); }

bool IsWithinHearing(const SoundGroup& group, const SceneObject& at) {
  const Ref<AudioListener> listener = AudioListener::Current();
  return !listener || glm::distance(listener->Object().Position(), at.Position()) < group.farDistance;
}

}  // namespace

const Variation* SoundGroup::Choose(std::string_view name) {
  std::vector<const Variation*> choice;
  for (const Variation& variation : variations) {
    if (name.empty() || variation.name == name) choice.push_back(&variation);
  }
  if (choice.size() > 1) std::erase(choice, m_last);
  if (choice.empty()) return nullptr;
  return m_last = choice[Random::Shared().Below(static_cast<int>(choice.size()))];
}

void SoundBoard::OnStart() {
  Refresh();
  m_isReady = true;
}

void SoundBoard::OnDisable() {
  StopAll([](const Playing&) { return true; });
  LastEnabled::OnDisable();
}

void SoundBoard::Refresh() {
  m_groups.clear();
  for (SceneObject* child : Object().Children()) {
    const Ref<SoundGroup> group = child->Find<SoundGroup>();
    if (group && !child->IsEnding() && !FindGroup(child->name)) m_groups.push_back(group);
  }
}

const SoundBus* SoundBoard::FindBus(std::string_view name) const {
  const auto found = std::ranges::find(buses, name, &SoundBus::name);
  return found == buses.end() ? nullptr : &*found;
}

Ref<SoundGroup> SoundBoard::FindGroup(std::string_view name) const {
  const auto found = std::ranges::find_if(m_groups, [&](Ref<SoundGroup> g) { return g && g->Object().name == name; });
  return found == m_groups.end() ? nullptr : *found;
}

float SoundBoard::Loudness(std::string_view name) const {
  const SoundBus* bus = FindBus(name);
  return volume * (bus && bus->mixer ? FromDecibels(bus->mixer->Heard(bus->name)) : 1);
}

float SoundBoard::Echo() const {
  constexpr float Nothing = -60;  // decibels
  const SoundBus* bus = FindBus("Echo");
  const float decibels = bus && bus->mixer ? bus->mixer->Heard(bus->name) : Nothing;
  return decibels > Nothing ? FromDecibels(decibels) : 0;
}

float SoundBoard::MusicLoudness() const { return musicVolume * FromDecibels(-m_hush); }

// Music gets softer at once for something loud, but louder again only slowly: it must not pump between two shots.
void SoundBoard::Hush() {
  constexpr float BackPerSecond = 2;  // decibels
  m_hush = std::max(m_hush - BackPerSecond * Clock::RealFrameTime(), 0.0f);
  for (const Playing& playing : m_playing) {
    if (playing.group) m_hush = std::max(m_hush, playing.group->hush);
  }
}

float SoundBoard::VolumeOf(const Playing& playing) const {
  return playing.volume * Loudness(playing.group ? playing.group->bus : "");
}

void SoundBoard::OnLateFrame() {
  Voices::Current().echo = Echo();
  std::erase_if(m_playing, [this](const Playing& playing) {
    Voice* voice = Voices::Current().Find(playing.voice);
    if (voice) voice->volume = VolumeOf(playing);
    return !voice;
  });
  Hush();
}

template <class Which> void SoundBoard::StopAll(Which&& which) {
  std::erase_if(m_playing, [&](const Playing& playing) {
    if (!which(playing)) return false;
    Voices::Current().Stop(playing.voice);
    return true;
  });
}

void SoundBoard::Play(SoundGroup& group, const Variation& variation, Ref<SceneObject> at, bool follow) {
  if (at && !IsWithinHearing(group, *at)) return;  // nobody would hear it, but it could end a sound that is heard
  const auto isOfGroup = [&](const Playing& playing) {
    return playing.group == Ref(group) && Voices::Current().Find(playing.voice);
  };
  if (std::ranges::count_if(m_playing, isOfGroup) >= std::max(group.voices, 1)) {
    const auto oldest = std::ranges::find_if(m_playing, isOfGroup);
    Voices::Current().Stop(oldest->voice);
    m_playing.erase(oldest);
  }
  Playing playing{.voice = 0, .group = group, .volume = variation.volume, .startedAt = at};
  Voice voice{.clip = variation.clip,
              .volume = VolumeOf(playing),
              .pitch = Random::Shared().Between(variation.pitch.x, variation.pitch.y),
              .nearDistance = group.nearDistance,
              .farDistance = group.farDistance};
  if (at) voice.place = at->Position();
  if (follow) voice.follows = at;
  playing.voice = Voices::Current().Start(std::move(voice));
  if (!playing.voice) return;
  m_playing.push_back(std::move(playing));
}

Ref<SoundBoard> Sounds::Board() { return SoundBoard::Current(); }

bool Sounds::AreReady() {
  const Ref<SoundBoard> board = Board();
  return board && board->m_isReady;
}

Ref<SoundGroup> Sounds::Group(std::string_view name) {
  const Ref<SoundBoard> board = Board();
  return board ? board->FindGroup(name) : nullptr;
}

void Sounds::RemoveGroup(std::string_view name) {
  const Ref<SoundGroup> group = Group(name);
  if (!group) return;
  Stop(name);
  group->Object().Destroy();
  std::erase(Board()->m_groups, group);
}

const SoundBus* Sounds::Bus(std::string_view name) {
  const Ref<SoundBoard> board = Board();
  return board ? board->FindBus(name) : nullptr;
}

float Sounds::Loudness(std::string_view bus) {
  const Ref<SoundBoard> board = Board();
  return board ? board->Loudness(bus) : 0;
}

void Sounds::Route(std::string_view group, std::string_view bus) {
  if (const Ref<SoundGroup> found = Group(group)) found->bus = bus;
}

void Sounds::Play(std::string_view group, std::string_view variation, Ref<SceneObject> at, bool follow) {
  const Ref<SoundGroup> found = Group(group);
  if (!found || !AreReady()) return;
  const Variation* chosen = found->Choose(variation);
  if (chosen) Board()->Play(*found, *chosen, at, follow);
}

void Sounds::Stop(std::string_view group, Ref<SceneObject> startedAt) {
  const Ref<SoundGroup> found = Group(group);
  if (!found) return;
  const bool wantsAll = startedAt == Ref<SceneObject>();
  Board()->StopAll([&](const SoundBoard::Playing& playing) {
    return playing.group == found && (wantsAll || playing.startedAt == startedAt);
  });
}

void SoundGroupCreator::Create() {
  const Ref<SoundBoard> board = Sounds::Board();
  if (!board) return;
  for (const Ref<SoundGroup>& group : Object().FindAllInChildren<SoundGroup>(Which::All)) {
    if (Sounds::Group(group->Object().name)) continue;
    m_names.push_back(group->Object().name);
    group->Object().SetParent(board->Object());
    board->Refresh();
  }
}

static const Registered<SoundGroup> registeredGroup;
static const Registered<SoundBoard> registeredBoard;
static const Registered<SoundGroupCreator> registeredCreator;

}  // namespace engine
