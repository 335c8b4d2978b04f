// Quads that face the camera. All corners of one have the same position: the second coordinates tell how many metres
// each lies aside and above.
#pragma keywords _PRE_TONEMAPPED _FRAMEBUFFER_ARGB2101010 _MainTex
#pragma pass SRPDefaultUnlit blend=1,1 zwrite=off cull=off ztest=always
#include "lib/frame.glsl"
uniform sampler2D _MainTex;
uniform vec4 _Color = vec4(1);
uniform float _Rows = 4.0;  // in the texture, one for each kind of flare
VARYING vec2 vUv, vCorner;
VARYING vec4 vColor;
#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
layout(location = 2) in vec4 aColor;
layout(location = 3) in vec2 aUv;
layout(location = 4) in vec4 aCorner;
void main() {
  vUv = vec2(aUv.x, aUv.y / _Rows);
  vCorner = sign(aCorner.xy);
  vColor = aColor * _Color;
  gl_Position = _Projection * (_View * _Model * vec4(aPosition, 1) + vec4(aCorner.xy, 0, 0));
}
#else
void main() {
#ifdef _MainTex
  vec3 c = texture(_MainTex, vUv).rgb;
#else
  float glow = max(1.0 - length(vCorner), 0.0);
  vec3 c = vec3(glow * glow);
#endif
  oColor = FrameColor(ToLinear(c * vColor.rgb), 0.0);
}
#endif
