// Arms and guns have a field of view of their own: their materials set _FirstPerson to 1. 0.5 is for what leaves the
// gun, like a flame: with its distance it passes into the world's field of view.
uniform float _FirstPerson = 0.0;
#ifdef VERTEX
uniform mat4 _CustomProjectionMatrix;
uniform vec4 _Offset;

#if defined(_USECUSTOMFOV_ON) && !defined(PASS_ShadowCaster)
bool IsInHand() { return _FirstPerson > 0.75; }
#else
bool IsInHand() { return false; }
#endif

vec4 ToClip(vec3 world) {
  vec4 outside = _ViewProjection * vec4(world, 1);
#ifdef _USECUSTOMFOV_ON
  vec4 held = _CustomProjectionMatrix * (_View * vec4(world, 1) + vec4(_Offset.xyz, 0));
  held.x *= _ScreenAspectRatio.y;
  held.z = held.z * 0.05 - held.w * 0.95;  // in front of every wall
  if (IsInHand()) return held;
  float left = _FirstPerson > 0.0 ? smoothstep(1.0, 6.0, distance(world, _CameraPosition.xyz)) : 1.0;
  outside.xy = mix(held.xy * outside.w / max(held.w, 0.01), outside.xy, left);
#endif
  return outside;
}

// How many metres one row of the picture shows at that place, if the picture has 720 rows.
float RowAt(vec3 world) {
  float zoom = IsInHand() ? _CustomProjectionMatrix[1][1] : _Projection[1][1];
  return distance(world, _CameraPosition.xyz) / (360.0 * zoom);
}
#endif
