// People, guns and thrown things: one tone for each face, an outline, team colours.
#pragma keywords _PRE_TONEMAPPED _FRAMEBUFFER_ARGB2101010 _Quality_DirectionalShadows _Quality_DynamicLighting _Quality_UniqueShadows _STROKES_ON _SHOWTHROUGHWALLS_ON _USECUSTOMFOV_ON _CUSTOMIZATION_PAINT _CUSTOMIZATION_PATTERN _AlbedoSkinMap _Dissolve
#pragma pass CinderForward   blend=_SrcBlend,_DstBlend zwrite=_ZWrite
#pragma pass Outline         cull=front
#pragma pass Always          if=_SHOWTHROUGHWALLS_ON ztest=greater zwrite=off
#pragma pass FadeDepth       color=off
#pragma pass ShadowCaster    color=off cull=front
#pragma pass ShadowCasterESM
#include "lib/frame.glsl"
#include "lib/hands.glsl"
#include "lib/light.glsl"
#include "lib/unique.glsl"
uniform vec4 _Color = vec4(1), _RimColor = vec4(1);
uniform float _Alpha = 1.0, _SrcBlend = 1.0, _DstBlend = 0.0, _ZWrite = 1.0, _Dissolve = 0.0;
uniform float _DirectDiffuseShadowProbe = 1.0, _IndirectSpecularShadowProbe = 1.0;
// Paint. A vertex's alpha says how much of it the vertex takes.
uniform vec4 _PaintColor1 = vec4(1), _PaintColor2 = vec4(1), _Pattern_ST = vec4(1, 1, 0, 0);
uniform float _PaintRemapA = 0.0, _PaintRemapB = 1.0;
uniform sampler2D _AlbedoSkinMap, _Pattern;
// The outline, with values for near the camera and for 40 m away. At any distance it is some rows of the picture wide;
// the thickness adds metres to that.
uniform float _OutlineEnabled = 1.0, _OutlineTranparency = 1.0, _StokesEnabled = 0.0, _StrokesTranparency = 1.0;
uniform float _EdgeThicknessNear = 0.0, _EdgeThicknessFar = 0.0, _EdgeDepthOffset = 0.0;
uniform vec4 _EdgeColorNear = vec4(0, 0, 0, 1), _EdgeColorFar = vec4(0, 0, 0, 1);
uniform vec4 _ThroughWallsColor = vec4(1, 0.3, 0.1, 1);
// Strokes on a figure. Parameters: stripes a metre (0 means 6), speed, how much they keep to the figure's edges, share
// that they cover. They fade in between the two planes. Colours 1 and 2 take turns; without colour 1 the strokes have
// _StrokesColor.
uniform vec4 _StrokesColor = vec4(0, 1, 0, 1), _StrokesParams = vec4(0, 1, 0, 0.375);
uniform vec4 _StrokesColor1 = vec4(0), _StrokesColor2 = vec4(0);
uniform vec4 _StrokesUpVector = vec4(0, 1, 0, 0), _WorldPivotPosition;  // the pivot's w is 1 for people who walk around
uniform float _StrokesNearPlane = 0.0, _StrokesFarPlane = 0.0;
VARYING vec3 vWorld, vNormal, vRest;
VARYING vec4 vColor;
flat VARYING float vShown;

#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec4 aColor;
layout(location = 3) in vec2 aGlowAndNoOutline;
layout(location = 4) in vec4 aRest;  // of posed meshes: where the vertex is at rest, and 1

// People who run past mustn't fill the picture, let alone show their inside: nearer than 1.2 m they fade, below 0.6 m
// they are gone.
float ShownBeforeEyes() {
  if (_WorldPivotPosition.w == 0.0 || _FirstPerson > 0.0) return 1.0;
  vec3 away = _CameraPosition.xyz - _WorldPivotPosition.xyz;
  away.y -= clamp(away.y, -0.9, 0.9);
  return clamp((length(away) - 0.6) / 0.6, 0.0, 1.0);
}
void main() {
  vRest = aRest.w > 0.5 ? aRest.xyz : aPosition;
  vWorld = (_Model * vec4(aPosition, 1)).xyz;
  vNormal = mat3(_Model) * aNormal;
  vColor = aColor;
  vec3 away = vWorld - _CameraPosition.xyz;
#ifdef PASS_Outline
  float far = clamp(length(away) / 40.0, 0.0, 1.0);
  vColor = mix(_EdgeColorNear, _EdgeColorFar, far);
  if (IsInHand()) vColor = vec4(0.07, 0.08, 0.11, 1);
  float rows = IsInHand() ? 1.5 : mix(3.2, 1.6, min(length(away) / 12.0, 1.0));
  vWorld += normalize(vNormal) * (rows * RowAt(vWorld) + mix(_EdgeThicknessNear, _EdgeThicknessFar, far));
  vWorld += normalize(away) * _EdgeDepthOffset;
  // Corners that all lie in one place draw no outline.
  if (vColor.a == 0.0 || aGlowAndNoOutline.y > 0.0 || _Dissolve > 0.0 || _OutlineEnabled < 0.5) vWorld = vec3(0);
#endif
#ifdef PASS_ShadowCaster
  if (_Dissolve > 0.5) vWorld = vec3(0);
#endif
#ifdef PASS_Always
  vWorld -= normalize(away) * min(0.8, 0.5 * length(away));  // nearer to the eye, or its own parts would count as walls
#endif
#if !defined(PASS_ShadowCaster) && !defined(PASS_ShadowCasterESM)
  vShown = ShownBeforeEyes();
#ifdef PASS_Outline
  vShown *= _OutlineTranparency;
#endif
  if (vShown == 0.0) vWorld = vec3(0);
#endif
  gl_Position = ToClip(vWorld);
}
#elif defined(PASS_ShadowCaster) || defined(PASS_FadeDepth)
void main() {}
#elif defined(PASS_ShadowCasterESM)
void main() { oColor = vec4(StoredDepth(gl_FragCoord.z)); }
#else
void Dither() {
  if (fract(53.0 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584)))) >= vShown) discard;
}
#ifdef PASS_Outline
void main() { Dither(); oColor = FrameColor(ToLinear(vColor.rgb), 1.0); }
#elif defined(PASS_Always)
void main() {
  float hatch = fract((gl_FragCoord.x + gl_FragCoord.y) / 8.0) < 0.5 ? 1.6 : 0.7;
  oColor = FrameColor(ToLinear(_ThroughWallsColor.rgb) * hatch, 1.0);
}
#else
// Shapes have no texture coordinates: a picture is laid on from their sides, 25 cm a repeat.
vec3 FromSides(sampler2D image, vec4 scaleAndOffset) {
  vec3 a = abs(cross(dFdx(vRest), dFdy(vRest))) * vec3(1.1, 1, 1.05);  // so that a slope of 45 degrees gets one side
  vec2 place = a.y > a.x && a.y > a.z ? vRest.xz : a.x > a.z ? vRest.zy : vRest.xy;
  return texture(image, fract(place * 4.0 * scaleAndOffset.xy + scaleAndOffset.zw)).rgb;  // textures don't repeat
}
vec3 Painted(vec3 color) {
#ifdef _AlbedoSkinMap
  color = mix(color, FromSides(_AlbedoSkinMap, vec4(1, 1, 0, 0)), vColor.a);
#endif
#ifdef _CUSTOMIZATION_PAINT
  float height = smoothstep(_PaintRemapA, max(_PaintRemapB, _PaintRemapA + 0.001), vRest.y);
  vec3 second = _PaintColor2.rgb == vec3(1) ? _PaintColor1.rgb : _PaintColor2.rgb;
  color = mix(color, mix(_PaintColor1.rgb, second, height), vColor.a);
#endif
#ifdef _CUSTOMIZATION_PATTERN
  color = mix(color, FromSides(_Pattern, _Pattern_ST), vColor.a);
#endif
  return color;
}
void main() {
  vec3 normal = FaceNormal(vWorld), toCamera = _CameraPosition.xyz - vWorld;
  Dither();
  vec3 color = ToLinear(Painted(vColor.rgb * _Color.rgb));
#ifdef _Dissolve
  float grain = fract(sin(dot(floor(vRest * 24.0), vec3(12.99, 78.23, 37.72))) * 43758.5) * 1.2;
  if (grain < _Dissolve) discard;
  if (grain < _Dissolve + 0.1) color = vec3(1, 0.6, 0.2) * 2.0;
#endif
  float open = _DirectDiffuseShadowProbe;
#ifdef _Quality_UniqueShadows
  open *= UniqueShadow(vWorld + normal * 0.02);
#endif
  float rim = 1.0 - abs(dot(normalize(vNormal), normalize(toCamera)));  // lights up the edges: the figure stands out
  color *= Light(vWorld, normal, open) + rim * rim * rim * 1.2 * _IndirectSpecularShadowProbe * _RimColor.rgb;
#ifdef _STROKES_ON
  bool isInHand = _FirstPerson > 0.75;  // much nearer than other people
  float stripes = (_StrokesParams.x > 0.0 ? _StrokesParams.x : 6.0) * (isInHand ? 2.0 : 1.0);
  float near = _StrokesNearPlane, seen = clamp((length(toCamera) - near) / max(_StrokesFarPlane - near, 0.001), 0.0, 1.0);
  vec3 at = vWorld - _WorldPivotPosition.xyz;
  float along = dot(at, _StrokesUpVector.xyz) + at.x * 0.5;
  float within = fract(along * stripes - _CinderTime.y * _StrokesParams.y) / _StrokesParams.w;
  float stripe = smoothstep(0.0, 0.4, within) * (1.0 - smoothstep(0.6, 1.0, within));
  vec3 strokes = _StrokesColor1.a > 0.0 ? mix(_StrokesColor2.rgb, _StrokesColor1.rgb, stripe) : _StrokesColor.rgb;
  color = mix(color, ToLinear(strokes), (isInHand ? 0.25 : 0.7) * _StrokesTranparency * stripe * max(seen, _StokesEnabled) * mix(1.0, rim, clamp(_StrokesParams.z, 0.0, 1.0)));
#endif
  oColor = FrameColor(color, _Color.a * _Alpha);
}
#endif
#endif
