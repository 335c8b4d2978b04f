// Maps and props.
#pragma keywords _PRE_TONEMAPPED _FRAMEBUFFER_ARGB2101010 _Quality_DirectionalShadows _Quality_DynamicLighting _Quality_LowResShadows _SFX_SONARGRENADE_ON _CAPSULES _GRID _SHADED _FACETS
#pragma pass CinderForward   blend=_SrcBlend,_DstBlend zwrite=_ZWrite
#pragma pass ShadowCaster    color=off cull=front
#pragma pass ShadowCasterESM
#include "lib/frame.glsl"
#include "lib/light.glsl"
#include "lib/unique.glsl"
uniform vec4 _Color = vec4(1);
uniform float _SrcBlend = 1.0, _DstBlend = 0.0, _ZWrite = 1.0;
uniform sampler2D _LowResShadow;  // a shadow map of the whole level, made beforehand: how far the sun gets
uniform mat4 _LowResShadowMatrix;
uniform float _LowResShadowExponent = 42.0, _Quality_LowResShadows = 0.0;
uniform vec4 _SonarGrenadeCenter, _SonarGrenadeGridSharpness = vec4(0.05);
uniform vec4 _SonarGrenadeGridColor1 = vec4(1), _SonarGrenadeGridColor2 = vec4(1);
uniform float _SonarGrenadeRadius = 1.0, _SonarGrenadeGridSize = 1.0;  // _SonarGrenadeRadius holds 1 / radius
VARYING vec4 vPlace;  // w: how much of the sun gets there, if the place lies beyond the shadow map
VARYING vec4 vColor;  // a: how much it glows by itself
VARYING float vHaze;  // haze between eye and surface; people have none, and stand out
const vec3 HazeColor = vec3(0.62, 0.76, 0.92);
// With _FACETS each corner has the normal of its only face. If also nothing but the sun's shadow changes within a face,
// and the frame's colours are finished as they are drawn, corners work out both colours: in the shade and in the sun.
#if defined(_FACETS) && defined(_PRE_TONEMAPPED) && !defined(_Quality_DynamicLighting) && !defined(_Quality_LowResShadows) && !defined(_SFX_SONARGRENADE_ON)
#define AT_CORNERS
VARYING vec3 vInShade, vInSun, vInShadowMap;
VARYING vec2 vOnGrid;
#endif

#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec4 aColor;
layout(location = 3) in vec2 aGlowAndShade;
void main() {
  vPlace = _Model * vec4(aPosition, 1);
  vPlace.w = 1.0 - aGlowAndShade.y * BeyondShadows(vPlace.xyz);
  vColor = vec4(aColor.rgb * _Color.rgb, aGlowAndShade.x);
  gl_Position = _ViewProjection * vec4(vPlace.xyz, 1);
  vHaze = 0.55 * (1.0 - exp(-max(distance(vPlace.xyz, _CameraPosition.xyz) - 8.0, 0.0) / 70.0));
#ifdef AT_CORNERS
  vec3 normal = normalize(mat3(_Model) * aNormal), color = ToLinear(vColor.rgb);
  vec3 shade = color * (AmbientLight(normal) + vColor.a * 1.5);
  vec3 sun = color * _MainLightColor.rgb * max(dot(normal, _MainLightPosition.xyz), 0.0) * vPlace.w;
  vInShade = FrameColor(mix(shade, HazeColor, vHaze), 1.0).rgb;
  vInSun = FrameColor(mix(shade + sun, HazeColor, vHaze), 1.0).rgb;
  vInShadowMap = PlaceInShadowMap(vPlace.xyz, normal);
  vOnGrid = normal.y > 0.7 ? vPlace.xz : vec2(0.5);
#endif
}
#elif defined(PASS_ShadowCaster)
void main() {}
#elif defined(PASS_ShadowCasterESM)
void main() { oColor = vec4(StoredDepth(gl_FragCoord.z)); }
#else
vec2 Along(vec3 at, vec3 normal) {  // the two directions of a face
  vec3 a = abs(normal);
  return a.y > 0.7 ? at.xz : a.x > 0.7 ? at.zy : at.xy;
}
float Grid(vec2 at) {  // thin lines every two metres give the ground scale
  vec2 f = abs(fract(at * 0.5) - 0.5);
  return max(f.x, f.y) > 0.492 ? 0.86 : 1.0;
}
#ifdef AT_CORNERS
void main() {
  vec3 color = vInShade;
#if defined(_Quality_DirectionalShadows) && !defined(_SHADED)
  color = mix(color, vInSun, SunShadow(vInShadowMap));
#elif !defined(_SHADED)
  color = vInSun;
#endif
  float left = LeftAtEdges(gl_FragCoord.xy * _FrameBufferParams.zw);
#ifdef _GRID
  left *= Grid(vOnGrid);
#endif
  oColor = vec4(color * sqrt(left), _Color.a);
}
#else
void main() {
  vec3 world = vPlace.xyz, normal = FaceNormal(world);
  vec3 color = ToLinear(vColor.rgb);
#ifdef _GRID
  if (normal.y > 0.7) color *= Grid(world.xz);
#endif
  float open = vPlace.w;
#ifdef _Quality_LowResShadows
  vec3 place = (_LowResShadowMatrix * vec4(world, 1)).xyz;
  open *= clamp(exp(_LowResShadowExponent * (texture(_LowResShadow, place.xy).r - place.z)), 0.0, 1.0);
#endif
#ifdef _SHADED  // the sun never gets there
  vec3 light = ShadeLight(world, normal);
#else
  vec3 light = Light(world, normal, open);
#endif
  color *= light + vColor.a * 1.5;
#ifdef _SFX_SONARGRENADE_ON
  float share = distance(world, _SonarGrenadeCenter.xyz) * _SonarGrenadeRadius;
  vec2 cell = abs(fract(Along(world, normal) / _SonarGrenadeGridSize) - 0.5);
  float line = step(0.5 - _SonarGrenadeGridSharpness.x, max(cell.x, cell.y)) * step(share, 1.0);
  vec4 grid = mix(_SonarGrenadeGridColor1, _SonarGrenadeGridColor2, clamp(share, 0.0, 1.0));
  color = mix(color, ToLinear(grid.rgb), line * grid.a);
#endif
  color = mix(color, HazeColor, vHaze);
  oColor = FrameColor(color, _Color.a);
}
#endif
#endif
