// What every shader may read, and how a colour becomes part of the frame.
uniform mat4 _View, _Projection, _ViewProjection, _Model;  // set by the engine
uniform vec4 _CameraPosition, _CinderTime, _ScreenAspectRatio = vec4(1);
uniform vec4 _FrameBufferParams = vec4(1);  // the frame's size, and 1 / size
uniform float _Exposure = 1.0, _Saturation = 1.0;
// These two are only for frames whose colours are finished as they are drawn.
uniform float _DrawnVignetting = 0.0;
uniform vec4 _DrawnTint = vec4(1);
#ifdef VERTEX
#define VARYING out
#else
#define VARYING in
layout(location = 0) out vec4 oColor;
#endif

// Colours of textures, vertices and materials are given as they look on the screen; light is added up in linear space.
vec3 ToLinear(vec3 c) { return c * c; }
vec3 ToScreen(vec3 c) { return sqrt(clamp(c, 0.0, 1.0)); }

// Exposure, saturation, and a soft shoulder above 0.5: bright walls are nearly white.
vec3 Grade(vec3 c) {
  c *= _Exposure;
  c = mix(vec3(dot(c, vec3(0.3, 0.6, 0.1))), c, _Saturation);
  vec3 above = max(c - 0.5, 0.0);
  return c - above + above / (1.0 + above * 1.1);
}

// The share of light that the darkening towards the frame's edges leaves. `place`: 0 to 1 across the frame.
float LeftAtEdges(vec2 place) {
  vec2 away = place - 0.5;
  return max(1.0 - dot(away, away) * _DrawnVignetting, 0.0);
}

// Light as the frame buffer holds it: its square root where a colour has ten bits or fewer, since so few bits of light
// itself would show bands in the dark.
vec4 FrameColor(vec3 c, float alpha) {
#if defined(_PRE_TONEMAPPED) && defined(FRAGMENT)
  return vec4(ToScreen(Grade(c * _DrawnTint.rgb) * LeftAtEdges(gl_FragCoord.xy * _FrameBufferParams.zw)), alpha);
#elif defined(_PRE_TONEMAPPED)
  return vec4(ToScreen(Grade(c * _DrawnTint.rgb)), alpha);
#elif defined(_FRAMEBUFFER_ARGB2101010)
  return vec4(sqrt(c * 0.2), alpha);
#else
  return vec4(c, alpha);
#endif
}

// Turns what the frame buffer holds back into light.
vec3 SceneColor(vec3 stored) {
#ifdef _FRAMEBUFFER_ARGB2101010
  return stored * stored * 5.0;
#else
  return stored;
#endif
}
