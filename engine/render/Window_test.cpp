#include <SDL2/SDL.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Device.h"
#include "engine/input/Input.h"
#include "engine/testing/PictureTest.h"

namespace engine {

namespace {

using testing::HasSubstr;
using testing::StartsWith;

// A display that nobody sees, but whose picture the test can read.
class Display {
 public:
  Display() {
    unsetenv("WAYLAND_DISPLAY");  // else windows would open there
    int ends[2];
    if (pipe(ends) != 0) return;
    m_process = fork();
    if (m_process == 0) {
      const std::string number = std::to_string(ends[1]);
      execlp("Xvfb", "Xvfb", "-displayfd", number.c_str(), "-screen", "0", "1024x768x24", "-fbdir",
             m_folder.Path().c_str(), "-nolisten", "tcp", nullptr);
      _exit(1);
    }
    close(ends[1]);
    char number[16] = ":";
    if (read(ends[0], number + 1, sizeof number - 2) > 0) setenv("DISPLAY", std::strtok(number, "\n"), 1);
    close(ends[0]);
  }
  ~Display() {
    unsetenv("DISPLAY");
    kill(m_process, SIGTERM);
    waitpid(m_process, nullptr, 0);
  }

  // Whether the pixel has this colour; x and y count from the window's upper left corner.
  bool Shows(const std::array<int, 4>& color, int x, int y) const {
    int left, top;
    SDL_GetWindowPosition(SDL_GetWindowFromID(1), &left, &top);
    const std::string file = ReadFile(m_folder.Path() / "Xvfb_screen0").value();
    const std::size_t toEnd = 4u * std::size_t(1024 * (768 - top - y) - left - x);
    const auto* bgr = reinterpret_cast<const std::uint8_t*>(file.data() + file.size() - toEnd);
    return color[0] == bgr[2] && color[1] == bgr[1] && color[2] == bgr[0];
  }

 private:
  const TemporaryFolder m_folder;
  pid_t m_process;
};

struct Pauses : Component {
  std::string seen;
  void OnPause(bool on) override { seen += on ? "on " : "off "; }
};

void Happen(SDL_Event event) { SDL_PushEvent(&event); }

SDL_Event WindowEvent(SDL_WindowEventID id) {
  SDL_Event event{.type = SDL_WINDOWEVENT};
  event.window.event = Uint8(id);
  return event;
}

TEST(Window, IsResizedMinimisedAndClosed) {
  const Display display;
  TestScene scene("[]", "content");
  ASSERT_EQ(Window::Open(Output::Window, 640, 360), Output::Window) << scene.Log();
  scene.Add<Camera>();
  Material& sky = PictureTest::Plain({});
  PictureTest::AddBox({0, 0.5f, 0.9f}, sky);
  // Whether the display soon shows the picture with a sky of this colour, from corner to corner.
  const auto isSeen = [&](const Color& now) {
    sky.Set("_Color", now);
    scene.Frames();
    return scene.RunUntil([&] {
      const int right = Device::Current().screenWidth - 1, bottom = Device::Current().screenHeight - 1;
      const std::array upper = PictureTest::ScreenPixel(right, bottom), lower = PictureTest::ScreenPixel(0, 0);
      return upper != lower && display.Shows(upper, right, 0) && display.Shows(lower, 0, bottom);
    });
  };
  scene.Frames(2);
  EXPECT_TRUE(isSeen({0, 1, 0, 1}));
  EXPECT_THAT(Window::Picture(), StartsWith("\x89PNG"));
  Window::Resize(800, 450);
  ASSERT_TRUE(scene.RunUntil([] { return Device::Current().screenWidth == 800; }));
  scene.Frames();
  EXPECT_EQ(RenderWorld::Current().Screen().Settings().height, 450);
  EXPECT_TRUE(isSeen({1, 0, 0, 1})) << "into its corners";
  Window::SetDrawing(false);
  EXPECT_TRUE(isSeen({0, 0, 1, 1})) << "somebody watches it";

  SDL_Event key{.type = SDL_KEYDOWN};
  key.key.state = SDL_PRESSED;
  key.key.keysym = {.scancode = SDL_SCANCODE_P, .sym = 0x437};  // the P of a Russian keyboard
  Happen(key);
  scene.Frames();
  EXPECT_TRUE(Input::Current().Held(KeyCode{'p'})) << "it counts in the same frame";
  key.key.keysym = {.scancode = SDL_SCANCODE_1, .sym = SDLK_AMPERSAND};  // the 1 of a French keyboard
  Happen(key);
  key.key.keysym = {.scancode = SDL_SCANCODE_GRAVE, .sym = 0x451};
  Happen(key);
  scene.Frames();
  EXPECT_TRUE(Input::Current().Held(KeyCode{'1'}) && Input::Current().Held(KeyCode::BackQuote));

  key.key.keysym = {.scancode = SDL_SCANCODE_BACKSPACE, .sym = SDLK_BACKSPACE};
  Happen(key);
  key.key.repeat = 1;
  Happen(key);
  scene.Frames();
  EXPECT_EQ(Input::Current().Typed(), "\b\b");
  Happen({.text = {.type = SDL_TEXTINPUT, .text = "ж"}});
  scene.Frames();
  EXPECT_EQ(Input::Current().Typed(), "ж");

  constexpr std::pair<SDL_Keycode, KeyCode> keys[] = {{SDLK_UP, KeyCode::Up},
                                                      {SDLK_DOWN, KeyCode::Down},
                                                      {SDLK_LEFT, KeyCode::Left},
                                                      {SDLK_RIGHT, KeyCode::Right},
                                                      {SDLK_HOME, KeyCode::Home},
                                                      {SDLK_END, KeyCode::End},
                                                      {SDLK_PAGEUP, KeyCode::PageUp},
                                                      {SDLK_PAGEDOWN, KeyCode::PageDown},
                                                      {SDLK_LSHIFT, KeyCode::LeftShift},
                                                      {SDLK_RETURN, KeyCode::Enter},
                                                      {SDLK_KP_ENTER, KeyCode::KeypadEnter},
                                                      {SDLK_ESCAPE, KeyCode::Escape}};
  for (const auto& [theirs, ours] : keys) {
    SDL_Event press{.type = SDL_KEYDOWN};
    press.key.state = SDL_PRESSED;
    press.key.keysym.sym = theirs;
    Happen(press);
    scene.Frames();
    EXPECT_TRUE(Input::Current().WentDown(ours)) << SDL_GetKeyName(theirs);
    press.type = SDL_KEYUP;
    press.key.state = SDL_RELEASED;
    Happen(press);
    scene.Frames();
    EXPECT_FALSE(Input::Current().Held(ours)) << SDL_GetKeyName(theirs);
  }
  SDL_Event wheel{.type = SDL_MOUSEWHEEL};
  wheel.wheel.preciseY = 2;
  Happen(wheel);
  scene.Frames();
  EXPECT_EQ(Input::Current().MouseScroll(), Vec2(0, 2));

  SDL_Event point{.type = SDL_MOUSEMOTION};
  point.motion = {.type = SDL_MOUSEMOTION, .windowID = 1, .x = 200, .y = 50};
  Happen(point);
  scene.Frames();
  EXPECT_EQ(Input::Current().MousePosition(), Vec2(200, 400)) << "windows count from their top";
  Happen({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_MIDDLE, .state = SDL_PRESSED}});
  for (const auto& [type, x, y] : {std::tuple(SDL_FINGERDOWN, 0.25f, 0.2f), {SDL_FINGERMOTION, 0.5f, 0.8f}}) {
    SDL_Event finger{.tfinger = {.type = Uint32(type), .fingerId = 77, .x = x, .y = y}};
    Happen(finger);
    scene.Frames();
    ASSERT_EQ(Input::Current().Touches().size(), 1u);
    EXPECT_LT(glm::distance(Input::Current().Touches()[0].position, Vec2(x, 1 - y) * Vec2(800, 450)), 0.1f);
  }
  Happen({.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 78, .x = 0.9f, .y = 0.5f}});
  scene.Frames();
  EXPECT_EQ(Input::Current().Touches().size(), 2u) << "one walks, the other looks around";
  EXPECT_TRUE(Input::Current().Held(MouseButton::Middle));
  Happen({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_RIGHT, .state = SDL_PRESSED}});
  Happen({.button = {.type = SDL_MOUSEBUTTONUP, .button = SDL_BUTTON_MIDDLE}});
  scene.Frames();
  EXPECT_FALSE(Input::Current().Held(MouseButton::Right)) << "X11 reports buttons for fingers, which would fire";
  EXPECT_FALSE(Input::Current().Held(MouseButton::Middle)) << "the mouse's own are still lifted";
  for (const auto& [finger, left] : {std::pair(77, 1u), {78, 0u}}) {
    Happen({.tfinger = {.type = SDL_FINGERUP, .fingerId = finger}});
    scene.Frames(2);
    EXPECT_EQ(Input::Current().Touches().size(), left);
  }

  constexpr std::pair<Uint8, MouseButton> buttons[] = {{SDL_BUTTON_LEFT, MouseButton::Left},
                                                       {SDL_BUTTON_MIDDLE, MouseButton::Middle},
                                                       {SDL_BUTTON_RIGHT, MouseButton::Right}};
  for (const auto& [theirs, ours] : buttons) {
    SDL_Event press{.type = SDL_MOUSEBUTTONDOWN};
    press.button.button = theirs;
    press.button.state = SDL_PRESSED;
    Happen(press);
    scene.Frames();
    EXPECT_TRUE(Input::Current().WentDown(ours)) << int(theirs);
    press.type = SDL_MOUSEBUTTONUP;
    press.button.state = SDL_RELEASED;
    Happen(press);
    scene.Frames();
    EXPECT_FALSE(Input::Current().Held(ours)) << int(theirs);
  }

  Input::Current().MoveMouse({300, 200});
  Input::Current().cursorLocked = true;
  scene.Frames(2);
  SDL_Event turn{.type = SDL_MOUSEMOTION};
  turn.motion.xrel = 9000;
  turn.motion.yrel = -9000;
  Happen(turn);
  scene.Frames();
  EXPECT_GT(Input::Current().MousePosition().x, 5000);
  EXPECT_GT(Input::Current().MousePosition().y, 5000) << "who pushes it away looks up";
  SDL_SetModState(KMOD_LALT);
  scene.Frames(2);
  EXPECT_TRUE(SDL_GetRelativeMouseMode()) << "who talks to friends by Alt still looks around";
  EXPECT_GT(Input::Current().MousePosition().x, 5000) << "and there";
  int left, top, x, y;
  SDL_GetWindowPosition(SDL_GetWindowFromID(1), &left, &top);
  SDL_GetGlobalMouseState(&x, &y);
  EXPECT_EQ(std::pair(x - left, y - top), std::pair(100, 56)) << "neither the border nor a list of windows is there";
  EXPECT_TRUE(SDL_GetWindowMouseRect(SDL_GetWindowFromID(1))) << "and whoever turns doesn't move it there";
  SDL_SetModState(KMOD_NONE);
  EXPECT_FALSE(SDL_IsTextInputActive()) << "else input methods keep the keys";
  Input::Current().isWriting = true;
  scene.Frames();
  EXPECT_TRUE(SDL_IsTextInputActive());
  Input::Current().cursorLocked = false;
  scene.Frames(2);
  EXPECT_FALSE(SDL_GetWindowMouseRect(SDL_GetWindowFromID(1))) << "in menus it goes everywhere";
  EXPECT_LE(Input::Current().MousePosition().x, 800) << "a click without a move hits what one sees";

  // The desktop's own program opens web and mail addresses, but never files.
  const TemporaryFolder programs;
  const std::filesystem::path opener = programs.Path() / "xdg-open";
  WriteFile(opener, "#!/bin/sh\necho \"$1\" >>\"$0.told\"\n");
  std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
  const std::string path = std::getenv("PATH");
  setenv("PATH", (programs.Path().string() + ":" + path).c_str(), 1);
  Device::Current().Open("file:///etc/hostname");
  std::string told;
  for (const std::string address : {"https://cinderholt.example", "mailto:ann@cinderholt.example?subject=a%20b"}) {
    Device::Current().Open(address);
    told += address + "\n";
    const auto hasCome = [&] { return ReadFile(opener.string() + ".told") == told; };
    for (int i = 0; i < 1000 && !hasCome(); ++i) usleep(10000);
    EXPECT_TRUE(hasCome()) << address;
  }
  setenv("PATH", path.c_str(), 1);

  Window::Copy("text");
  EXPECT_EQ(Window::Copied(), "text");
  Happen({.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = {.sym = SDLK_v, .mod = KMOD_LCTRL}}});
  scene.Frames();
  EXPECT_EQ(Input::Current().Typed(), "text");

  Happen(WindowEvent(SDL_WINDOWEVENT_FOCUS_LOST));
  scene.Frames(2);
  EXPECT_FALSE(Input::Current().Held(KeyCode{'p'}));

  const auto& pauses = scene.Add<Pauses>();
  scene.Frames();
  Input::Current().Land(1, {5, 5});
  scene.Frames();
  Happen(WindowEvent(SDL_WINDOWEVENT_MINIMIZED));
  scene.Frames(2);
  Happen(WindowEvent(SDL_WINDOWEVENT_RESTORED));
  scene.Frames(2);
  EXPECT_EQ(pauses.seen, "on off ");
  EXPECT_TRUE(isSeen({0, 0, 1, 1})) << "it goes on";
  EXPECT_TRUE(Input::Current().Touches().empty());

  key.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_F11}};
  Happen(key);
  EXPECT_TRUE(scene.RunUntil([] { return Device::Current().screenWidth == 1024; })) << "it fills the screen";
  Happen(key);
  scene.Frames();
  EXPECT_FALSE(SDL_GetWindowFlags(SDL_GetWindowFromID(1)) & SDL_WINDOW_FULLSCREEN) << "or no longer";

  Happen({.type = SDL_QUIT});
  scene.Frames();
  EXPECT_TRUE(Engine::Current().IsQuitting());
}

TEST(Window, WithoutADisplayPicturesAreDrawnInMemory) {
  unsetenv("DISPLAY");
  unsetenv("WAYLAND_DISPLAY");
  TestScene scene("[]", "content");
  EXPECT_EQ(Window::Open(Output::Window, 64, 36), Output::Memory);
  EXPECT_THAT(scene.Log(), HasSubstr("Pictures are drawn in memory"));
  scene.Frames();
  EXPECT_THAT(Window::Picture(), StartsWith("\x89PNG"));
}

TEST(Window, APictureIsItsOwnAfterOthersHaveGone) {
  setenv("force_gl_names_reuse", "true", 1);  // as on many graphics cards: new textures get old numbers
  TestScene scene("[]", "content");
  Window::Open(Output::Memory, 64, 36);
  for (const int red : {50, 100, 150}) {
    Texture& picture = Texture::Create({});
    picture.Write(std::array<std::uint8_t, 4>{std::uint8_t(red), 0, 0, 255});
    picture.Memory();
    EXPECT_EQ(PictureTest::Pixel(picture, 0, 0)[0], red);
    picture.Release();
  }
  unsetenv("force_gl_names_reuse");
}

// Runs in a process of its own: many drivers read their settings only once.
TEST(Window, AnOldOpenGlDrawsNothing) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  setenv("MESA_GL_VERSION_OVERRIDE", "2.1", 1);
  const auto look = [] {
    TestScene scene;
    EXPECT_EQ(Window::Open(Output::Memory, 64, 36), Output::None);
    EXPECT_THAT(scene.Log(), HasSubstr("OpenGL 3.3 is needed"));
    scene.Frames();
    EXPECT_EQ(Window::Picture(), "");
  };
  EXPECT_EXIT((look(), _exit(HasFailure())), testing::ExitedWithCode(0), "");
  unsetenv("MESA_GL_VERSION_OVERRIDE");
}

}  // namespace

}  // namespace engine
