#include "game/abilities/radar/RadarInstance.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/Claims.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/presentation/renderers/RenderersCollection.h"

namespace game {
namespace {

// For how long an ability marks a player at once, and how long one use may go on renewing that mark.
struct Marking {
  float seconds = 0;
  double useSeconds = 0.5;
};

Marking MarkingOf(const Ref<IGamePlayerController>& scout) {
  constexpr float BetweenScans = 2;
  if (const auto* radar = AbilityOf<RadarAbilityContainer>(scout))
    return {BetweenScans, radar->lifetime + BetweenScans};
  if (const auto* marker = AbilityOf<MarkerAbilityContainer>(scout)) return {marker->markLifetime};
  if (const auto* scanner = AbilityOf<ScanerAbilityContainer>(scout)) return {scanner->duration};
  return {};
}

}  // namespace

void RadarInstance::OnCreate() {
  m_player = Object().Find<IGamePlayerController>();
  // New renderers need the mark, too: a gun may be put away marked, and drawn long after the mark has ended.
  if (const auto renderers = Object().Find<RenderersCollection>())
    renderers->NewRendererRegistred += {this, &RadarInstance::UpdateRenderers};
}

bool RadarInstance::IsOpponent() const {
  const auto scene = FindController<IBattleSceneController>();
  const Ref<PlayerModel> me = scene ? scene->MyPlayer() : nullptr, other = m_player->CurrentPlayerModel();
  if (!me || !other || me == other || me->Controller->IsDead()) return false;
  return AreOpponents(*me, *other);
}

bool RadarInstance::SetVisibleRequest(float seconds) {
  if (!IsOpponent()) return false;
  m_player->View()->Call<&RadarInstance::SetVisibleRequestRPC>(To::Controller, Room::Current().Me().actor.number,
                                                               seconds);
  return true;
}

void RadarInstance::SetInvisibleRequest() {
  m_player->View()->Call<&RadarInstance::SetInvisibleRequestRPC>(To::Controller);
}

void RadarInstance::ListCalls(Calls& calls) {
  calls.On<From::Anybody, &RadarInstance::SetVisibleRequestRPC, &RadarInstance::SetInvisibleRequestRPC>();
}

void RadarInstance::SetVisibleRequestRPC(std::int32_t, float seconds, const Caller& caller) {
  const Ref<IGamePlayerController> scout = PlayerOf(caller.player);
  const Ref<PlayerModel> one = scout ? scout->CurrentPlayerModel() : nullptr, other = m_player->CurrentPlayerModel();
  const Marking marking = MarkingOf(scout);
  if (marking.seconds == 0 || !other || !AreOpponents(*one, *other) ||
      !AdmitUse(*scout, caller.time, marking.useSeconds))
    return;
  Mark(std::min(seconds, marking.seconds));
}

void RadarInstance::SetInvisibleRequestRPC(const Caller& caller) {
  if (AbilityOf<MarkerAbilityContainer>(PlayerOf(caller.player))) Mark(0);
}

void RadarInstance::Mark(float seconds) {
  const bool wasMarked = IsMarked();
  m_timeLeft = std::max(seconds, 0.0f);
  if (IsMarked() == wasMarked) return;
  UpdateRenderers();
  VisibilityStateChanged.Raise(IsMarked());
  if (m_player->IsEnemy()) Broadcaster::Raise(ScannableObjectStateChanged{*this});
}

void RadarInstance::OnFrame() {
  if (!IsMarked()) return;
  if (m_player->IsControlable()) Mark(m_player->IsDead() ? 0 : m_timeLeft - Clock::FrameTime());
  const bool isInSight = m_player->IsVisible(Layers::GetLayerMasks({"Shootable", "Level", "Water"}));
  if (std::exchange(m_isInSight, isInSight) != isInSight) UpdateRenderers();
}

void RadarInstance::UpdateRenderers() const {
  const auto renderers = Object().Find<RenderersCollection>();
  if (!renderers) return;
  for (const Ref<RendererManager>& renderer : renderers->Renderers())
    renderer->SetVisibleThroughWalls(IsMarked() && !m_isInSight && m_player->IsEnemy());
}

void RadarInstance::ReadState(ByteReader& from) {
  constexpr float Longest = 10;  // seconds; no ability marks for longer
  const bool isMarked = from.Get<bool>();
  if (!from.Ok() || isMarked == IsMarked() || !IsOpponent()) return;
  Mark(isMarked ? Longest : 0);  // counted down only if this client controls the player, as when a bot's host has left
}

static const Registered<RadarInstance> registered;

}  // namespace game
