#include "game/lobby/interaction/InteractionPanel.h"

#include <algorithm>
#include <tuple>

#include "engine/core/Engine.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/ControllersManager.h"
#include "game/gui/widgets/PageModel.h"
#include "game/gui/widgets/scrolling/SnapableScrollView.h"
#include "game/lobby/camera/LobbyCameraController.h"
#include "game/lobby/interaction/InteractableObject.h"
#include "game/lobby/interaction/InteractionMenu.h"
#include "game/lobby/people/LobbyEmojiController.h"
#include "game/lobby/people/LobbyPlayerController.h"

namespace game {
namespace {

Global<Ref<InteractionPanel>> instance;

}  // namespace

Ref<InteractionPanel> InteractionPanel::Instance() { return *instance; }

void InteractionPanel::OnCreate() {
  *instance = this;
  ControllersManager::Instance().GetControllerOrWait<LobbyPlayerController>({this, &InteractionPanel::OnPlayer});
  for (const auto& root : m_rootInteractions) root->InteractionClicked += {this, &InteractionPanel::OnRootChosen};
  for (const auto& entry : m_nestedInteractions) entry->InteractionClicked += {this, &InteractionPanel::OnEntryChosen};
  using Direction = SnapableScrollView::ScrollSelectionDirection;
  m_scrollView->Selected += By(this, [this](Ref<SnapableScrollViewElement>, Direction direction) {
    if (direction != Direction::None) AnimateIcons(direction == Direction::Next);
  });
  m_scrollView->Clicked += {this, &InteractionPanel::OnMainButton};
}

void InteractionPanel::OnPlayer(Ref<LobbyPlayerController> player) {
  m_player = player;
  player->TriggerEntered += {this, &InteractionPanel::OnTriggerEntered};
  player->TriggerExited += {this, &InteractionPanel::OnTriggerExited};
}

void InteractionPanel::OnTriggerEntered(Collider& other) {
  const Ref<InteractableObject> object = InteractableObject::Find(other);
  if (!object || std::ranges::find(m_interactions, object) != m_interactions.end()) return;
  m_interactions.push_back(object);
  OnRangeChanged();
}

void InteractionPanel::OnTriggerExited(Collider& other) {
  if (std::erase(m_interactions, InteractableObject::Find(other)) == 0) return;
  m_interactions.empty() ? TryHide() : OnRangeChanged();
}

void InteractionPanel::OnRangeChanged() {
  if (!m_rebuildIfInteractionCountChanged) return;
  RebuildRoots();
  m_scrollView->ForceResellect();
}

bool InteractionPanel::IsValid(const InteractableObject& object) const {
  const Ref<LobbyCameraController> camera = LobbyCameraController::Current();
  if (!camera) return false;
  const Vec3 way = object.GetCenter() - camera->Object().Position();
  return Angle(camera->Object().Forward(), way) <= m_interactionAngle;
}

void InteractionPanel::OnLateFrame() {
  std::erase_if(m_interactions, [](const auto& object) { return !object; });
  if (std::ranges::none_of(m_interactions, [this](const auto& object) { return IsValid(*object); })) return TryHide();
  if (!m_interactionMenu->Active()) ShowIconOf(Roots().front());  // a player may have a new picture
  if (m_interactionButton->IsShown()) return;
  m_interactionButton->Show();
  InteractionButtonStateChanged.Raise(true);
}

void InteractionPanel::TryHide() {
  m_interactionStack.clear();
  m_interactionButton->Hide([this] { InteractionButtonStateChanged.Raise(false); });
  m_interactionMenu->SetActive(false, [this] { InteractionMenuStateChanged.Raise(false); });
}

bool InteractionPanel::CloseMenu() {
  const bool wasOpen = m_interactionMenu->Active();
  if (wasOpen) OnMainButton();
  return wasOpen;
}

void InteractionPanel::OnMainButton() {
  const bool opens = !m_interactionMenu->Active();
  if (m_interactionMenu->InTransition() || (opens && m_interactionMenu->Object().IsActive())) return;
  m_interactionButton->SetActivatedState(opens);
  if (opens) RebuildRoots();
  InteractionMenuStateChanged.Raise(opens);
  m_interactionMenu->SetActive(opens);
  m_scrollView->ForceResellect();
}

// Characters without a player first, then things, then players; the nearest of each kind first.
std::vector<Interaction> InteractionPanel::Roots() const {
  std::vector<Ref<InteractableObject>> objects = m_interactions;
  std::erase_if(objects, [this](const auto& object) { return !object || !IsValid(*object); });
  std::ranges::stable_sort(objects, {}, [this](const Ref<InteractableObject>& object) {
    const int kind = object->IsPlayer() ? 2 : object->Type() == ObjectType::Actor ? 0 : 1;
    return std::tuple(kind, glm::distance(object->Object().Position(), m_player->Object().Position()));
  });
  std::vector<Interaction> roots;
  for (const Ref<InteractableObject>& object : objects) {
    Interaction& root = roots.emplace_back(object->Interaction());
    if (!object->IsPlayer()) continue;
    root.Name = object->Name();
    root.Icon = object->Icon();
  }
  return roots;
}

void InteractionPanel::RebuildRoots() {
  const std::vector<Interaction> roots = Roots();
  for (std::size_t i = 0; i < m_rootInteractions.size() && !roots.empty(); ++i) {
    m_rootInteractions[i]->Show(roots[i % roots.size()], m_defaultObjectIcon);
  }
  m_scrollView->UpdateActiveElementCount(static_cast<int>(roots.size()));
}

void InteractionPanel::OnRootChosen(const Interaction& root) {
  if (!m_interactionMenu->Active()) return;
  m_interactionStack.clear();
  Open({.Name = "", .NestedInteractions = root.NestedInteractions});
  m_interactionMenu->Slider().Show(static_cast<int>(root.NestedInteractions.size()), root.Name);
  ShowIconOf(root);
}

void InteractionPanel::ShowIconOf(const Interaction& root) {
  m_interactionButton->SetIcon(root.Icon ? root.Icon : m_defaultObjectIcon);
}

void InteractionPanel::OnEntryChosen(const Interaction& entry) {
  if (!m_interactionMenu->Active()) return;
  switch (entry.InteractionType) {
    case Interaction::Type::NestedInteractions: return Open(entry);
    case Interaction::Type::OpenPage:
      TryHide();
      if (const auto root = PageModel::CurrnetRootPage()) root->OpenPage(entry.Page, true);
      return;
    case Interaction::Type::Emote: TryHide(); return FindController<LobbyEmojiController>()->Emote(entry.Emotion);
    case Interaction::Type::Back: break;
  }
  if (m_interactionStack.size() < 2) return TryHide();
  m_interactionStack.pop_back();
  const Interaction below = m_interactionStack.back();
  m_interactionStack.pop_back();
  Open(below);
}

void InteractionPanel::Open(const Interaction& list) {
  m_interactionStack.push_back(list);
  std::vector<Interaction> entries = list.NestedInteractions;
  if (m_interactionStack.size() > 1) {
    entries.push_back(Interaction::Back());
    entries.back().Icon = m_backInteractionIcon;
  }
  for (std::size_t i = 0; i < m_nestedInteractions.size(); ++i) {
    NestedInteractionView& view = *m_nestedInteractions[i];
    view.Object().SetSiblingIndex(static_cast<int>(i));  // the last list's way back has moved to the front
    i < entries.size() ? view.Show(entries[i], m_defaultInteractionIcon) : view.Hide();
  }
}

void InteractionPanel::AnimateIcons(bool isUp) {
  isUp ? m_interactionButton->AnimateUp() : m_interactionButton->AnimateDown();
  for (const Ref<NestedInteractionView>& entry : m_nestedInteractions) {
    if (entry->IsActiveAndEnabled()) isUp ? entry->AnimateUp() : entry->AnimateDown();
  }
}

static const Registered<InteractionPanel> registered;

}  // namespace game
