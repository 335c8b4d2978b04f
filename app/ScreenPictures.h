#pragma once

struct Options;

// Draws screens from their files, without the game behind them. False: some have faults, which were printed.
bool DrawScreenPictures(const Options& options);
