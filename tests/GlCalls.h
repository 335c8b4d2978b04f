#pragma once
#include <epoxy/gl.h>

namespace game {

// For benchmarks: how often the game calls OpenGL.
class GlCalls {
 public:
  static inline int count = 0;

  // Counts the calls of these functions. Call it before each frame: the first call of a function replaces its pointer,
  // and with that the counter.
  static void Watch() {
    Hook<&epoxy_glActiveTexture, &epoxy_glBindBuffer, &epoxy_glBindFramebuffer, &epoxy_glBindTexture,
         &epoxy_glBindVertexArray, &epoxy_glBlendFunc, &epoxy_glBlitFramebuffer, &epoxy_glBufferData, &epoxy_glClear,
         &epoxy_glClearColor, &epoxy_glColorMask, &epoxy_glCullFace, &epoxy_glDepthFunc, &epoxy_glDepthMask,
         &epoxy_glDisable, &epoxy_glDrawArrays, &epoxy_glDrawBuffers, &epoxy_glDrawElements, &epoxy_glEnable,
         &epoxy_glFramebufferTexture2D, &epoxy_glFrontFace, &epoxy_glGetError, &epoxy_glGetIntegerv,
         &epoxy_glPixelStorei, &epoxy_glPolygonOffset, &epoxy_glPopDebugGroup, &epoxy_glPushDebugGroup,
         &epoxy_glTexSubImage2D, &epoxy_glUniform1f, &epoxy_glUniform2fv, &epoxy_glUniform3fv, &epoxy_glUniform4fv,
         &epoxy_glUniformMatrix4fv, &epoxy_glUseProgram, &epoxy_glViewport>();
  }

 private:
  template <auto* Place, class R, class... A> static R Count(A... arguments) {
    ++count;
    return Real<Place>(arguments...);
  }
  template <auto* Place> static inline auto Real = *Place;
  template <auto* Place, class R, class... A> static void HookOne(R (*&place)(A...)) {
    if (place != &Count<Place, R, A...>) Real<Place> = std::exchange(place, &Count<Place, R, A...>);
  }
  template <auto*... Places> static void Hook() { (HookOne<Places>(*Places), ...); }
};

}  // namespace game
