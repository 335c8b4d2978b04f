// Draws only the depth of walls, before everything else: what stands behind them then costs no light. It draws
// them a little farther from the eye than they are, so that the visible walls stay in front.
#pragma pass CinderForward color=off
#include "lib/frame.glsl"
#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
void main() { gl_Position = _ViewProjection * vec4(mix(_CameraPosition.xyz, (_Model * vec4(aPosition, 1)).xyz, 1.004), 1); }
#else
void main() {}
#endif
