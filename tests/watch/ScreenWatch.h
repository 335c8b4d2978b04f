#pragma once
#include <algorithm>
#include <cctype>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Overlaps.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "engine/ui/drawing/DrawingBuilder.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/TheGame.h"
#include "game/gui/GuiController.h"
#include "game/gui/Modal.h"
#include "game/gui/widgets/tooltips/ButtonHelpTooltip.h"
#include "game/hud/BattleScreen.h"
#include "game/hud/death/PanelDeathScreen.h"
#include "game/hud/layout/ElementDataCollection.h"
#include "game/hud/score/TableScoreController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: one thing at a time is on the screen, all of it can be read and pressed, and nothing stays that belongs to
// what has gone.
class ScreenWatch final : public Watch {
 public:
  ScreenWatch() {
    Scenes::Loaded() += By(this, [this](const Scene&, LoadMode mode) {
      if (mode == LoadMode::Single) m_before.insert(m_before.end(), m_open.begin(), m_open.end());
    });
  }

 private:
  using Views = std::vector<Ref<GuiController>>;

  void Look() override {
    std::erase_if(m_before, [](const auto& view) { return !view || !view->Object().IsActive(); });
    if (ConnectionSceneCanvas::Current()) return;
    WatchOverlaps();
    WatchButtons();
    WatchTexts();
    if (TheGame::ioc().containClass<IGuiManager>()) WatchViews();
  }

  template <class... Args> void Add(const char* format, const Args&... args) {
    constexpr double Patience = 0.8;  // seconds
    Tell(Patience, format, args...);
  }

  static Views OpenViews() {
    return TheGame::ioc().containClass<IGuiManager>() ? Gui().GetAll<GuiController>() : Views();
  }

  // "StaticCanvas/LobbyScreen/profile/name" is of "LobbyScreen".
  static std::string ViewOf(std::string_view path) {
    const std::size_t from = path.find('/') + 1;
    return std::string(path.substr(from, path.find('/', from) - from));
  }

  void WatchOverlaps() {
    // Marks of people and places move, and may pass below other things.
    constexpr std::string_view Marks = "BattleScreen/_screenCanvas/marks/";
    for (const UiOverlap& overlap : engine::FindOverlaps()) {
      const std::string above = overlap.above->Object().Path(), below = overlap.below->Object().Path();
      if (!overlap.areTexts && below.find(Marks) != below.npos) continue;
      if (overlap.above->Object().FindInParents<Dropdown>()) continue;  // an open list may cover others
      const auto isPlacedByPlayer = [](const Graphic& part) {
        return part.Object().FindInParents<ConfigurableElement>();
      };
      if (isPlacedByPlayer(*overlap.above) && isPlacedByPlayer(*overlap.below)) continue;
      const std::string front = ViewOf(above), back = ViewOf(below);
      front == back ? Add("{0} lies over {1}", above, below) : Add("one reads {1} under {0}", front, back);
    }
  }

  // Buttons don't reach over the screen's edge, unless a list cuts them off, or they fill the screen and can be pressed
  // anywhere.
  void WatchButtons() {
    constexpr float Rounding = 2;  // pixels
    const Rect& safe = Device::Current().safeArea;
    const Vec2 screen(Device::Current().screenWidth, Device::Current().screenHeight);
    for (const TouchArea& area : DrawingBuilder::Current().TouchAreas()) {
      const Ref<SceneObject> button = area.graphic ? NearestWith<PointerClick>(area.graphic->Object()) : nullptr;
      if (!button || !button->Find<Widget>() || area.clip) continue;
      const Vec2 low = area.toScreen(area.area.min), high = area.toScreen(area.area.min + area.area.size);
      const Vec2 out = glm::max(safe.min - low, high - safe.min - safe.size);
      const bool isWhole = glm::all(glm::greaterThan(high - low, screen * 0.9f));  // fills the screen, or soon will
      const bool isHidden = glm::any(glm::greaterThan(low, screen)) || glm::any(glm::lessThan(high, Vec2(0)));
      if (std::max(out.x, out.y) > Rounding && !isWhole && !isHidden)
        Add("{0} reaches over the screen's edge", button->Path());
    }
  }

  void WatchTexts() {
    constexpr double Read = 12;         // seconds that a message may stay before one's eyes
    constexpr float Smallest = 0.013f;  // of the screen's height
    const auto room = FindController<IBattleSceneController>();
    const bool isAlone = !room || room->OtherPlayerModels().empty();  // then a text may say that others are awaited
    const bool plays = LivingMe() && !isAlone && Input::Current().cursorLocked && IsBattleRunning();
    for (const Drawn& drawn : DrawingBuilder::Current().AllDrawn()) {
      if (drawn.graphic && drawn.graphic->Object().name == "KeyMark" && Input::Current().cursorLocked)
        Add("the mark of what Enter presses stays while one plays");
      const auto* text = dynamic_cast<const Text*>(drawn.graphic.Get());
      if (!text || text->text.empty()) continue;
      if (plays && IsBeforeEyes(*text))
        Tell(Read, "{0} stays before one's eyes with \"{1}\"", text->Object().Path(), text->text);
      const float size = SizeOf(drawn);
      if (size > 0 && size < Smallest && !IsForGoodEyes(*text) && !IsForDevelopers(*text))
        Add("{0} writes \"{1}\" too small to be read", text->Object().Path(), text->text);
      const bool isShort = !text->wrap && text->minFontSize == 0;  // needs no room: its rectangle may be a point
      if (!isShort && !text->Fits() && !IsInConsole(*text))
        Add("{0} has no room for \"{1}\"", text->Object().Path(), text->text);
      if (IsRaw(text->text) && !IsTyped(*text) && !IsForDevelopers(*text))
        Add("{0} shows \"{1}\"", text->Object().Path(), text->text);
    }
  }
  // Names of people far away may be small.
  static bool IsForGoodEyes(const Text& text) { return text.Object().Path().find("/marks/") != std::string::npos; }
  static bool IsForDevelopers(const Text& text) {
    return IsInConsole(text) || text.Object().Path().find("/SettingsScreen/") != std::string::npos;
  }
  static bool IsInConsole(const Text& text) {  // there a text may be longer than its place
    return text.Object().Path().find("/ConsoleView/") != std::string::npos;
  }
  // The height of the text's largest letter, as a share of the screen's height. 0: it has a single sign, like a dash.
  static float SizeOf(const Drawn& drawn) {
    constexpr std::size_t OneSign = 6;  // vertices
    const std::vector<Drawn>& all = DrawingBuilder::Current().AllDrawn();
    const UiMesh& vertices = UiDrawings::Current().overlay.vertices;
    const std::size_t next = static_cast<std::size_t>(&drawn - all.data()) + 1;
    const std::size_t end = next < all.size() ? all[next].first : vertices.size();
    float size = 0;
    for (std::size_t i = drawn.first; i < end && end > drawn.first + OneSign; i += 3) {  // triangles
      const auto [low, high] =
          std::minmax({vertices[i].position.y, vertices[i + 1].position.y, vertices[i + 2].position.y});
      size = std::max(size, high - low);
    }
    return size / static_cast<float>(Device::Current().screenHeight);
  }
  // Whether the text is around the crosshair. Marks of people and places may move there, and whoever aims sees their
  // rounds there.
  static bool IsBeforeEyes(const Text& text) {
    const std::string path = text.Object().Path();
    const Vec2 screen(Device::Current().screenWidth, Device::Current().screenHeight);
    const Vec2 place = MiddleOf(text.Object()) / screen;
    return std::abs(place.x - 0.5f) < 0.1f && place.y > 0.25f && place.y < 0.8f && path.find("/marks/") == path.npos &&
           path.find("/aimAmmo/") == path.npos;
  }
  // Whether a player has typed the text: a name may look like anything.
  static bool IsTyped(const Text& text) {
    if (text.Object().FindInParents<InputField>() || !TheGame::ioc().containClass<IGameModel>()) return true;
    const std::string& name = Profile().Name();
    return !name.empty() && text.text.find(name) != std::string::npos;
  }
  static bool IsRaw(const std::string& text) {
    const auto is = [&](std::size_t at, auto kind) {
      return at < text.size() && kind(static_cast<unsigned char>(text[at]));
    };
    if (is(0, isalpha) && text[1] == ':' && is(2, isdigit)) return true;  // "s:100"
    for (const std::string_view none : {"nan", "-nan", "inf", "-inf"}) {
      if (text.starts_with(none) && !is(none.size(), isalpha)) return true;
    }
    const std::size_t brace = text.find('{');
    const bool isOpen = brace != text.npos && text.find('}', brace) != text.npos;
    return (isOpen || text.find('_') != text.npos) && (isOpen || Locale::ContainsKey(text));
  }

  void WatchViews() {
    m_open = OpenViews();
    for (const Ref<GuiController>& view : m_before) {
      if (view->DisplayMode() != DisplayMode::Persistent) Add("{0} is left over from the last scene", NameOf(*view));
    }
    if (!Gui().ModalWindowOpened()) {
      const Ref<GuiControllerBase> screen = Gui().GetStackLast(DisplayMode::Screen);
      if (screen && screen->IsHidden()) Add("{0} doesn't come back", NameOf(*screen));
      if (Scenes::Find<Modal>()) Add("the backdrop of a dialog stays without it");
    }
    if (LivingMe()) WatchViewsOverBattle();
    WatchScoreKey();
    WatchBubbles();
  }
  void WatchViewsOverBattle() {
    if (Gui().TryGet<PanelDeathScreen>()) Add("the screen of one's death stays");
    if (Gui().ModalWindowOpened() || !Gui().TryGet<BattleScreen>()) return;
    for (const Ref<GuiController>& view : m_open) {
      const bool isTable = dynamic_cast<TableScoreController*>(view.Get());
      if (!isTable && view->DisplayMode() == DisplayMode::Persistent && HasButtons(*view))
        Add("{0} lies over the battle", NameOf(*view));
    }
  }
  void WatchScoreKey() {
    const auto isMenu = [](const Ref<GuiController>& view) {
      return IsDialog(view->DisplayMode()) && NameOf(*view) != "PanelDeathScreen";
    };
    const bool isInBattle = Gui().TryGet<BattleScreen>() && std::ranges::none_of(m_open, isMenu);
    const bool isHeld = Input::Current().Held(KeyCode::Tab);
    m_asksForScore = isInBattle && !Gui().TryGet<TableScoreController>() && (!isHeld || m_asksForScore);
    if (isHeld && m_asksForScore) Add("whoever holds Tab sees no score");
  }
  void WatchBubbles() {
    const auto helps = Scenes::FindAll<ButtonHelpTooltip>();
    for (const Ref<HelpTooltip>& bubble : Scenes::FindAll<HelpTooltip>()) {
      if (std::ranges::none_of(helps, [&](const auto& help) { return help->ToolTip() == bubble; }))
        Add("a bubble explains what isn't there");
    }
  }
  static bool HasButtons(const GuiController& view) {
    return std::ranges::any_of(view.Object().FindAllInChildren<Widget>(),
                               [](const Ref<Widget>& widget) { return engine::CanTap(widget->Object()); });
  }

  bool m_asksForScore = false;  // in a battle, and the score table hasn't been open since Tab was last up
  Views m_open;                 // views open at the last look
  Views m_before;               // views that earlier scenes left open
};

}  // namespace game
