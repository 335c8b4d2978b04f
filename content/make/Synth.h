// Sounds from layers of noise and tones, instead of recordings.
#pragma once
#include <vector>

#include "content/make/Maker.h"

namespace make {

using Samples = std::vector<float>;

struct Take {
  int rate = 32000;
  float pitch = 1;
  unsigned seed = 1;
  float looseness = 0;  // by this share each layer is louder or softer, higher or lower, earlier or later
};

// Words of a layer: content/README.md.
Samples PlayLayers(const Json& layers, const Take&);

// Adds what the walls give back. In a sound that loops, the end rings into the beginning.
enum class Ending { RingsOut, Loops };
void AddRoom(const Json& room, int rate, Ending, Samples&);

// Brings the loudest moment to `peak`. `drive` rounds the peaks off, as a loudspeaker does; 0: not at all.
void Master(float drive, float peak, Samples&);

}  // namespace make
