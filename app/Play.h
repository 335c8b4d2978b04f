#pragma once

#include <functional>

struct Options;

// Runs the whole game, until it is closed or has reached the point of `until`. False: it didn't get there, or something
// was missing or threw on the way. `begun` is called once the engine is there.
bool Play(const Options& options, const std::function<void()>& begun = {});
