// Bodies that nobody sees, which cast the shadows of others.
#pragma pass ShadowCaster color=off
#include "lib/frame.glsl"
#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
void main() { gl_Position = _ViewProjection * _Model * vec4(aPosition, 1); }
#else
void main() {}
#endif
