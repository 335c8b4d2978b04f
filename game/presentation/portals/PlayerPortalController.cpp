#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/meta/PlayerModel.h"
#include "game/player/IGamePlayerController.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/outline/PlayerOutlineController.h"
#include "game/presentation/portals/PortalContainers.h"
#include "game/presentation/portals/PortalController.h"
#include "game/presentation/ragdoll/RagdollController.h"
#include "game/presentation/ragdoll/RagdollPool.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/presentation/renderers/RenderersCollection.h"

namespace game {
namespace {

constexpr float Gone = 1.2f;  // value of "_Dissolve" at which nothing of a body is left

StrokesData Between(const StrokesData& from, const StrokesData& to, float t) {
  return {Lerp(from._StrokesColor, to._StrokesColor, t),
          Lerp(from._strokesNearPlane, to._strokesNearPlane, t),
          Lerp(from._strokesFarPlane, to._strokesFarPlane, t),
          Lerp(from._strokesScale, to._strokesScale, t),
          Lerp(from._strokesScrollSpeed, to._strokesScrollSpeed, t),
          Lerp(from._strokesFresnel, to._strokesFresnel, t)};
}

void SetStrokesData(RenderersCollection& body, const StrokesData& data) {
  static const ShaderName color = "_StrokesColor", near = "_StrokesNearPlane", far = "_StrokesFarPlane",
                          params = "_StrokesParams";
  constexpr float Covered = 0.625f;
  body.SetColor(color, data._StrokesColor);
  body.SetFloat(near, data._strokesNearPlane);
  body.SetFloat(far, data._strokesFarPlane);
  body.SetVector(params, {data._strokesScale, data._strokesScrollSpeed, data._strokesFresnel, Covered});
}

void SetDissolveData(Material& cover, Color color, float dissolve) {
  static const ShaderName colorName = "_Color", dissolveName = "_Dissolve";
  cover.Set(colorName, color);
  cover.Set(dissolveName, dissolve);
}

// Calls `show` in each frame, with the part of the time that has passed.
template <class Show> Routine Play(float length, Show show) {
  for (float passed = 0; passed < length; passed += Clock::FrameTime()) {
    show(passed / length);
    co_await nextFrame();
  }
}

}  // namespace

// Opens a portal below a player who has died and, unless it is the local player, another one where the next life
// begins. Friends' portals are blue, enemies' red.
class PlayerPortalController final : public BaseGameObject {
 public:
  void OnStart() override {
    const Ref<PortalController> portals[] = {m_portalBlueDeathPrefab, m_portalRedDeathPrefab, m_portalBlueRespawnPrefab,
                                             m_portalRedRespawnPrefab};
    if (std::ranges::any_of(portals, [](const auto& portal) { return !portal; })) return;
    m_playerController = Object().Find<IGamePlayerController>();
    m_playerController->LocalPlayerKilledSomebody += {this, &PlayerPortalController::OnDeath};
    m_playerController->LocalPlayerBecomesDead += {this, &PlayerPortalController::OnDeath};
    m_playerController->PlayerWasKilled += {this, &PlayerPortalController::OnDeath};
    m_playerController->LocalPlayerRespawned += {this, &PlayerPortalController::OnRespawn};
    m_playerController->RemotePlayerRespawned += {this, &PlayerPortalController::OnRespawn};
    m_playerController->InvisibilityChanged += {this, &PlayerPortalController::AppearAtOnce};
    constexpr int AtOnce = 4;
    for (const Ref<PortalController>& portal : portals) ObjectPool::CreatePool(portal->Object(), AtOnce);
  }

  static void Fields(auto&& field) {
    using T = PlayerPortalController;
    field(Names<&T::m_preset, &T::m_respawnPreset, &T::m_portalBlueDeathPrefab, &T::m_portalRedDeathPrefab,
                &T::m_portalBlueRespawnPrefab, &T::m_portalRedRespawnPrefab>);
  }

 private:
  void OnDeath() {
    if (std::exchange(m_deathPortalOpened, true)) return;
    const Ref<PortalController> portal =
        m_playerController->IsEnemy() ? m_portalRedDeathPrefab : m_portalBlueDeathPrefab;
    ObjectPool::Spawn(*portal).Init([player = m_playerController]() -> Ref<SceneObject> {
      const auto ragdoll = player ? RagdollPool::Instance().GetSpawnedRagdollBy(*player) : nullptr;
      return ragdoll ? ragdoll->Info()->pelvisPoint : nullptr;
    });
    OnNextFrame([this] { Dissolve(); });  // the ragdoll may be laid down only later in this frame
  }

  void OnRespawn() {
    m_deathPortalOpened = false;
    m_dissolveAnimation.Stop();
    if (m_dyingBody) Reset(*m_dyingBody, *m_preset);
    if (m_playerController->IsCurrentPlayer() || !m_playerController->IsInitialized()) return;
    const Ref<PortalController> portal =
        m_playerController->IsEnemy() ? m_portalRedRespawnPrefab : m_portalBlueRespawnPrefab;
    ObjectPool::Spawn(*portal).Init([player = m_playerController]() -> Ref<SceneObject> {
      const auto character = player ? player->CharacterInfo() : nullptr;
      return character ? character->pelvisPoint : nullptr;
    });
    m_appearance.Stop();
    if (const auto body = Object().Find<RenderersCollection>()) m_appearance = StartRoutine(Appear(body));
  }

  // Breaks off the respawn effect when the player becomes invisible: its last steps would give the player away.
  void AppearAtOnce() {
    if (!m_appearance.IsRunning()) return;
    m_appearance.Stop();
    Reset(*Object().Find<RenderersCollection>(), *m_respawnPreset);
  }

  void Dissolve() {
    const Ref<RagdollController> ragdoll = RagdollPool::Instance().GetSpawnedRagdollBy(*m_playerController);
    if (!ragdoll) return;
    m_dyingBody = ragdoll->Object().Find<RenderersCollection>();
    m_dissolveAnimation = StartRoutine(Disappear(m_dyingBody));
  }

  Routine Disappear(Ref<RenderersCollection> body) {
    co_await seconds(m_preset->_delay);
    const auto& team = Side(*m_preset);
    for (const Ref<RendererManager>& renderer : body->Renderers()) renderer->EnableKeyword("_STROKES_ON");
    co_await Play(m_preset->_time, [this, body, &team](float t) {
      SetStrokesData(*body, Between(team._start, team._end, m_preset->_curve.At(t)));
    });
    const Ref<Material> cover = body->ChangeMaterials(m_preset->_dissolveMaterial);
    co_await Play(m_preset->_dissolveTime, [this, cover, &team](float t) {
      SetDissolveData(*cover, team._end._StrokesColor, m_preset->_dissolveCurve.At(t));
    });
    SetDissolveData(*cover, team._end._StrokesColor, Gone);
    if (const auto ragdoll = body->Object().Find<RagdollController>())
      ragdoll->SetActiveRagdoll(false);  // nobody sees it any more, so it needn't move
  }

  Routine Appear(Ref<RenderersCollection> body) {
    const auto& team = Side(*m_respawnPreset);
    const Ref<Material> cover = body->ChangeMaterials(m_respawnPreset->_dissolveMaterial);
    SetDissolveData(*cover, team._start._StrokesColor, Gone);
    co_await seconds(m_respawnPreset->_delay);
    co_await Play(m_respawnPreset->_dissolveTime, [this, cover, &team](float t) {
      SetDissolveData(*cover, team._end._StrokesColor, m_respawnPreset->_dissolveCurve.At(t));
    });
    body->SetDefaultMaterials();
    co_await Play(m_preset->_time, [this, body, &team](float t) {
      SetStrokesData(*body, Between(team._start, team._end, m_respawnPreset->_curve.At(t)));
    });
    Reset(*body, *m_respawnPreset);
  }

  void Reset(RenderersCollection& body, const PlayerPortalContainer& preset) const {
    const bool isBlue = m_playerController->CurrentPlayerModel()->Team == Team::blue;
    body.SetDefaultMaterials();
    SetStrokesData(body, (isBlue ? preset._blueTeam : preset._redTeam)._default);
    if (const auto outline = Object().Find<PlayerOutlineController>()) outline->TryUpdateCurrentState();
  }

  const PlayerPortalContainer::PlayerPortalTeam& Side(const PlayerPortalContainer& preset) const {
    return m_playerController->IsEnemy() ? preset._redTeam : preset._blueTeam;
  }

  Ref<PlayerPortalContainer> m_preset, m_respawnPreset;
  Ref<PortalController> m_portalBlueDeathPrefab, m_portalRedDeathPrefab;
  Ref<PortalController> m_portalBlueRespawnPrefab, m_portalRedRespawnPrefab;
  Ref<IGamePlayerController> m_playerController;
  Ref<RenderersCollection> m_dyingBody;
  RoutineHandle m_dissolveAnimation, m_appearance;
  bool m_deathPortalOpened = false;  // in this life
};

static const Registered<PlayerPortalContainer> playerPortalContainer;
static const Registered<PortalContainer> portalContainer;
static const Registered<PlayerPortalController> playerPortalController;

}  // namespace game
