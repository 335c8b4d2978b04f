#include "game/gui/widgets/effects/GentleAnimation.h"

#include <algorithm>

#include "engine/animation/ClipPlayer.h"
#include "engine/assets/Record.h"
#include "engine/core/Engine.h"

namespace game {
namespace {

constexpr float PictureSeconds = 0.03333333f;

}  // namespace

void GentleAnimation::Play(std::string_view clip, Finished onFinish) {
  const std::vector<ClipPlayer::Entry>& clips = Object().Find<ClipPlayer>()->clips;
  const auto found = std::ranges::find_if(clips, [&](const ClipPlayer::Entry& e) { return e.clip->name == clip; });
  PlayClipByIndex(found == clips.end() ? -1 : static_cast<int>(found - clips.begin()), std::move(onFinish));
}

void GentleAnimation::PlayClipByIndex(int index, Finished onFinish) {
  const std::vector<ClipPlayer::Entry>& clips = Object().Find<ClipPlayer>()->clips;
  if (index < 0 || index >= static_cast<int>(clips.size())) {
    if (onFinish) onFinish({});
    return;
  }
  m_play.clip = index;
  m_play.frame = 0;
  m_play.frames = static_cast<int>(clips[static_cast<std::size_t>(index)].clip->length / PictureSeconds);
  m_play.nextIn = PictureSeconds;
  m_play.onFinish = std::move(onFinish);
  SampleAnimFrame();
}

void GentleAnimation::Stop() { m_play = {}; }

void GentleAnimation::SetOnPercentPlayed(Finished onPercentPlayed, float share) {
  m_play.onPercentPlayed = std::move(onPercentPlayed);
  m_play.percent = share;
}

void GentleAnimation::OnFrame() {
  if (m_play.clip < 0) return;
  m_play.nextIn -= Clock::RealFrameTime();
  if (m_play.nextIn <= Clock::SmoothFrameTime() / 2) Advance();
}

void GentleAnimation::Advance() {
  const std::string clip = Object().Find<ClipPlayer>()->clips[static_cast<std::size_t>(m_play.clip)].clip->name;
  m_play.nextIn = PictureSeconds;
  if (++m_play.frame > m_play.frames) {
    m_play.clip = -1;
    if (const Finished finished = std::exchange(m_play.onFinish, {})) finished(clip);
    return;
  }
  SampleAnimFrame();
  const float played = static_cast<float>(m_play.frame) / static_cast<float>(m_play.frames);
  if (!m_play.onPercentPlayed || m_play.percent > played) return;
  std::exchange(m_play.onPercentPlayed, {})(clip);
}

void GentleAnimation::SampleAnimFrame() {
  const Ref<ClipPlayer> player = Object().Find<ClipPlayer>();
  ClipPlayer::Entry& entry = player->clips[static_cast<std::size_t>(m_play.clip)];
  entry.time = m_play.frames > 0 ? static_cast<float>(m_play.frame) / static_cast<float>(m_play.frames) : 1;
  entry.weight = 1;
  entry.enabled = true;
  player->Sample();
  entry.enabled = false;
}

static const Registered<GentleAnimation> registered;

}  // namespace game
