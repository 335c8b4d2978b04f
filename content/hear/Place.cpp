#include "content/hear/Place.h"

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/audio/PlaylistPlayer.h"
#include "engine/audio/Recording.h"
#include "engine/audio/Sounds.h"
#include "engine/core/Engine.h"

namespace hear {

using namespace engine;

constexpr float FrameLength = 1 / 60.f;

struct KeepForever : Component {};  // stands in for the game's component, which Audio/Board names
const Registered<KeepForever> keepForever;

Place::Place() : m_board(SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"))) {
  m_board->Find<PlaylistPlayer>()->startPlaylist.clear();
  SceneObject::Create("Ears").Add<AudioListener>();
  Engine::Current().Step(FrameLength);
}

bool Place::Play(const std::string& sound, std::optional<Vec3> at) {
  const std::string path = sound.substr(0, sound.find(':')), name = path.substr(path.rfind('/') + 1);
  if (path.starts_with("Music/")) {
    m_board->Find<PlaylistPlayer>()->Play(name);
    return Sounds::Board()->playlists.contains(name);
  }
  if (!Sounds::Group(name)) {
    const auto group = Resources::Load<SceneObject>("Audio/AudioGroups/" + path);
    if (!group) return false;
    SceneObject::Copy(*group, {.parent = m_board}).name = name;
    Sounds::Board()->Refresh();
  }
  Ref<SceneObject> from;
  if (at) {
    from = SceneObject::Create(name);
    from->SetPosition(*at);
  }
  Sounds::Play(name, path == sound ? "" : sound.substr(path.size() + 1), from);
  return true;
}

std::vector<float> Place::Listen(float seconds) {
  const Recording recording;
  for (float passed = 0; passed < seconds; passed += FrameLength) Engine::Current().Step(FrameLength);
  return {recording.Samples().begin(), recording.Samples().end()};
}

}  // namespace hear
