#include "game/gui/Canvases.h"

#include <algorithm>
#include <ranges>

#include "engine/animation/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/events/StartEvents.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/IGuiManager.h"
#include "game/gui/Presenters.h"

namespace game {
namespace {

bool IsOpeningOrClosing(const Animator& animator) {
  static const int open = NameHash("Open"), close = NameHash("Close");
  const StateInfo state = animator.State();
  return !state.loops && (state.nameHash == open || state.nameHash == close) && state.time > 0 && state.time < 1;
}

}  // namespace

void CanvasBase::OnCreate() {
  if (Object().Find<CanvasScaler>()) return Scenes::KeepForever(Object());
  CinderLog::LogError("No CanvasScaler found");
}

Ref<engine::Canvas> CanvasBase::CanvasObject() const { return Object().Find<engine::Canvas>(); }

Ref<UiRect> CanvasBase::CanvasRectTransform() const { return RectOf(Object()); }

Rect CanvasBase::CanvasRect() const { return CanvasRectTransform()->Area(); }

Vec2 CanvasBase::LowerLeftOf(const UiRect& elsewhere) const {
  return Vec2(elsewhere.WorldCorners()[0]) / CanvasObject()->PixelRect().size * CanvasRect().size;
}

Vec2 CanvasBase::ReferenceResolution() const { return Object().Find<CanvasScaler>()->referenceResolution; }

void StaticCanvas::OnCreate() {
  Broadcaster::On<PlayerInitedByServer>() += {this, &StaticCanvas::OnPlayerInitedByServer};
  Broadcaster::On<LoadingQueueFinished>() += {this, &StaticCanvas::OnLoadingFinished};
  SingleCanvas::OnCreate();
}

void StaticCanvas::OnPlayerInitedByServer() { TheGame::ioc().getClass<IGuiManager>(); }

// Creating these presenters is enough: they open their views by themselves.
void StaticCanvas::OnLoadingFinished() {
  TheGame::ioc().getClass<IMatchPendingScreenPresenter>();
  TheGame::ioc().getClass<INewWeaponOpenedDialogPresenter>();
}

void StaticCanvas::OnFrame() {
  FindAnimators();
  const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
  if (!group) return;
  group->interactable = !IsBusy();
  group->dimsWidgets = false;  // else all widgets would turn grey for a moment whenever a view opens
}

void StaticCanvas::FindAnimators() {
  const std::uint64_t version = Object().BranchVersion();
  if (std::exchange(m_knownVersion, version) == version) return;
  m_animators = Object().FindAllInChildren<Animator>();
  std::erase_if(m_animators, [](const Ref<Animator>& a) { return !a->HasState("Open") || !a->HasState("Close"); });
}

std::shared_ptr<const void> StaticCanvas::BlockInput() {
  std::shared_ptr<const void> block = m_inputBlock.lock();
  if (!block) m_inputBlock = block = std::make_shared<char>();
  return block;
}

bool StaticCanvas::IsBusy() const {
  return !m_inputBlock.expired() || std::ranges::any_of(m_animators, [](const Ref<Animator>& animator) {
    return animator && animator->IsActiveAndEnabled() && IsOpeningOrClosing(*animator);
  });
}

void DynamicCanvas::SetCanvasesEnabled(bool enabled) {
  const Ref<UiRect> self = CanvasRectTransform();
  for (const Ref<UiRect>& container : {self, GlobalPersistentContainer, GlobalTemporaryContainer,
                                       ClanGlobalPersistentContainer, NpcChainGlobalPersistentContainer}) {
    for (SceneObject* child : container->Object().Children() | std::views::reverse) {
      if (child->IsActive()) CanvasSetEnabled(*child, enabled);
    }
  }
}

void DynamicCanvas::CanvasSetEnabled(SceneObject& object, bool enabled) {
  if (const Ref<engine::Canvas> canvas = object.Find<engine::Canvas>()) canvas->Enable(enabled);
}

void TopCanvas::Hide() {
  if (Instance()) Instance()->Object().SetActive(false);
}

std::vector<Ref<NpcCanvas>> NpcCanvas::GetActiveInstances() {
  std::vector<Ref<NpcCanvas>> all = Scenes::FindAll<NpcCanvas>();
  std::erase_if(all, [](const Ref<NpcCanvas>& canvas) { return !canvas->IsEnabled(); });
  return all;
}

static const Registered<StaticCanvas> registeredStatic;
static const Registered<DynamicCanvas> registeredDynamic;
static const Registered<TopCanvas> registeredTop;
static const Registered<NpcCanvas> registeredNpc;

}  // namespace game
