#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Math.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Graphic;
class Material;
class UiRect;
}  // namespace engine

namespace game {

struct DesaturateLook {
  bool desaturateTextColor = true;
  Ref<engine::Material> customMaterial = {};  // null: GuiEffect's m_desaturateMaterial
};

// Changes the looks of parts of the interface, such as locked buttons. Each owner can have one effect on an object. The
// strongest is seen: desaturated, else grey, else a custom material. The only GuiEffect is on the static canvas.
class GuiEffect : public Component {
 public:
  // Leaves out objects with SkipDesaturate, and all below them.
  static void Desaturate(SceneObject&, const Tracked& owner, const DesaturateLook& = {});
  static void DesaturateEnable(bool enable, SceneObject&, const Tracked& owner, const DesaturateLook& = {});
  static void GrayEffect(SceneObject&, const Tracked& owner);
  static void SetCustomMaterial(SceneObject&, const Tracked& owner, Ref<engine::Material>, bool recursive);
  static void Reset(SceneObject&, const Tracked& owner);

  // Slides a panel to `target`, fast at first. The caller has to start the routine.
  static Routine AnimateSlide(Ref<engine::UiRect> panel, Vec2 target, float seconds, std::function<void()> onFinish);

  void OnCreate() override;
  static void Fields(auto&& field) { field(Names<&GuiEffect::m_desaturateMaterial, &GuiEffect::m_grayColor>); }

 private:
  static Ref<GuiEffect> s_instance;
  Ref<engine::Material> m_desaturateMaterial;
  Color m_grayColor{0.5f, 0.5f, 0.5f, 1};
};

// An object with this component keeps its colours when the rest is desaturated, and so does all below it.
struct SkipDesaturate : Component {};

// The effects on one graphic. Added with the first of them, removed with the last.
class GuiEffectState : public Component {
 public:
  enum class EffectType { Custom, Gray, Desaturate };  // from the weakest to the strongest
  struct Look {
    Color color;
    Ref<engine::Material> material;
  };

  static GuiEffectState& Of(engine::Graphic&);
  static Ref<GuiEffectState> Find(const SceneObject&);

  void Apply(EffectType, const Tracked& owner, const Look&);  // an owner's first effect stays until Reset(owner)
  void Reset(const Tracked& owner);
  const Look& Original() const { return m_original; }
  void SetOriginalColor(Color color) { m_original.color = color; }

 private:
  struct EffectData {
    EffectType type;
    std::uint32_t owner;
    Look look;
  };
  void Show(const Look&);

  Ref<engine::Graphic> m_graphic;
  Look m_original;
  std::vector<EffectData> m_effects;
  bool m_isDestroyed = false;
};

}  // namespace game
