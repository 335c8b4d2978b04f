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

// The limits for an ability that marks players.
struct Marking {
  float seconds = 0;        // no mark lasts longer; 0: the ability marks nobody
  double useSeconds = 0.5;  // how long one use lasts: meanwhile it may mark any number of players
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
  // A mark may begin or end while a gun is put away. So the gun's renderers are updated when the gun returns.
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
  // The state doesn't say how long the mark lasts: a later state ends it. `Longest` only matters if this client becomes
  // the master of a marked bot, and so has to count the time down itself.
  Mark(isMarked ? Longest : 0);
}

static const Registered<RadarInstance> registered;

}  // namespace game
