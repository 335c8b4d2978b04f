// The small exponential shadow map that a group of renderers has for itself.
uniform sampler2D _UniqueShadowBuffer;
uniform mat4 _UniqueShadowMatrix;
uniform float _UniqueShadowExponent = 16.0, _Quality_UniqueShadows = 0.0;

// Half floats end at e^11, so everything is kept e^10 smaller.
float StoredDepth(float depth) { return exp(_UniqueShadowExponent * depth - 10.0); }
float UniqueShadow(vec3 at) {
  vec3 place = (_UniqueShadowMatrix * vec4(at, 1)).xyz;
  return clamp(texture(_UniqueShadowBuffer, place.xy).r / StoredDepth(place.z), 0.0, 1.0);
}
