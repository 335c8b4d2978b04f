#pragma once
#include <array>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Material;
class Texture;
}  // namespace engine

namespace game {

struct GraphicEffectsContainer;
struct ISceneController;
struct PlayerModel;

struct IGraphicsManager {  // found by FindController
  virtual ~IGraphicsManager() = default;
  virtual Ref<GraphicEffectsContainer> EffectsContainer() const = 0;
};

// Values that all shaders of people and weapons read.
class GraphicsManager : public BaseGameObject, public IGraphicsManager {
 public:
  static Ref<GraphicsManager> Instance();  // the last one created

  // Outlines around people, and the stripes on their bodies.
  bool OutlineEnabled() const { return m_outlineEnabled; }
  bool StrokesEnabled() const { return m_strokesEnabled; }
  float OutlineAlpbha() const { return m_outlineAlpbha; }
  float StrokesAlpbha() const { return m_strokesAlpbha; }
  void SetOutlineEnabled(bool);
  void SetStrokesEnabled(bool);  // true: stripes on people at any distance; false: only on distant ones
  void SetOutlineAlpbha(float);
  void SetStrokesAlpbha(float);

  // The weapon in the local player's hands is drawn with a field of view of its own.
  static Mat4 GetWeaponFovProjection(float degrees);
  void SetFOV(float degrees);
  void SetOffset(Vec3);
  void SetWeaponFOVandOffset(float degrees, Vec3 offset);

  // Dazzles the local player for a moment if the explosion at `place` is large, near and in view.
  static void Glare(Vec3 place, float metres);

  static void SetTransparent(Material&, bool);
  static void ToTransparent(Material&);
  static void ToOpaque(Material&);

  // The four players nearest to the local player have soft shadows. True: the local player is one of the four.
  bool ShadowForAllPlayers = false;
  void enableGraphicManager(bool on) { m_isActive = on; }

  Ref<GraphicEffectsContainer> EffectsContainer() const override { return m_effectsContainer; }

  void OnCreate() override;
  void OnStart() override;
  static void Fields(auto&& field) {
    using T = GraphicsManager;
    field(Names<&T::m_EffectTexture, &T::m_capsuleFade, &T::m_effectsContainer, &T::enableGraphicManager>);
  }

 private:
  void UpdateCapsules();
  std::vector<Ref<PlayerModel>> NearestPlayers(const PlayerModel& to) const;

  Ref<Texture> m_EffectTexture;
  float m_capsuleFade = 10;
  Ref<GraphicEffectsContainer> m_effectsContainer;
  Ref<ISceneController> m_battleSceneController;
  bool m_isActive = true, m_outlineEnabled = true, m_strokesEnabled = false;
  float m_outlineAlpbha = 1, m_strokesAlpbha = 1;
};

}  // namespace game
