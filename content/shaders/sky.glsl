// A full-screen quad behind everything.
#pragma keywords _PRE_TONEMAPPED _FRAMEBUFFER_ARGB2101010
#pragma pass SRPDefaultUnlit cull=off
#include "lib/frame.glsl"
uniform vec4 _Color = vec4(0.44, 0.66, 0.86, 1), _HorizonColor = vec4(0.88, 0.93, 0.96, 1);
uniform vec4 _MainLightPosition = vec4(0, 1, 0, 0);
VARYING vec3 vTowards;
#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
void main() {
  vTowards = transpose(mat3(_View)) * vec3(aPosition.xy / vec2(_Projection[0][0], _Projection[1][1]), -1);
  gl_Position = vec4(aPosition.xy, 1, 1);
}
#else
void main() {
  vec3 d = normalize(vTowards);
  vec3 c = mix(_HorizonColor.rgb, _Color.rgb, smoothstep(-0.02, 0.5, d.y));
  c += smoothstep(0.9985, 0.9992, dot(d, _MainLightPosition.xyz));  // the sun
  oColor = FrameColor(ToLinear(c) * 1.15, 1.0);
}
#endif
