#include "game/lobby/people/LobbyPlayerController.h"

#include "engine/audio/Sounds.h"
#include "engine/core/Engine.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/lobby/ILobbySceneController.h"
#include "game/lobby/camera/LobbyCameraController.h"
#include "game/lobby/interaction/InteractableObject.h"
#include "game/lobby/people/FloatingNickname.h"
#include "game/lobby/people/LobbyPlayerMover.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/player/Claims.h"
#include "game/presentation/AnimatorEvents.h"
#include "game/presentation/IKAimController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/rendering/GraphicsManager.h"
#include "game/session/room/RoomEvents.h"

namespace game {
namespace {

Ref<ILobbySceneController> Lobby() { return FindController<ILobbySceneController>(); }

}  // namespace

Ref<NetObject> LobbyPlayerController::View() const { return Object().Find<NetObject>(); }

Ref<RoomPlayer> LobbyPlayerController::Owner() const { return Room::Current().Player(View()->Owner()); }

bool LobbyPlayerController::IsCurrentPlayer() const { return View()->Owner() == Room::Current().Me().actor; }

std::string LobbyPlayerController::NickName() const {
  const Ref<RoomPlayer> owner = Owner();
  return owner ? ShownName(owner->name) : "";
}

Ref<LobbyPlayerMover> LobbyPlayerController::Mover() const { return Object().Find<LobbyPlayerMover>(); }

Ref<RuntimePlayerSkinController> LobbyPlayerController::SkinController() const {
  return Object().Find<RuntimePlayerSkinController>();
}

Ref<Animator> LobbyPlayerController::MainAnimator() const { return Mover()->MainAnimator(); }

Ref<SceneObject> LobbyPlayerController::HeadPoint() const { return SkinController()->HeadPoint(); }

void LobbyPlayerController::OnStart() { StartRoutine(SetUp()); }

Routine LobbyPlayerController::SetUp() {
  const Ref<RoomPlayer> owner = Owner();
  if (!owner) co_return;  // the player has left already, and this copy ends, too
  Object().name = Format("{0} player: ID: {1} USER ID: {2} NAME: {3}", IsCurrentPlayer() ? "Local" : "Remote",
                         owner->actor.number, owner->userId, owner->name);
  if (IsCurrentPlayer()) {
    PrepareLocal();
  } else {
    co_await PrepareRemote();
    if (Object().IsEnding()) co_return;
  }
  BuildModel();
  co_await PlayerComponent::InitializeAll(Object());
  co_await frames(2);
  Announce();
}

Routine LobbyPlayerController::PrepareRemote() {
  for (const Ref<LobbyPlayerController>& other : Scenes::FindAll<LobbyPlayerController>()) {
    if (other->View()->Owner() != View()->Owner() || other->View()->netId >= View()->netId) continue;
    CinderLog::LogWarning("A player has more than one character here: only the first counts");
    Object().Destroy();
    co_return;
  }
  m_interactableObject->SetPlayer(Owner());
  if (const auto ear = Object().Find<AudioListener>()) ear->Destroy();
  while (!(m_nickname = FloatingNickname::Reserve())) co_await nextFrame();
  m_nickname->Initialize(*this);
}

void LobbyPlayerController::PrepareLocal() {
  ControllersManager::Instance().AddController(this);
  m_interactableObject->Object().SetActive(false);
  PlayerState& profile = Profile();
  profile.OnAvatarChanged += {this, &LobbyPlayerController::ChangeAvatar};
  ChangeAvatar(profile.AvatarIndex());
}

void LobbyPlayerController::BuildModel() {
  const Ref<LobbyCameraController> camera = LobbyCameraController::Current();
  m_model = std::make_unique<PlayerModel>();
  m_model->IsPlayer = m_model->IsLocal = IsCurrentPlayer();
  m_model->PlayerTransform = Object();
  m_model->PhotonView = View();
  m_model->LobbyController = *this;
  m_model->Nickname = m_nickname;
  m_model->ShadowData = m_shadowData;
  m_model->MainCamera = camera ? camera->Object().Find<Camera>() : nullptr;
  Lobby()->AddNewPlayer(*m_model);
}

void LobbyPlayerController::Announce() {
  TrySetInited();
  if (IsControlable()) Broadcaster::Raise(LobbyPlayerInstantiated{*this});
  for (const Ref<AnimatorStateEvent>& states : Object().FindAllInChildren<AnimatorStateEvent>()) {
    states->StateEntered += {this, [this](const StateInfo& state) { StateEntered.Raise(state); }};
  }
  if (IsCurrentPlayer()) Lobby()->RespawnPlayer(*m_model);
}

void LobbyPlayerController::OnNetCreated(const NetValues& data) {
  const Bytes* bytes = data.empty() ? nullptr : std::get_if<Bytes>(&data.front());
  const auto creation = bytes ? PlayerCreationData::Deserialize(*bytes) : std::nullopt;
  if (!creation) return CinderLog::LogWarning("Unable to deserialize creation data");
  Instantiated.Raise(*creation);
}

void LobbyPlayerController::ListCalls(Calls& calls) { calls.On<From::Controller, &LobbyPlayerController::SetAvatar>(); }

void LobbyPlayerController::ChangeAvatar(int index) {
  View()->Call<&LobbyPlayerController::SetAvatar>(To::OthersKept, static_cast<std::int16_t>(index));
}

void LobbyPlayerController::SetAvatar(std::int16_t index) { StartRoutine(ShowAvatar(index)); }

Routine LobbyPlayerController::ShowAvatar(int index) {
  co_await until([this] { return bool(m_nickname); });
  m_nickname->SetAvatar(index);
  m_interactableObject->SetIcon(m_nickname->Avatar());
}

void LobbyPlayerController::SetVisible(bool visible) {
  if (std::exchange(m_isVisible, visible) == visible) return;
  if (!visible) SetRenderersOpaque(false);
  m_fade.Stop();
  m_fade = StartRoutine(Fade(visible ? 1 : 0));
}

Routine LobbyPlayerController::Fade(float to) {
  constexpr float PerSecond = 2;
  while (!Approximately(m_alpha, to)) {
    m_alpha = MoveTowards(m_alpha, to, PerSecond * Clock::FrameTime());
    SkinController()->ForAllThirdPersonRenderersDo([this](Renderer& renderer) {
      for (const Ref<Material>& material : renderer.Materials()) material->Set("_Alpha", m_alpha);
    });
    co_await nextFrame();
  }
  if (to == 1) SetRenderersOpaque(true);
}

void LobbyPlayerController::SetRenderersOpaque(bool opaque) {
  SkinController()->ForAllThirdPersonRenderersDo([&](Renderer& renderer) {
    for (const Ref<Material>& material : renderer.Materials()) GraphicsManager::SetTransparent(*material, !opaque);
  });
}

void LobbyPlayerController::OnDestroy() {
  if (m_nickname) m_nickname->Recycle();
  if (const Ref<ILobbySceneController> lobby = Lobby(); lobby && m_model) lobby->RemovePlayer(*m_model);
  SetUnInited();
}

static const Registered<LobbyPlayerController> registered;

}  // namespace game
