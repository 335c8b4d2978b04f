#pragma keywords _FRAMEBUFFER_ARGB2101010
#pragma pass Bright ztest=always zwrite=off cull=off
#pragma pass Down   ztest=always zwrite=off cull=off
#pragma pass Up     ztest=always zwrite=off cull=off
#include "lib/screen.glsl"
uniform sampler2D _FrameBuffer, _BloomTex, _BloomUp;
uniform float _Spread = 1.0, _BrightThreshold = 1.0;
#ifndef VERTEX
void main() {
#if defined(PASS_Bright)
  oColor = vec4(Bright(Box(_FrameBuffer, _Spread * 2.0), _BrightThreshold), 1);
#elif defined(PASS_Down)
  oColor = vec4(Box(_BloomTex, _Spread * 2.0), 1);
#else
  oColor = vec4(texture(_BloomUp, vUv).rgb + Box(_BloomTex, _Spread), 1);
#endif
}
#endif
