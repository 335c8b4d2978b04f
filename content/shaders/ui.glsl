// All of the user interface. Colours are multiplied by their alpha.
#pragma keywords _PRE_TONEMAPPED _FRAMEBUFFER_ARGB2101010 _InWorld CINDER_UI_DESATURATE _GRADIENT_FADE _GlitchValue _Plain
#pragma pass SRPDefaultUnlit blend=1,10 ztest=always zwrite=off cull=off
#include "lib/frame.glsl"
uniform sampler2D _MainTex;
uniform vec4 _Color = vec4(1);
uniform float _Desaturate = 0.0, _Desaturation = 0.0, _GlitchValue = 0.0;
uniform float _DesaturateGlobal = 0.0;
uniform float _FollowsGlobal = 0.0;  // 1: _DesaturateGlobal counts for this material
uniform float _InWorld = 0.0;  // 1: drawn as a part of the frame, not over it
// Fades in across the screen: with a scroll of 0 one sees nothing, with 1 all. The fading edge is 2^sharpness screens
// wide.
uniform float _GradientScroll = 1.0, _GradientSharpness = -2.0, _GradientDirection = 1.0;
VARYING vec2 vUv, vGreyEdge;
VARYING vec4 vColor, vScreen;
#ifdef VERTEX
layout(location = 0) in vec2 aPosition;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aColor;
layout(location = 3) in vec2 aGreyEdge;
void main() {
  vUv = aUv;
  vGreyEdge = aGreyEdge;
  vColor = aColor * _Color;
#ifdef _Plain
  vColor.rgb *= vColor.a;
#endif
  vScreen = _ViewProjection * _Model * vec4(aPosition, 0, 1);
  gl_Position = vScreen;
}
#elif defined(_Plain)  // a picture without any effect, like most of a screen
void main() { oColor = texture(_MainTex, vUv) * vColor; }
#else
void main() {
  vec2 uv = vUv;
#ifdef _GlitchValue
  float row = floor(uv.y * 40.0 + _CinderTime.y * 20.0);
  uv.x += (fract(sin(row * 12.99) * 43758.5) - 0.5) * 0.2 * _GlitchValue;
#endif
  vec4 c = texture(_MainTex, uv);
  if (vGreyEdge.y > 0.0) {  // a glyph: its red channel is a distance
    float width = fwidth(c.r) * 0.7;
    c = vec4(smoothstep(vGreyEdge.y - width, vGreyEdge.y + width, c.r));
  }
  c *= vec4(vColor.rgb, 1) * vColor.a;
  float grey = max(vGreyEdge.x, max(_DesaturateGlobal * _FollowsGlobal, _Desaturate));
#ifdef CINDER_UI_DESATURATE
  grey = max(grey, _Desaturation);
#endif
  c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.6, 0.1))), grey);
#ifdef _GRADIENT_FADE
  float across = vScreen.x / vScreen.w * 0.5 * _GradientDirection + 0.5;
  float edge = exp2(_GradientSharpness);
  c *= clamp((_GradientScroll * (1.0 + edge) - across) / edge, 0.0, 1.0);
#endif
#ifdef _InWorld
  c = vec4(FrameColor(ToLinear(c.rgb / max(c.a, 0.001)), 1.0).rgb * c.a, c.a);
#endif
  oColor = c;
}
#endif
