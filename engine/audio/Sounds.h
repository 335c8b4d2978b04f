#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/Audio.h"
#include "engine/audio/Mixer.h"

namespace engine {

// Sounds by name. What is missing or not ready stays silent, without a log line.
struct Variation {
  std::string name;
  Ref<AudioClip> clip;
  float volume = 1;
  Vec2 pitch{1};
};                               // pitch: between x and y
struct SoundGroup : Component {  // its name is its object's
  std::vector<Variation> variations;
  std::string bus;
  int voices = 8;
  float nearDistance = 2, farDistance = 40;
};
struct SoundBus {
  std::string name;
  Ref<Mixer> mixer;
};                               // as loud as the mixer's parameter of its name
struct SoundBoard : Component {  // the "root object"; groups are its children
  std::vector<SoundBus> buses;
  std::map<std::string, std::vector<Ref<AudioClip>>> playlists;
  float volume = 1, musicVolume = 1;
  void Refresh();  // looks at its children again
};
struct Sounds {
  static Ref<SoundBoard> Board();
  static bool AreReady();  // from the board's OnStart on
  static Ref<SoundGroup> Group(std::string_view name);
  static void RemoveGroup(std::string_view name);  // destroys its object
  static const SoundBus* Bus(std::string_view name);
  static void Route(std::string_view group, std::string_view bus);
  // variation "": any, not the last one again. `at` none: the same everywhere; follow: moves with it
  static void Play(std::string_view group, std::string_view variation = {}, Ref<SceneObject> at = {},
                   bool follow = false);
  static void Stop(std::string_view group, Ref<SceneObject> startedAt = {});  // none: all of the group
  static void Fire(std::string_view event, Ref<SceneObject> origin);          // to every SoundEvents that lists it
};
struct SoundAction {
  std::string group, variation, playlist;
};  // playlist "-": music ends
struct SoundEvents : Component {
  std::vector<SoundAction> onStart;
  std::map<std::string, std::vector<SoundAction>> onEvent;
};
class PlaylistPlayer : public Component {  // plays the list's clips in turn, again and again
 public:
  std::string startPlaylist;
  bool IsReady() const;
  void Play(std::string_view playlist = {});
  void Stop();  // "": startPlaylist
};
struct SoundGroupCreator : Component {
  std::vector<std::string> Names() const;
  void Create();
};  // moves the groups below it to the board

}  // namespace engine
