#include "engine/render/Window.h"

#include <SDL2/SDL.h>
#include <dlfcn.h>
#include <epoxy/gl.h>
#include <link.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <memory>
#include <optional>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/core/Project.h"
#include "engine/input/Input.h"
#include "engine/render/WindowInput.h"
#include "engine/render/drawing/RenderWorld.h"
#include "engine/render/gpu/Gpu.h"

namespace engine {

namespace {

constexpr int LeastVersion = 33;

void SetScreenSize(int width, int height) {
  Device& device = Device::Current();
  device.screenWidth = std::max(width, 1);
  device.screenHeight = std::max(height, 1);
  device.safeArea = {{0, 0}, {device.screenWidth, device.screenHeight}};
}

void OpenUrl(std::string_view url) {
  if (url.starts_with("https://") || url.starts_with("http://") || url.starts_with("mailto:"))
    SDL_OpenURL(std::string(url).c_str());
}

// False where SDL falls back to drivers that show nothing.
bool HasDisplay() {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return driver != "offscreen" && driver != "dummy";
}

// With address checks the graphics driver stays in memory until the program ends. Otherwise the memory that it never
// frees is reported as a leak, since the library that points to it is gone by then.
void KeepDriver() {
#ifdef SANITIZED
  const auto keep = [](dl_phdr_info* library, std::size_t, void*) {
    const bool isDriver = std::string_view(library->dlpi_name).ends_with("_dri.so");
    if (isDriver) dlopen(library->dlpi_name, RTLD_NOW | RTLD_NOLOAD | RTLD_NODELETE);
    return 0;
  };
  dl_iterate_phdr(keep, nullptr);
#endif
}

// A window of SDL with its OpenGL context. Throws the reason when it can't be had.
class OpenWindow {
 public:
  OpenWindow(Output output, int width, int height) : m_isShown(output == Output::Window) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");  // the screen may sleep: who plays moves the mouse anyway
    // Debian 13's GNOME doesn't hold the mouse of an X11 window on a scaled screen. On Debian 12 only X11 was tried.
    const bool isOnWayland = SDL_VERSION_ATLEAST(2, 32, 0) && std::getenv("WAYLAND_DISPLAY");
    if (isOnWayland) SDL_SetHint(SDL_HINT_VIDEODRIVER, "wayland,x11");
    if (SDL_VideoInit(m_isShown ? nullptr : "offscreen") != 0 || (m_isShown && !HasDisplay())) Fail("no display");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, LeastVersion / 10);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, LeastVersion % 10);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_Rect free;  // the screen without the desktop's panels
    if (m_isShown && SDL_GetDisplayUsableBounds(0, &free) == 0) {
      width = std::min(width, free.w);
      height = std::min(height, free.h);
    }
    const Uint32 flags = SDL_WINDOW_OPENGL | (m_isShown ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : 0);
    m_window = SDL_CreateWindow(Project::Current().name.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                                height, flags);
    if (!m_window) Fail("no window");
    m_context = SDL_GL_CreateContext(m_window);
    if (!m_context || epoxy_gl_version() < LeastVersion) Fail("OpenGL 3.3 is needed");
    KeepDriver();
    m_waits = SDL_GL_SetSwapInterval(m_isShown ? 1 : 0) == 0 && m_isShown;
    m_gpu.emplace();
    if (!m_isShown) return;
    TakeSize();
    Device::Current().openUrl = OpenUrl;
    Device::Current().hasTouchScreen = SDL_GetNumTouchDevices() > 0;
  }
  OpenWindow(const OpenWindow&) = delete;
  ~OpenWindow() { Close(); }

  bool IsShown() const { return m_isShown; }
  void Resize(int width, int height) { SDL_SetWindowSize(m_window, width, height); }
  void SetTitle(const std::string& title) { SDL_SetWindowTitle(m_window, title.c_str()); }

  void TakeEvents() {
    for (SDL_Event event; SDL_PollEvent(&event);) {
      if (event.type == SDL_QUIT) Engine::Current().Quit();
      if (event.type == SDL_WINDOWEVENT) Take(event.window);
      if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11 && !event.key.repeat) FillScreen();
      m_input.Take(event);
    }
    if (m_isShown) m_input.Synchronise(m_window);
  }

  void Show(Texture& picture) {
    if (!m_isShown || m_isMinimised) return;
    int width, height;
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    const GLuint frame = picture.Memory().ReadFrame();
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    const TextureSettings& size = picture.Settings();
    glBlitFramebuffer(0, 0, size.width, size.height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    SDL_GL_SwapWindow(m_window);
  }

 private:
  [[noreturn]] void Fail(const std::string& what) {
    const std::string reason = what + " (" + SDL_GetError() + ")";
    Close();
    throw std::runtime_error(reason);
  }

  void Close() {
    m_gpu.reset();
    if (m_context) SDL_GL_DeleteContext(m_context);
    if (m_window) SDL_DestroyWindow(m_window);
    SDL_VideoQuit();
  }

  void Take(const SDL_WindowEvent& event) {
    switch (event.event) {
      case SDL_WINDOWEVENT_SIZE_CHANGED:
      case SDL_WINDOWEVENT_DISPLAY_CHANGED: TakeSize(); break;
      case SDL_WINDOWEVENT_MINIMIZED: Minimise(true); break;
      case SDL_WINDOWEVENT_FOCUS_LOST: m_input.LetGo(); break;
      case SDL_WINDOWEVENT_RESTORED: Minimise(false); break;
      default: break;
    }
  }

  // Fills the screen, or gives the window its old size back.
  void FillScreen() {
    const bool isFull = SDL_GetWindowFlags(m_window) & SDL_WINDOW_FULLSCREEN;
    SDL_SetWindowFullscreen(m_window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
  }

  void Minimise(bool on) {
    if (on) m_input.LetGo();  // on a phone no other event tells that fingers are lifted
    if (m_isMinimised != on) Engine::Current().Pause(on);
    m_isMinimised = on;
  }

  void TakeSize() {
    int width, height;
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    SetScreenSize(width, height);
    const int display = SDL_GetWindowDisplayIndex(m_window);
    float dpi;
    if (SDL_GetDisplayDPI(display, &dpi, nullptr, nullptr) == 0 && dpi > 0) Device::Current().dpi = dpi;
    SDL_DisplayMode mode;
    const int rate = m_waits && SDL_GetCurrentDisplayMode(display, &mode) == 0 ? mode.refresh_rate : 0;
    const int shown = std::max((rate + 1) / 60, 1);  // refreshes that show the same picture: two at 144 Hz
    if (shown != m_shown && SDL_GL_SetSwapInterval(shown) == 0) m_shown = shown;
    Device::Current().refreshRate = rate / m_shown;
  }

  const bool m_isShown;
  bool m_waits = false;  // each picture waits for the display
  int m_shown = 1;       // refreshes of the display that show the same picture
  bool m_isMinimised = false;
  SDL_Window* m_window = nullptr;
  SDL_GLContext m_context = nullptr;
  std::optional<Gpu> m_gpu;
  WindowInput m_input;
};

struct TheWindow {
  std::unique_ptr<OpenWindow> open;
  TheWindow() { Engine::Current().At(Phase::Input) += {this, &TheWindow::TakeEvents}; }
  void TakeEvents() {
    if (open) open->TakeEvents();
  }
};
Global<TheWindow> window;

}  // namespace

Output Window::Open(Output output, int width, int height) {
  window->open.reset();
  SetScreenSize(width, height);
  static constexpr const char* instead[] = {"Nothing is drawn", "Pictures are drawn in memory"};
  for (int wanted = int(output); wanted > 0; --wanted) {
    try {
      window->open = std::make_unique<OpenWindow>(Output(wanted), width, height);
      RenderWorld::Current();  // from now on frames are drawn
      return Output(wanted);
    } catch (const std::runtime_error& reason) {
      Log::Error("Window: " + std::string(reason.what()) + ". " + instead[wanted - 1]);
    }
  }
  return Output::None;
}

void Window::Resize(int width, int height) {
  const bool isShown = window->open && window->open->IsShown();
  if (isShown) {
    window->open->Resize(width, height);
  } else {
    SetScreenSize(width, height);
  }
}

std::string Window::Picture() {
  return Gpu::Current() ? RenderWorld::Current().Screen().ToPng(Texture::Alpha::Drop) : "";
}

void Window::SetDrawing(bool on) {
  const bool isShown = window->open && window->open->IsShown();
  if (Gpu* gpu = Gpu::Current()) gpu->draws = on || isShown;
}

void Window::SetTitle(const std::string& title) {
  if (window->open) window->open->SetTitle(title);
}

void Window::Copy(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

std::string Window::Copied() {
  const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

// A Russian keyboard has English letters beside its own.
char Window::SignOf(char key) {
  if (key < 'A' || key > 'Z') return key;
  const SDL_Keycode sign = SDL_GetKeyFromScancode(SDL_Scancode(SDL_SCANCODE_A + key - 'A'));
  return sign > ' ' && sign < 127 ? char(std::toupper(sign)) : key;
}

void Window::Show(Texture& picture) {
  if (window->open) window->open->Show(picture);
}

}  // namespace engine
