/*
 * Poses an object with a weighted mix of the enabled entries' clips. OnAnimate moves each enabled
 * entry's time on, calls Sample to mix and write the pose, and only then disables clips that have
 * ended, so that their last moment is still shown. Clips are bound to the object's parts at first
 * use, and the bindings are kept for later frames.
 */
#include "engine/animation/ClipPlayer.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/animator/Pose.h"
#include "engine/core/Engine.h"
#include "engine/core/Guard.h"

namespace engine {

struct ClipPlayer::Bound {
  Pose pose;
  std::vector<Pose::Clip> clips;
  PoseMix mix;

  // Entries with the same clip share one binding. The result is valid until another clip is added,
  // which may move the vector.
  const Pose::Clip& Find(SceneObject& root, Ref<AnimationClip> clip) {
    const auto known = std::ranges::find(clips, clip, &Pose::Clip::clip);
    if (known != clips.end()) return *known;
    std::vector<std::string> missing;
    return clips.emplace_back(pose.Bind(root, clip, missing));
  }
};

ClipPlayer::ClipPlayer() : m_bound(std::make_unique<Bound>()) {}
ClipPlayer::~ClipPlayer() = default;

ClipPlayer::Entry* ClipPlayer::Find(std::string_view name) {
  const auto found = std::ranges::find_if(clips, [&](const Entry& e) { return e.clip && e.clip->name == name; });
  return found == clips.end() ? nullptr : &*found;
}

void ClipPlayer::Play(std::string_view name) {
  Entry* entry = Find(name);
  if (!entry) return;
  // Comes after the lookup, so an unknown name leaves running clips alone.
  Stop();
  entry->time = 0;
  entry->enabled = true;
}

void ClipPlayer::Stop() {
  for (Entry& entry : clips) entry.enabled = false;
}

bool ClipPlayer::IsPlaying(std::string_view name) const {
  return std::ranges::any_of(clips, [&](const Entry& e) { return e.enabled && e.clip && e.clip->name == name; });
}

void ClipPlayer::Sample() {
  Bound& bound = *m_bound;
  // All binding comes first: it can add parts, and the mix is sized by their number.
  for (const Entry& entry : clips) {
    if (entry.enabled) bound.Find(Object(), entry.clip);
  }
  bound.mix.Clear(bound.pose.parts.size());
  for (const Entry& entry : clips) {
    if (!entry.enabled || !entry.clip || !std::isfinite(entry.time)) continue;
    // A time of 2.25 shows a loop at 0.25 and other clips at their end, 1.
    const float share = entry.clip->loop ? entry.time - std::floor(entry.time) : std::clamp(entry.time, 0.0f, 1.0f);
    bound.mix.Add(bound.pose, bound.Find(Object(), entry.clip), share, entry.weight);
  }
  for (std::size_t part = 0; part < bound.pose.parts.size(); ++part) {
    // Parts without weight aren't written, so they keep what an earlier clip gave them.
    if (bound.mix.Weight(part) > 0) bound.pose.parts[part].Write(bound.mix.Value(part));
  }
}

void ClipPlayer::OnAnimate() {
  if (std::ranges::none_of(clips, &Entry::enabled)) return;
  for (Entry& entry : clips) {
    if (entry.enabled && entry.clip)
      entry.time += Clock::FrameTime() * entry.speed / std::max(entry.clip->length, 1e-6f);
  }
  Guarded(*this, "Sample", [this] { Sample(); });
  // Clips that have ended are disabled; what they have posed stays.
  for (Entry& entry : clips) entry.enabled &= entry.clip && (entry.clip->loop || entry.time < 1);
}

static const Registered<ClipPlayer> registered;

}  // namespace engine
