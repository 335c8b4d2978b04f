// For passes that put the frame on the screen, bent as by a lens.
#include "lib/frame.glsl"
uniform float _FishEye = 0.0;
VARYING vec2 vUv;
#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
void main() {
  vec2 p = aPosition.xy;
  vUv = p * (1.0 - _FishEye * (1.0 - dot(p, p) * 0.5)) * 0.5 + 0.5;
  gl_Position = vec4(p, 0, 1);
}
#endif
