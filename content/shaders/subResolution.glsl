// Puts a finished picture on the screen: sharper, bent, tinted at its edges.
#pragma keywords _SHARPNESS_ON _BLOOM_ON _SATURATION_ON
#pragma pass Composite ztest=always zwrite=off cull=off
#include "lib/lens.glsl"
uniform sampler2D _MainTex, _Bloom;
uniform float _Sharpness = 1.25, _Vignetting = 0.0, _BloomIntensity = 0.0;
uniform vec4 _VignettingColor = vec4(1);
#ifdef FRAGMENT
void main() {
  vec3 c = texture(_MainTex, vUv).rgb;
#ifdef _SHARPNESS_ON
  vec2 t = 0.7 / vec2(textureSize(_MainTex, 0));
  c = max(c + (c - 0.5 * (texture(_MainTex, vUv + t).rgb + texture(_MainTex, vUv - t).rgb)) * 0.5 * _Sharpness, 0.0);
#endif
#ifdef _BLOOM_ON
  c += texture(_Bloom, vUv).rgb * _BloomIntensity;
#endif
#ifdef _SATURATION_ON
  c = mix(vec3(dot(c, vec3(0.3, 0.6, 0.1))), c, _Saturation);
#endif
  vec2 v = vUv - 0.5;
  c *= mix(vec3(1), _VignettingColor.rgb, clamp(dot(v, v) * _Vignetting, 0.0, 1.0));
  oColor = vec4(c, 1);
}
#endif
