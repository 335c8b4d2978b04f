#pragma once

struct Options;

// The whole game, from the first scene until it is closed or has reached its point. False: it didn't get there, or
// something was missing or threw on the way.
bool Play(const Options& options);
