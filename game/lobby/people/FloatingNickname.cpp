#include "game/lobby/people/FloatingNickname.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/data/IconContainers.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/ScreenUtils.h"
#include "game/gui/widgets/AreaOfWords.h"
#include "game/lobby/LobbyEvents.h"
#include "game/lobby/people/LobbyPlayerController.h"

namespace game {
namespace {

Global<std::vector<Ref<FloatingNickname>>> pool;  // those that are free

}  // namespace

Ref<FloatingNickname> FloatingNickname::Reserve() {
  if (pool->empty()) return nullptr;
  const Ref<FloatingNickname> first = pool->front();
  pool->erase(pool->begin());
  first->Object().SetActive(true);
  return first;
}

void FloatingNickname::Recycle() {
  m_player = nullptr;
  if (std::ranges::find(*pool, Ref(*this)) == pool->end()) pool->push_back(*this);
  Object().SetActive(false);
}

void FloatingNickname::OnCreate() {
  Broadcaster::On<EnableMainRenderer>() += {this, &FloatingNickname::OnMainRenderer};
  SetAlphaGraphic(0, false);
  Recycle();
}

void FloatingNickname::OnStart() { m_mainCamera = engine::Camera::Main(); }

void FloatingNickname::OnDestroy() { std::erase(*pool, Ref(*this)); }

void FloatingNickname::Initialize(LobbyPlayerController& player) {
  m_player = player;
  m_text->text = player.NickName();
}

void FloatingNickname::SetAvatar(int index) {
  if (index >= 0 && std::cmp_less(index, m_avatars->avatars.size())) m_image->sprite = m_avatars->At(index);
}

Ref<Sprite> FloatingNickname::Avatar() const { return m_image->sprite; }

void FloatingNickname::SetAlphaGraphic(float seconds, bool appear) {
  m_isRead = appear;
  m_text->FadeAlpha(appear ? 1 : 0, seconds);
  m_image->FadeAlpha(appear ? 1 : 0, seconds);
}

Bounds FloatingNickname::Area() const {
  const auto corners = RectOf(m_image->Object())->WorldCorners();
  return Joined(AreaOfWords(*m_text), {corners[0], corners[2]});
}

bool FloatingNickname::IsUnder(const FloatingNickname& nearer) const {
  const auto depth = [](const FloatingNickname& name) { return std::pair(name.m_distance, name.Id()); };
  return nearer.m_isRead && depth(nearer) < depth(*this) && Overlaps(Area(), nearer.Area());
}

void FloatingNickname::OnMainRenderer(const EnableMainRenderer& renderer) { m_locked = !renderer.on; }

void FloatingNickname::OnLateFrame() {
  if (!m_player || !m_player->Owner() || !m_mainCamera) return;
  const Vec3 way = m_player->Object().Position() - m_mainCamera->Object().Position();
  if (m_locked || Angle(m_mainCamera->Object().Forward(), way) >= 90) {
    m_showing = false;
    return SetAlphaGraphic(0, false);
  }
  m_distance = glm::length(way);
  Show(m_distance <= m_maxDistance);
  Place();
  m_text->text = m_player->NickName();
}

void FloatingNickname::Show(bool appear) {
  if (appear != m_showing) SetAlphaGraphic(m_fadeDuration, appear);
  m_showing = appear;
}

void FloatingNickname::Place() {
  const Ref<UiRect> rect = Object().Find<UiRect>();
  const Vec3 above = m_player->HeadPoint()->Position() + Vec3(0, m_positionY, 0);
  rect->SetAnchoredPosition(UIUtils::WorldToCanvas(*m_mainCanvas, above, *m_mainCamera));
  const float scale = std::max(InverseLerp(m_maxDistance, 0, m_distance * m_distanceMultiplyer), m_minSize);
  Object().SetLocalScale(Vec3(scale));
}

static const Registered<FloatingNickname> registered;

}  // namespace game
