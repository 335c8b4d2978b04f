#include "game/gui/widgets/effects/GuiEffect.h"
#include "game/foundation/tools/Collections.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"

namespace game {
namespace {

using EffectType = GuiEffectState::EffectType;
using Look = GuiEffectState::Look;

constexpr float DesaturatedTextShare = 0.25f;

Color Darker(Color color) {
  return {color.r * DesaturatedTextShare, color.g * DesaturatedTextShare, color.b * DesaturatedTextShare, color.a};
}

bool IsText(const Graphic& graphic) { return dynamic_cast<const Text*>(&graphic) != nullptr; }

}  // namespace

Ref<GuiEffect> GuiEffect::s_instance;

void GuiEffect::OnCreate() { s_instance = this; }

void GuiEffect::Desaturate(SceneObject& object, const Tracked& owner, const DesaturateLook& look) {
  if (object.Find<SkipDesaturate>()) return;
  if (const Ref<Graphic> graphic = object.Find<Graphic>()) {
    GuiEffectState& state = GuiEffectState::Of(*graphic);
    Look desaturated = state.Original();
    if (!IsText(*graphic)) {
      const Ref<Material> usual = s_instance ? s_instance->m_desaturateMaterial : nullptr;
      desaturated.material = look.customMaterial ? look.customMaterial : usual;
    } else if (look.desaturateTextColor) {
      desaturated.color = Darker(desaturated.color);
    }
    state.Apply(EffectType::Desaturate, owner, desaturated);
  }
  for (SceneObject* child : object.Children()) Desaturate(*child, owner, look);
}

void GuiEffect::DesaturateEnable(bool enable, SceneObject& object, const Tracked& owner, const DesaturateLook& look) {
  if (enable) {
    Desaturate(object, owner, look);
  } else {
    Reset(object, owner);
  }
}

void GuiEffect::GrayEffect(SceneObject& object, const Tracked& owner) {
  if (const Ref<Graphic> graphic = object.Find<Graphic>()) {
    GuiEffectState& state = GuiEffectState::Of(*graphic);
    const Color gray = s_instance ? s_instance->m_grayColor : Color{0.5f, 0.5f, 0.5f, 1};
    state.Apply(EffectType::Gray, owner, {gray, state.Original().material});
  }
  for (SceneObject* child : object.Children()) GrayEffect(*child, owner);
}

void GuiEffect::SetCustomMaterial(SceneObject& object, const Tracked& owner, Ref<Material> material, bool recursive) {
  const Ref<Graphic> graphic = object.Find<Graphic>();
  if (graphic && !IsText(*graphic)) {
    GuiEffectState& state = GuiEffectState::Of(*graphic);
    state.Apply(EffectType::Custom, owner, {state.Original().color, material});
  }
  if (!recursive) return;
  for (SceneObject* child : object.Children()) SetCustomMaterial(*child, owner, material, true);
}

void GuiEffect::Reset(SceneObject& object, const Tracked& owner) {
  if (object.Find<Graphic>()) {
    const Ref<GuiEffectState> state = GuiEffectState::Find(object);
    if (!state) return;
    state->Reset(owner);
  }
  for (SceneObject* child : object.Children()) Reset(*child, owner);
}

Routine GuiEffect::AnimateSlide(Ref<UiRect> panel, Vec2 target, float seconds, std::function<void()> onFinish) {
  for (float elapsed = 0; elapsed <= seconds; co_await nextFrame()) {
    elapsed += Clock::FrameTime();
    panel->SetAnchoredPosition(glm::mix(panel->AnchoredPosition(), target, std::min(elapsed / seconds, 1.0f)));
  }
  panel->SetAnchoredPosition(target);
  if (onFinish) onFinish();
}

GuiEffectState& GuiEffectState::Of(Graphic& graphic) {
  if (const Ref<GuiEffectState> present = Find(graphic.Object())) return *present;
  auto& state = graphic.Object().Add<GuiEffectState>();
  state.m_graphic = graphic;
  state.m_original = {graphic.color, graphic.material};
  return state;
}

Ref<GuiEffectState> GuiEffectState::Find(const SceneObject& object) {
  for (const Ref<GuiEffectState>& state : object.FindAll<GuiEffectState>()) {
    if (!state->m_isDestroyed) return state;
  }
  return nullptr;
}

void GuiEffectState::Apply(EffectType type, const Tracked& owner, const Look& look) {
  if (std::ranges::find(m_effects, owner.Id(), &EffectData::owner) != m_effects.end()) return;
  const bool isStrongest = std::ranges::all_of(m_effects, [type](const EffectData& e) { return e.type < type; });
  if (isStrongest) Show(look);
  m_effects.push_back({type, owner.Id(), look});
}

void GuiEffectState::Reset(const Tracked& owner) {
  const auto effect = std::ranges::find(m_effects, owner.Id(), &EffectData::owner);
  if (effect == m_effects.end()) return;
  m_effects.erase(effect);
  if (const EffectData* strongest = MaxBy(m_effects, &EffectData::type)) return Show(strongest->look);
  Show(m_original);
  m_isDestroyed = true;
  Destroy();
}

void GuiEffectState::Show(const Look& look) {
  m_graphic->color = look.color;
  m_graphic->material = look.material;
}

static const Registered<GuiEffect> registered;
static const Registered<SkipDesaturate> registeredSkip;
static const Registered<GuiEffectState> registeredState;

}  // namespace game
