// Walls before everything else, as depth alone: what stands behind them then costs no light. A little larger than they are,
// seen from the eye, so that they never cover themselves.
#pragma pass CinderForward color=off
#include "lib/frame.glsl"
#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
void main() { gl_Position = _ViewProjection * vec4(mix(_CameraPosition.xyz, (_Model * vec4(aPosition, 1)).xyz, 1.004), 1); }
#else
void main() {}
#endif
