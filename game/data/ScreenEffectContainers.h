#pragma once
#include "engine/assets/Curve.h"
#include "game/data/SerializableContainer.h"
#include "game/foundation/SingletoneScriptableObject.h"

namespace engine {
class Material;
struct Mesh;
}  // namespace engine

namespace game {

// The bloom that a large effect near the camera switches on, and how large and near the effect must be.
struct GraphicEffectsContainer : SerializableContainer {
  float sizeEffectActivate = 0, distanceActivate = 0, angleActivate = 0, targetBloom = 0;
  float timeActivate = 0, timeHold = 0, timeDeactivate = 0;
  bool isActiveBloom = false;

  static void Fields(auto&& field) {
    using T = GraphicEffectsContainer;
    field(Names<&T::sizeEffectActivate, &T::distanceActivate, &T::angleActivate, &T::targetBloom, &T::timeActivate,
                &T::timeHold, &T::timeDeactivate, &T::isActiveBloom>);
  }
};

struct GlobalSaturationContainer : SingletoneScriptableObject<GlobalSaturationContainer> {
  float saturation = 1;
  static void Fields(auto&& field) { field(Names<&GlobalSaturationContainer::saturation>); }
};

struct SubResolutionContainer : SingletoneScriptableObject<SubResolutionContainer> {
  Ref<Mesh> gridMesh;
  Ref<Material> blitMaterial;
  bool useSharpness = true;
  float sharpness = 1.25f;
  Ref<Material> blurMaterial, dofMaterial;
  bool bloom = true;
  float bloomIntensity = 0.7f, saturation = 1, fishEye = 0.1f, vignetting = 0.25f;
  Color vignettingColor;

  static void Fields(auto&& field) {
    using T = SubResolutionContainer;
    field(Names<&T::gridMesh, &T::blitMaterial, &T::useSharpness, &T::sharpness, &T::blurMaterial, &T::dofMaterial,
                &T::bloom, &T::bloomIntensity, &T::saturation, &T::fishEye, &T::vignetting, &T::vignettingColor>);
  }
};

struct DamageEffectsContainer : SingletoneScriptableObject<DamageEffectsContainer> {
  bool enabled = false;
  Color bloodColor{255, 0, 0, 1};
  float timeShowBlood = 0.2f;
  Curve curve;
  float bloodIntensity = 0.5f;

  // The world loses its colour as health falls
  float startHealthPercentage = 0.5f, timeDesaturationDamage = 0.5f, timeDesaturationHeal = 1.5f;
  Curve desaturationCurve;
  float deathDelay = 2, killerSaturation = 0.8f;

  // Arrows towards whoever hit the player
  int maxCount = 10;
  float damageResetTime = 1, vertical = 72, horizontal = 72;

  static void Fields(auto&& field) {
    using T = DamageEffectsContainer;
    field(Names<&T::enabled, &T::bloodColor, &T::timeShowBlood, &T::curve, &T::bloodIntensity,
                &T::startHealthPercentage, &T::timeDesaturationDamage, &T::timeDesaturationHeal, &T::desaturationCurve,
                &T::deathDelay, &T::killerSaturation, &T::maxCount, &T::damageResetTime, &T::vertical, &T::horizontal>);
  }
};

struct HealEffectContainer : SingletoneScriptableObject<HealEffectContainer> {
  Color healColor{75, 212, 41, 1};
  float timeShowHeal = 0.2f, healIntensity = 0.5f;
  Curve curve;

  static void Fields(auto&& field) {
    using T = HealEffectContainer;
    field(Names<&T::healColor, &T::timeShowHeal, &T::curve, &T::healIntensity>);
  }
};

struct DecalSettings {
  float maxDistance = 20;  // metres
};
struct GlobalBattleSettingsContainer : SingletoneScriptableObject<GlobalBattleSettingsContainer> {
  game::DecalSettings decalSettings;
  float deathScreenDelay = 2;  // seconds
  float koeff = 0;             // how far a gun's spread moves the crosshair's lines apart

  static void Fields(auto&& field) {
    using T = GlobalBattleSettingsContainer;
    field(Names<&T::decalSettings, &T::deathScreenDelay, &T::koeff>);
  }
};

}  // namespace game
