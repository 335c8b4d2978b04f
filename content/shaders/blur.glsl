// Blurs the bright parts of a finished picture: First keeps only these, Down makes smaller copies, Up larger ones.
#pragma pass First ztest=always zwrite=off cull=off
#pragma pass Down  ztest=always zwrite=off cull=off
#pragma pass Up    ztest=always zwrite=off cull=off
#include "lib/screen.glsl"
uniform sampler2D _MainTex;
uniform float _Spread = 1.0;
#ifndef VERTEX
void main() {
  vec3 c = Box(_MainTex, _Spread);
#ifdef PASS_First
  c *= smoothstep(0.6, 1.0, max(c.r, max(c.g, c.b)));
#endif
  oColor = vec4(c, 1);
}
#endif
