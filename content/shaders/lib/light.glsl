// Sun, shadow, lamps, and the light that comes from no lamp.
uniform vec4 _MainLightPosition = vec4(0.577, 0.577, 0.577, 0), _MainLightColor = vec4(1);
uniform vec4 _Ambient[3];  // for red, green and blue: a direction and a constant
uniform mat4 _ShadowMatrix;
uniform sampler2DShadow _ShadowBuffer;
uniform sampler2D _LightTilesTexture, _LightIndexTexture;
uniform vec4 _LightTilesTextureSO;
uniform float _Quality_DirectionalShadows = 0.0, _Quality_DynamicLighting = 0.0;

#ifndef VERTEX
// One tone for each face, whatever the mesh's normals.
vec3 FaceNormal(vec3 at) {
  vec3 n = normalize(cross(dFdx(at), dFdy(at)));
  return faceforward(n, at - _CameraPosition.xyz, n);
}
#endif

// Where a face looks for its shadow: a little before itself, or it would lie in its own.
vec3 PlaceInShadowMap(vec3 at, vec3 normal) { return (_ShadowMatrix * vec4(at + normal * 0.1, 1)).xyz; }

// One sample costs as much as all other light together. Settings that allow lamps also allow four, which smooth the
// edges.
float SunShadow(vec3 place) {
#ifdef _Quality_DynamicLighting
  vec3 along = vec3(_MainLightPosition.xz, 0) / 1024.0, aside = vec3(along.y, -along.x, 0);
  return 0.25 * (texture(_ShadowBuffer, place - aside) + texture(_ShadowBuffer, place + aside) +
                 texture(_ShadowBuffer, place - along) + texture(_ShadowBuffer, place + along));
#else
  return texture(_ShadowBuffer, place);
#endif
}

// 0 where the shadow map reaches, 1 beyond it.
float BeyondShadows(vec3 at) {
  vec2 side = abs((_ShadowMatrix * vec4(at, 1)).xy - 0.5);
  return clamp(max(side.x, side.y) * 20.0 - 9.0, 0.0, 1.0);
}

// Up to four lamps reach a tile of the ground. Each lamp has a column in _LightIndexTexture: its place and 1 / range,
// and below them its colour.
vec3 PointLights(vec3 at, vec3 normal) {
  vec4 tile = texture(_LightTilesTexture, at.xz * _LightTilesTextureSO.xy + _LightTilesTextureSO.zw) * 255.0;
  vec3 sum = vec3(0);
  for (int i = 0; i < 4; ++i) {
    int light = int(tile[i] + 0.5);
    if (light == 255) break;
    vec4 place = texelFetch(_LightIndexTexture, ivec2(light, 0), 0);
    vec3 towards = place.xyz - at;
    float away = length(towards), fade = max(1.0 - sqrt(away * place.w), 0.0);
    vec3 color = texelFetch(_LightIndexTexture, ivec2(light, 1), 0).rgb;
    sum += color * fade * fade * (0.4 + 0.6 * max(dot(normal, towards / away), 0.0));
  }
  return sum;
}

#ifdef _CAPSULES
// Soft shadows of people, as capsules: start and squared radius, then the way from start to end and its squared length.
uniform vec4 _CaplulesData1[12], _CaplulesData2[12];
float Capsules(vec3 at) {
  float open = 1.0;
  for (int i = 0; i < 12; ++i) {
    vec3 d = at - _CaplulesData1[i].xyz;
    float t = clamp(dot(d, _CaplulesData2[i].xyz) / max(_CaplulesData2[i].w, 1e-4), 0.0, 1.0);
    d -= _CaplulesData2[i].xyz * t;
    open *= 1.0 - 0.7 * clamp(_CaplulesData1[i].w * 2.0 / max(dot(d, d), 1e-4) - 0.1, 0.0, 1.0);
  }
  return open;
}
#endif

// The sky is brighter around the sun, so that sides differ also in the shade.
vec3 AmbientLight(vec3 normal) {
  vec4 n = vec4(normal, 1);
  float side = 1.0 + 0.3 * dot(normal.xz, _MainLightPosition.xz);
  return side * vec3(dot(_Ambient[0], n), dot(_Ambient[1], n), dot(_Ambient[2], n));
}

// All light but the sun's.
vec3 ShadeLight(vec3 at, vec3 normal) {
  vec3 light = AmbientLight(normal);
#ifdef _CAPSULES
  light *= Capsules(at);
#endif
#ifdef _Quality_DynamicLighting
  light += PointLights(at, normal);
#endif
  return light;
}

// `open`: the share of sunlight that is left by all shadows but those of the shadow map.
vec3 Light(vec3 at, vec3 normal, float open) {
  float sun = max(dot(normal, _MainLightPosition.xyz), 0.0) * open;
#ifdef _Quality_DirectionalShadows
  sun *= SunShadow(PlaceInShadowMap(at, normal));
#endif
  return ShadeLight(at, normal) + sun * _MainLightColor.rgb;
}
