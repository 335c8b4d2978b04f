// The finished frame becomes a picture.
#pragma keywords _BLOOM _VIGNETTING _FRAMEBUFFER_ARGB2101010 _SHARPNESS _SCALED _DOF _FishEye
#pragma pass Composite ztest=always zwrite=off cull=off
#include "lib/lens.glsl"
uniform sampler2D _Blit, _Bloom, _DOFFinal;
uniform float _BloomIntensity = 1.0, _Vignetting = 0.0, _Sharpness = 1.0;
uniform vec4 _VignettingColor = vec4(0, 0, 0, 1), _TintColor = vec4(1);
#ifdef FRAGMENT
void main() {
#ifdef _DOF
  vec4 c = vec4(texture(_DOFFinal, vUv).rgb, 1);
#elif defined(_SCALED) || defined(_FishEye)
  vec4 c = texture(_Blit, vUv);
#else  // the picture has the frame's size, so nothing needs a filter
  vec4 c = texelFetch(_Blit, ivec2(vUv * vec2(textureSize(_Blit, 0))), 0);
#endif
#ifdef _SHARPNESS
  vec2 t = 0.7 / vec2(textureSize(_Blit, 0));
  vec3 around = 0.5 * (texture(_Blit, vUv + t).rgb + texture(_Blit, vUv - t).rgb);
  c.rgb = max(c.rgb + (c.rgb - around) * 0.5 * _Sharpness, 0.0);
#endif
  c.rgb = SceneColor(c.rgb);
#ifdef _BLOOM
  vec3 bloom = texture(_Bloom, vUv).rgb * 0.2 * _BloomIntensity;
#ifdef _FRAMEBUFFER_ARGB2101010
  bloom *= 5.0;
#endif
  c.rgb += bloom;
#endif
  c.rgb = Grade(c.rgb * _TintColor.rgb);
#ifdef _VIGNETTING
  vec2 v = vUv - 0.5;
  c.rgb = mix(c.rgb, _VignettingColor.rgb, clamp(dot(v, v) * _Vignetting * 10.0, 0.0, 1.0));
#endif
  oColor = vec4(ToScreen(c.rgb), c.a);
}
#endif
