#include "game/gui/widgets/effects/GentleAnimation.h"

#include <algorithm>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "game/gui/widgets/effects/AnimationExtensions.h"

namespace game {

void GentleAnimation::Play(std::string_view clip, Finished onFinish) {
  Play(Object().Find<ClipPlayer>()->Find(clip), std::move(onFinish));
}

void GentleAnimation::PlayClipByIndex(int index, Finished onFinish) {
  Play(AnimationExtensions::GetClipByIndex(*Object().Find<ClipPlayer>(), index), std::move(onFinish));
}

void GentleAnimation::Play(ClipPlayer::Entry* entry, Finished onFinish) {
  if (!entry) {
    if (onFinish) onFinish({});
    return;
  }
  if (!IsActiveAndEnabled()) return;
  m_play = {.clip = entry->clip, .onFinish = std::move(onFinish)};
  Sample();
}

void GentleAnimation::SetOnPercentPlayed(Finished onPercentPlayed, float part) {
  m_play.onPercentPlayed = std::move(onPercentPlayed);
  m_play.percent = part;
}

void GentleAnimation::OnFrame() {
  if (!m_play.clip) return;
  constexpr float LongestStep = 1.0f / 30;
  m_play.time += std::min(Clock::RealFrameTime(), LongestStep);
  Sample();
  const std::string name = m_play.clip->name;
  if (m_play.onPercentPlayed && m_play.time >= m_play.percent * m_play.clip->length)
    std::exchange(m_play.onPercentPlayed, {})(name);
  if (!m_play.clip || m_play.time < m_play.clip->length) return;
  const Finished finished = std::exchange(m_play, {}).onFinish;
  if (finished) finished(name);
}

void GentleAnimation::Sample() {
  ClipPlayer& player = *Object().Find<ClipPlayer>();
  ClipPlayer::Entry& entry = *FindBy(player.clips, m_play.clip, &ClipPlayer::Entry::clip);
  entry.time = m_play.time / std::max(m_play.clip->length, 0.001f);
  entry.enabled = true;
  player.Sample();
  entry.enabled = false;
}

static const Registered<GentleAnimation> registered;

}  // namespace game
