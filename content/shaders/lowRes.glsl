// The quarter-size copy of a frame. The pass CopyAndBright also makes the picture of the frame's bright parts.
#pragma keywords _FRAMEBUFFER_ARGB2101010
#pragma pass Copy          ztest=always zwrite=off cull=off
#pragma pass CopyAndBright ztest=always zwrite=off cull=off
#include "lib/screen.glsl"
uniform sampler2D _MainTex;
uniform float _Spread = 1.0, _BrightThreshold = 1.0;
#ifndef VERTEX
#ifdef PASS_CopyAndBright
layout(location = 1) out vec4 oBright;
#endif
void main() {
  vec3 c = Box(_MainTex, _Spread * 2.0);
  oColor = vec4(c, 1);
#ifdef PASS_CopyAndBright
  oBright = vec4(Bright(c, _BrightThreshold), 1);
#endif
}
#endif
