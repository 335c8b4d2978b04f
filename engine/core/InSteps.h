#pragma once
#include <functional>

namespace engine {

// Runs it as often as frames of about that length would have: inside, Clock::Now and FrameTime are theirs. What depends on
// the length of frames then does so no more.
void InSteps(float seconds, const std::function<void()>& step);

}  // namespace engine
