// For passes that fill a picture.
#include "lib/frame.glsl"
VARYING vec2 vUv;
#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
void main() {
  vUv = aPosition.xy * 0.5 + 0.5;
  gl_Position = vec4(aPosition.xy, 0, 1);
}
#else
vec3 Box(sampler2D image, float spread) {  // four samples around the place
  vec2 t = spread / vec2(textureSize(image, 0));
  return 0.25 * (texture(image, vUv + t * vec2(-1, -1)).rgb + texture(image, vUv + t * vec2(1, -1)).rgb +
                 texture(image, vUv + t * vec2(-1, 1)).rgb + texture(image, vUv + t * vec2(1, 1)).rgb);
}
// Frames with ten bits have no room for bright light, so pictures of bright parts hold a fifth of their light.
#ifdef _FRAMEBUFFER_ARGB2101010
const float BrightScale = 0.2;
#else
const float BrightScale = 1.0;
#endif
vec3 Bright(vec3 stored, float threshold) { return max(SceneColor(stored) * BrightScale - threshold, 0.0); }
#endif
