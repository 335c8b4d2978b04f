#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/Audio.h"
#include "engine/audio/Mixer.h"

namespace engine {

struct Variation {
  std::string name;
  Ref<AudioClip> clip;
  float volume = 1;
  Vec2 pitch{1};  // each play takes a random one between x and y
};

// Sounds that serve one purpose. A group is named like its object.
class SoundGroup : public Component {
 public:
  std::vector<Variation> variations;
  std::string bus;
  int voices = 8;  // when all are in use, the group's oldest sound ends
  float nearDistance = 2, farDistance = 40;
  float hush = 0;  // decibels by which music is softer while a sound of this group is heard

  const Variation* Choose(std::string_view variation);  // "": any but the previous one. Null: there is none

  static void Fields(auto&& field) {
    field(Names<&SoundGroup::variations, &SoundGroup::bus, &SoundGroup::voices, &SoundGroup::nearDistance,
                &SoundGroup::farDistance, &SoundGroup::hush>);
  }

 private:
  const Variation* m_last = nullptr;  // may be gone, so it is only compared
};

// The groups that name this bus are as loud as the mixer's parameter with the bus's name. The bus "Echo" is different:
// its parameter tells how much walls give back of all sounds that have a place; -60 decibels: there are no walls.
struct SoundBus {
  std::string name;
  Ref<Mixer> mixer;
};

// The root of all groups, which are its children.
class SoundBoard : public LastEnabled<SoundBoard> {
 public:
  std::vector<SoundBus> buses;
  std::map<std::string, std::vector<std::string>> playlists;  // paths of clips, by the list's name
  float volume = 1, musicVolume = 1;

  void Refresh();  // looks for groups among the children; of groups with the same name only the first counts
  float MusicLoudness() const;

  void OnStart() override;
  void OnLateFrame() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    field(Names<&SoundBoard::buses, &SoundBoard::playlists, &SoundBoard::volume, &SoundBoard::musicVolume>);
  }

 private:
  friend struct Sounds;
  struct Playing {
    std::uint32_t voice;
    Ref<SoundGroup> group;
    float volume;  // of the variation
    Ref<SceneObject> startedAt;
  };

  const SoundBus* FindBus(std::string_view name) const;
  Ref<SoundGroup> FindGroup(std::string_view name) const;
  float Loudness(std::string_view bus) const;
  float Echo() const;
  void Hush();
  float VolumeOf(const Playing& playing) const;
  void Play(SoundGroup& group, const Variation& variation, Ref<SceneObject> at, bool follow);
  template <class Which> void StopAll(Which&& which);

  std::vector<Ref<SoundGroup>> m_groups;
  std::vector<Playing> m_playing;  // oldest first
  bool m_isReady = false;
  float m_hush = 0;  // decibels by which music is softer now
};

// Sounds by name. What is missing or not ready stays silent, without a log line.
struct Sounds {
  static Ref<SoundBoard> Board();
  static bool AreReady();  // from the board's OnStart on

  static Ref<SoundGroup> Group(std::string_view name);
  static void RemoveGroup(std::string_view name);  // destroys its object
  static const SoundBus* Bus(std::string_view name);
  static float Loudness(std::string_view bus);  // 0..1, the board's own loudness included; no board: 0
  static void Route(std::string_view group, std::string_view bus);

  // `variation` "": any but the previous one. Without `at` the sound is heard the same everywhere; with `follow` it
  // moves with `at`.
  static void Play(std::string_view group, std::string_view variation = {}, Ref<SceneObject> at = {},
                   bool follow = false);
  static void Stop(std::string_view group, Ref<SceneObject> startedAt = {});  // no object: ends all the group's sounds
  static void Fire(std::string_view event, Ref<SceneObject> origin);          // tells each SoundEvents with that event
};

// Moves the groups below its object to the sound board: in OnStart, or earlier if code calls Create.
class SoundGroupCreator : public Component {
 public:
  void Create();
  const std::vector<std::string>& Names() const { return m_names; }  // of the groups moved to the board

  void OnStart() override { Create(); }

 private:
  std::vector<std::string> m_names;
};

}  // namespace engine
