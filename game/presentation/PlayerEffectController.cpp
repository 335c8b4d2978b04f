/*
 * Shows and stops the visual effects of one character, either on this client alone or through
 * calls on the character's network object; both ways end in the same private handlers. These find
 * the model by its type in a list that is gathered when the player is initialized, so a request
 * for a type that isn't in the list does nothing. Either death event stops the whole list, and
 * footsteps start the dust.
 */
#include <algorithm>

#include "engine/net/Calls.h"
#include "engine/net/NetObject.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerComponent.h"
#include "game/presentation/AnimatorEvents.h"
#include "game/presentation/IPlayerEffectController.h"

namespace game {

class PlayerEffectController final : public PlayerComponent, public IPlayerEffectController, public NetCalls {
 public:
  void ShowEffect(EffectType type, EffectShowMode mode) override {
    if (mode == EffectShowMode::Myself) return ShowEffectRPC(type);
    Controller()->View()->Call<&PlayerEffectController::ShowEffectRPC>(
        mode == EffectShowMode::All ? To::All : To::Others, type);
  }
  // Takes no mode: the stop goes to everyone, also to clients on which the effect was never shown.
  void StopEffect(EffectType type) override {
    Controller()->View()->Call<&PlayerEffectController::StopEffectRPC>(To::All, type);
  }

  Ref<PlayerEffectModel> GetEffect(EffectType type) const override {
    // The first match wins, so a second model of the same type is reached by StopAll alone.
    const auto found =
        std::ranges::find_if(m_effects, [type](const auto& effect) { return effect && effect->Type() == type; });
    return found == m_effects.end() ? nullptr : *found;
  }

  void OnPlayerInitialized() override {
    m_effects = Object().FindAllInChildren<PlayerEffectModel>(Which::All);
    if (auto* player = dynamic_cast<IGamePlayerController*>(Controller().Get())) {
      for (auto* death : {&player->LocalPlayerKilledSomebody, &player->PlayerWasKilled})
        *death += {this, &PlayerEffectController::StopAll};
    }
    // Leaves before the footstep subscription, so whatever every character needs must stand above
    // this line.
    if (Controller()->IsControlable() && !m_ShowDustOnSelfPlayer) return;
    if (const Ref<PlayerAnimationEventsController> steps = Controller()->AnimationEventsController())
      steps->FootStep += {this, &PlayerEffectController::DustByStep};
  }
  void OnPlayerUnInitialized() override {
    if (const Ref<PlayerAnimationEventsController> steps = Controller()->AnimationEventsController())
      steps->FootStep -= {this, &PlayerEffectController::DustByStep};
  }

  void ListCalls(Calls& calls) override {
    calls.On<From::Controller, &PlayerEffectController::ShowEffectRPC, &PlayerEffectController::StopEffectRPC>();
  }
  static void Fields(auto&& field) {
    PlayerComponent::Fields(field);
    field(Names<&PlayerEffectController::m_ShowDustOnSelfPlayer>);
  }

 private:
  void ShowEffectRPC(EffectType type) {
    if (const Ref<PlayerEffectModel> effect = GetEffect(type)) effect->Play();
  }
  void StopEffectRPC(EffectType type) {
    if (const Ref<PlayerEffectModel> effect = GetEffect(type)) effect->Stop();
  }
  void StopAll() {
    for (const Ref<PlayerEffectModel>& effect : m_effects)
      if (effect) effect->Stop();
  }
  // The lowest bit picks the side: leg 0 or 2 gives DustLeft, 1 or 3 DustRight. It skips
  // ShowEffect, so steps send nothing.
  void DustByStep(int leg) { ShowEffectRPC((leg & 1) == 0 ? EffectType::DustLeft : EffectType::DustRight); }

  bool m_ShowDustOnSelfPlayer = false;  // true: dust also for the local player, and for bots that this client moves
  std::vector<Ref<PlayerEffectModel>> m_effects;
};

static const Registered<PlayerEffectController> registered;

}  // namespace game
