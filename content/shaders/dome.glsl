// A shield around a place: cells that light up and swell where they are hit, and vanish one by one.
#pragma keywords _PRE_TONEMAPPED _FRAMEBUFFER_ARGB2101010
#pragma pass SRPDefaultUnlit blend=5,10 zwrite=off cull=off
#include "lib/frame.glsl"
uniform vec4 _Color = vec4(0.3, 0.6, 1, 0.5), _ColorBack = vec4(0.2, 0.4, 0.8, 0.3), _HitColor = vec4(1);
uniform vec4 _HitPosition = vec4(0, 1, 0, 0);  // in the dome's own space
uniform float _Push = 0.0, _Clip = 0.0, _HitPush = 0.0, _HitRadius = 0.5;
VARYING vec3 vPlace, vWorld;
VARYING float vHit;
#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
void main() {
  vPlace = aPosition;
  vHit = clamp(1.0 - distance(aPosition, _HitPosition.xyz) / max(_HitRadius, 0.001), 0.0, 1.0);
  vec3 pushed = aPosition + aNormal * (_Push + _HitPush * vHit);
  vWorld = (_Model * vec4(pushed, 1)).xyz;
  gl_Position = _ViewProjection * vec4(vWorld, 1);
}
#else
void main() {
  vec3 d = normalize(vPlace);
  vec2 cell = vec2(atan(d.x, d.z) * 5.1, asin(clamp(d.y, -1.0, 1.0)) * 8.0);
  cell.x += mod(floor(cell.y), 2.0) * 0.5;
  float grain = fract(sin(dot(floor(cell), vec2(12.99, 78.23))) * 43758.5);
  if (grain < _Clip) discard;
  vec2 edge = abs(fract(cell) - 0.5);
  float line = smoothstep(0.40, 0.48, max(edge.x, edge.y));
  vec4 c = gl_FrontFacing ? _Color : _ColorBack;
  c.rgb = mix(c.rgb, _HitColor.rgb, vHit * min(abs(_HitPush) * 4.0, 1.0));
  oColor = FrameColor(ToLinear(c.rgb) * 1.5, clamp(c.a * (0.25 + 0.75 * line + vHit * 0.3), 0.0, 1.0));
}
#endif
