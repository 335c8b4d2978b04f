// Particles, lines, zones and displays. Many lie over each other, so their light is worked out at their corners.
// Colours come multiplied with alpha, as textures do.
#pragma keywords _PRE_TONEMAPPED _FRAMEBUFFER_ARGB2101010 _MainTex _ShadowCookie _DIGITS _LIT _USECUSTOMFOV_ON
#pragma pass SRPDefaultUnlit blend=_SrcBlend,_DstBlend zwrite=_ZWrite cull=off
#include "lib/frame.glsl"
#include "lib/hands.glsl"
#ifdef _LIT  // smoke, dust and marks are as bright as their place
#include "lib/light.glsl"
#endif
uniform sampler2D _MainTex, _ShadowCookie;
uniform mat4 _ShadowCookieMatrix;
uniform vec4 _Color = vec4(1);
uniform float _SrcBlend = 1.0, _DstBlend = 10.0, _ZWrite = 0.0;
uniform float _Closer = 0.0;  // brings marks on a wall nearer, by this share of the way: else they would flicker
uniform float _Value = 0.0;  // 0 to 0.99: the two digits of a display
uniform float _Desaturation = 0.0;
uniform vec4 _Custom = vec4(1);  // for particles; x: how much of them is seen
uniform vec4 _Surface = vec4(0, 0, 0, 1);  // a plane: particles are whole where it gives 1, and fade towards 0
VARYING vec2 vUv;
VARYING vec4 vColor;
VARYING vec3 vWorld;
VARYING float vWhole;

#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
layout(location = 2) in vec4 aColor;
layout(location = 3) in vec2 aUv;
vec4 Shown(vec4 color) {
  vec3 light = ToLinear(color.rgb);
#ifdef _LIT
  light *= AmbientLight(vec3(0, 1, 0)) + 0.5 * _MainLightColor.rgb;
#endif
  vec3 shown = FrameColor(light, 1.0).rgb;
#ifdef _PRE_TONEMAPPED
  if (_DstBlend == 1.0) shown = sqrt(light * _DrawnTint.rgb * 0.34);  // what adds light keeps its hue, however strong
  vec2 place = gl_Position.xy / max(gl_Position.w, 0.01) * 0.5 + 0.5;
  shown *= sqrt(LeftAtEdges(clamp(place, 0.0, 1.0)));
#endif
  return _DstBlend == 0.0 ? vec4(shown, 1) : vec4(shown, 1) * color.a;
}
void main() {
  vUv = aUv;
  vWorld = (_Model * vec4(aPosition, 1)).xyz;
  vWhole = _DstBlend == 0.0 ? 1.0 : dot(_Surface, vec4(vWorld, 1));
  gl_Position = ToClip(vWorld);
  vec4 nearer = _ViewProjection * vec4(mix(vWorld, _CameraPosition.xyz, _Closer), 1);
  if (_Closer > 0.0) gl_Position.z = nearer.z * gl_Position.w / nearer.w;
  vColor = Shown(aColor * _Color * vec4(1, 1, 1, _Custom.x));
}
#else
#ifdef _DIGITS
// Which of the seven bars are lit: top, top right, bottom right, bottom, bottom left, top left, middle.
const int Bars[10] = int[](63, 6, 91, 79, 102, 109, 125, 7, 127, 111);
float Bar(vec2 p, vec2 center, vec2 half_) { return step(max(abs(p.x - center.x) - half_.x, abs(p.y - center.y) - half_.y), 0.0); }
float Digit(int digit, vec2 p) {  // p: 0 to 1
  vec2 flat_ = vec2(0.28, 0.05), up = vec2(0.07, 0.17);
  float bars[7] = float[](Bar(p, vec2(0.5, 0.9), flat_), Bar(p, vec2(0.8, 0.7), up), Bar(p, vec2(0.8, 0.3), up),
                          Bar(p, vec2(0.5, 0.1), flat_), Bar(p, vec2(0.2, 0.3), up), Bar(p, vec2(0.2, 0.7), up),
                          Bar(p, vec2(0.5, 0.5), flat_));
  float lit = 0.0;
  for (int i = 0; i < 7; ++i) lit = max(lit, (Bars[digit] >> i & 1) == 1 ? bars[i] : 0.0);
  return lit;
}
#endif
void main() {
  vec4 c = vColor * clamp(vWhole, 0.0, 1.0);
#ifdef _MainTex
  vec4 t = texture(_MainTex, vUv);
#if !defined(_PRE_TONEMAPPED) && !defined(_FRAMEBUFFER_ARGB2101010)
  t.rgb *= t.rgb / max(t.a, 0.001);  // such frames hold light itself, not its square root
#endif
  c *= t;
  if (_Desaturation > 0.0) c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), _Desaturation);
#endif
#ifdef _DIGITS
  int number = int(_Value * 100.0 + 0.5);
  c *= Digit((vUv.x < 0.5 ? number / 10 : number) % 10, fract(vUv * vec2(2, 1)));
#endif
#ifdef _ShadowCookie
  c *= texture(_ShadowCookie, (_ShadowCookieMatrix * vec4(vWorld, 1)).xy).r;
#endif
  oColor = c;
}
#endif
