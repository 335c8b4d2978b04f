#pragma once
#include <deque>
#include <string>

#include "engine/core/Engine.h"
#include "engine/core/Scene.h"
#include "engine/input/Input.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/IGuiManager.h"
#include "game/player/PlayerEvents.h"

namespace game {

// For tests: the last keys, buttons and touches, and the scenes, screens and deaths that came between them.
class Deeds : public Tracked {
 public:
  Deeds() {
    Scenes::Loaded() += {this, [this](const Scene& scene, LoadMode) { Add("scene " + scene.name); }};
    Broadcaster::On<BattleStarted>() += {this, [this] { Add("the battle begins"); }};
    Broadcaster::On<LocalPlayerBecomesDead>() += By(this, [this](const LocalPlayerBecomesDead& death) {
      Add(death.kill.VictimName + " dies by " + death.kill.KillerName);
    });
  }

  void Watch() {  // each frame
    const Input& input = Input::Current();
    for (int key = 0; key <= int(KeyCode::LeftShift); ++key) {
      if (input.WentDown(KeyCode{key}))
        Add("key " + (key > ' ' && key < 127 ? std::string(1, char(key)) : Format("{0}", key)));
    }
    constexpr const char* Buttons[] = {"left button", "right button", "wheel"};
    for (int button = 0; button < 3; ++button) {
      if (input.WentDown(MouseButton{button})) Add(Buttons[button]);
      if (input.WentUp(MouseButton{button})) Add(std::string(Buttons[button]) + " up");
    }
    for (const Touch& touch : input.Touches()) {
      if (touch.phase == TouchPhase::Began)
        Add(Format("finger at {0} {1}", int(touch.position.x), int(touch.position.y)));
    }
    if (const std::string screen = Screen(); screen != m_screen) Add((m_screen = screen) + " opens");
  }

  // The last deeds and how long ago each was: "key e 0.4 s, right button up 0.1 s ago".
  std::string Last() const {
    std::string told;
    for (const auto& [when, what] : m_last) told += Format("{0} {1:F1} s, ", what, Clock::RealNow() - when);
    return told.empty() ? "nothing" : told.substr(0, told.size() - 2) + " ago";
  }

 private:
  static std::string Screen() {
    IIoC& services = TheGame::ioc();
    return services.containClass<IGuiManager>() ? services.getClass<IGuiManager>()->LastOpenedGui() : "";
  }
  void Add(std::string what) {
    constexpr std::size_t Most = 8;
    m_last.emplace_back(Clock::RealNow(), std::move(what));
    if (m_last.size() > Most) m_last.pop_front();
  }

  std::deque<std::pair<double, std::string>> m_last;
  std::string m_screen;
};

}  // namespace game
