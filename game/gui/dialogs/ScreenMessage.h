#pragma once
#include <optional>
#include <string_view>

#include "game/gui/GuiController.h"

namespace engine {
class Animator;
class Text;
}  // namespace engine

namespace game {

// A turning wheel, and a text that tells what the player waits for.
class ConnectionElement : public Component {
 public:
  void Show(bool show, std::string_view text);
  static void Fields(auto&& field) { field(Names<&ConnectionElement::m_label>); }

 private:
  Ref<engine::Text> m_label;
};

// One line of text. Its animator plays "show", "hide" and "quick_hide"; the last two end by calling Kill.
class MessageElement : public Component {
 public:
  void Init(std::string_view text, float seconds, std::optional<Color> = {});
  void Hide();
  void Kill() { Object().Destroy(); }

  static void Fields(auto&& field) {
    field(Names<&MessageElement::m_messageText, &MessageElement::m_animator, &MessageElement::Kill>);
  }

 private:
  Ref<engine::Text> m_messageText;
  Ref<engine::Animator> m_animator;
  bool m_isHiding = false;
};

// Lines of text that pass over everything, the newest pushing the older ones up. They are shown by IGuiManager:
// ShowAlert, ShowWarning, ShowMessage.
class ScreenMessage : public GuiController {
 public:
  void ShowAlert(std::string_view text) { ShowText(text); }
  void ShowWarning(std::string_view text, float delaySeconds = -1);
  void ShowMessage(std::string_view text);
  void ShowConnection(bool connecting, std::string_view text);  // each call with true needs one with false
  bool KeepsWaiting(const GuiControllerBase& view) const;       // whether ConnectionElement shows and covers the view

  void Dispose() override;

  static void Fields(auto&& field) {
    GuiController::Fields(field);
    field(Names<&ScreenMessage::m_maxMessages, &ScreenMessage::m_messageElemPrefab, &ScreenMessage::m_layoutRoot,
                &ScreenMessage::m_showInfoDuration, &ScreenMessage::m_slideUpDuration,
                &ScreenMessage::m_defaultMessagesPosition, &ScreenMessage::m_connectionElement>);
  }

 private:
  void ShowText(std::string_view text, std::optional<Color> = {});
  void HideOldest();
  Routine SlideMessagesUp(Vec2 from);

  int m_maxMessages = 5;
  Ref<SceneObject> m_messageElemPrefab;
  Ref<engine::UiRect> m_layoutRoot;
  float m_showInfoDuration = 3, m_slideUpDuration = 0.25f;
  Vec2 m_defaultMessagesPosition{0, 440};
  Ref<ConnectionElement> m_connectionElement;
  int m_retainCount = 0;
  RoutineHandle m_slideMessagesUp;
};

// A message that stands for a while and fades.
class Lightbox : public Component {
 public:
  void ShowMessage(std::string_view message);
  static void Fields(auto&& field) { field(Names<&Lightbox::m_label, &Lightbox::m_time>); }

 private:
  Routine FadeOut();

  Ref<engine::Text> m_label;
  float m_time = 2;
  RoutineHandle m_fade;
};

}  // namespace game
