#include "game/lobby/people/LobbyEmojiController.h"

#include "engine/animation/Animator.h"
#include "game/foundation/ControllersManager.h"
#include "game/lobby/people/LobbyPlayerController.h"

namespace game {
namespace {

constexpr auto Emoji = "Emoji";

}  // namespace

// Here and not in OnStart: a wave may arrive together with the character.
void LobbyEmojiController::OnCreate() { m_player = Object().Find<LobbyPlayerController>(); }

void LobbyEmojiController::OnStart() {
  m_player->StateEntered += {this, &LobbyEmojiController::OnStateEntered};
  if (m_player->IsCurrentPlayer()) ControllersManager::Instance().AddController(this);
}

void LobbyEmojiController::Emote(EmotionType emotion) {
  m_player->View()->Call<&LobbyEmojiController::AnimateEmotion>(To::All, emotion);
}

void LobbyEmojiController::ListCalls(Calls& calls) {
  calls.On<From::Controller, &LobbyEmojiController::AnimateEmotion>();
}

void LobbyEmojiController::AnimateEmotion(EmotionType emotion) {
  constexpr float Start = 0.01f;
  const Ref<Animator> animator = m_player->MainAnimator();
  animator->SetFloat(Emoji, static_cast<float>(emotion));
  if (emotion != EmotionType::None) animator->Play("Emojis", 0, Start);
}

void LobbyEmojiController::OnStateEntered(const StateInfo& state) {
  if (state.nameHash == NameHash("Idle")) m_player->MainAnimator()->SetFloat(Emoji, 0);
}

static const Registered<LobbyEmojiController> registered;

}  // namespace game
