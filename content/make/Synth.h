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
  float looseness = 0;  // share by which chance changes how loud and bright each layer is, and when all of them begin
};

// content/README.md explains the words of a layer.
Samples PlayLayers(const Json& layers, const Take&);

enum class Ending { RingsOut, Loops };
// Adds the echo of a room. In a sound that loops, the end still echoes in the beginning.
void AddRoom(const Json& room, int rate, Ending, Samples&);

// Brings the loudest moment to `peak`. `drive` rounds the peaks off, as a loudspeaker does; 0: not at all.
void Master(float drive, float peak, Samples&);

}  // namespace make
