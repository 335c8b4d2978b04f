// Level surfaces that mirror. The game may draw two planar pictures for them; without these it is plain water.
#pragma keywords _PRE_TONEMAPPED _FRAMEBUFFER_ARGB2101010 _Quality_DirectionalShadows _PlanarReflectionTexture _PlanarRefractionTexture
#pragma pass CinderForward blend=5,10 cull=off
#include "lib/frame.glsl"
#include "lib/light.glsl"
uniform sampler2D _PlanarReflectionTexture, _PlanarRefractionTexture;
uniform vec4 _Color = vec4(0.22, 0.48, 0.55, 0.75), _FoamColor = vec4(0.85, 0.95, 0.97, 1);
uniform float _WaveLength = 1.6, _WaveHeight = 0.05;
VARYING vec3 vWorld;
VARYING vec4 vScreen;
#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
void main() {
  vWorld = (_Model * vec4(aPosition, 1)).xyz;
  vScreen = _ViewProjection * vec4(vWorld, 1);
  gl_Position = vScreen;
}
#else
void main() {
  vec2 phase = vWorld.xz * 6.283 / _WaveLength + _CinderTime.y * vec2(1.1, 0.8);
  vec2 slope = _WaveHeight * (cos(phase) + cos(phase.yx * 1.7));
  vec3 normal = normalize(vec3(-slope.x, 1, -slope.y)), toCamera = normalize(_CameraPosition.xyz - vWorld);
  float mirror = 0.05 + 0.95 * pow(1.0 - clamp(dot(normal, toCamera), 0.0, 1.0), 5.0);
  vec2 place = vScreen.xy / vScreen.w * 0.5 + 0.5 + slope * 0.06;
  vec3 color = ToLinear(_Color.rgb) * Light(vWorld, normal, 1.0);
  float alpha = _Color.a;
#ifdef _PlanarRefractionTexture
  vec4 below = texture(_PlanarRefractionTexture, place);  // empty where nothing lies below the surface
  color = mix(color, below.rgb, (1.0 - _Color.a) * below.a);
  alpha = 1.0;
#endif
#ifdef _PlanarReflectionTexture
  color = mix(color, texture(_PlanarReflectionTexture, place).rgb, mirror);
#else
  color = mix(color, vec3(0.6, 0.75, 0.85), mirror);
#endif
  color = mix(color, ToLinear(_FoamColor.rgb), step(0.985, cos(phase.x * 0.7 + 0.8 * sin(phase.y * 0.6))) * 0.3);
  oColor = FrameColor(color, alpha);
}
#endif
