// Blur along a direction, and the darker of two blurs, which makes round spots of light into eight-sided ones.
#pragma keywords _FRAMEBUFFER_ARGB2101010
#pragma pass Blur    ztest=always zwrite=off cull=off
#pragma pass Combine ztest=always zwrite=off cull=off
#pragma pass Picture ztest=always zwrite=off cull=off
#include "lib/screen.glsl"
uniform sampler2D _MainTex, _DOF1, _DOF2;
uniform vec4 _BlurDirection = vec4(1, 0, 0, 0);
uniform float _Spread = 1.0;
#ifndef VERTEX
void main() {
#ifdef PASS_Blur
  vec2 t = _BlurDirection.xy * _Spread / vec2(textureSize(_MainTex, 0));
  vec3 sum = vec3(0);
  for (int i = -3; i <= 3; ++i) sum += texture(_MainTex, vUv + t * float(i) * 1.5).rgb;
  oColor = vec4(sum / 7.0, 1);
#elif defined(PASS_Picture)  // the finished picture, where no composite follows
  oColor = vec4(ToScreen(Grade(SceneColor(texture(_MainTex, vUv).rgb))), 1);
#else
  oColor = vec4(min(texture(_DOF1, vUv).rgb, texture(_DOF2, vUv).rgb), 1);
#endif
}
#endif
