#pragma once
#include "engine/assets/Curve.h"
#include "game/data/SerializableContainer.h"
#include "game/data/sheets/Sheet.h"
#include "game/data/weapons/WeaponPreset.h"

namespace game {

struct AutoAimIndicatorData {
  float defaultIndicatorRadius = 100, aimedIndicatorRadius = 30;
  float maxDistance = 1, maxDistanceThreshold = 0.03f, minDistance = 0, minDistanceThreshold = 0;
  float interpolationSpeed = 1;
  Curve curve;
  float playersDistanceThreshold = 5;
  Color startColor, endColor;
  float delayAfterShoot = 0.5f;
};

struct IAutoAimSettingsContainer {
  virtual ~IAutoAimSettingsContainer() = default;
  virtual float DistanceMultipler() const = 0;
  virtual float PercentFromMaxSens() const = 0;
  virtual const AutoAimIndicatorData& IndicatorData() const = 0;
  virtual float GetDistanceMultipler(float distance) const = 0;  // factor on the assist's speed, up to 1
};

// How the game helps to aim.
struct SupportAimSettingsContainer : SerializableContainer, IGoogleSheetRestorable, IAutoAimSettingsContainer {
  struct SupportAimSharedSettingsContainer : IAutoAimRectSettings {
    float distanceMultipler = 0.6f;
    float percentFromMaxSens = 0.5f;  // factor on the player's sensitivity while the crosshair is on an enemy
    float rotationSpeed = 45;
    float rectScaleStartDisatance = 0, boundsScaleDistanceFactorHorizontal = 0.17f;
    float boundsScaleDistanceFactorVertical = 0.436f;
    bool useSpeedByDistanceDependency = true;
    // Aim assist is slower for near enemies. It has its full speed from distanceThreshold metres on. At 0 metres it has
    // only the share distanceDependencyFactor of that speed.
    float distanceThreshold = 3, distanceDependencyFactor = 0.1f;
    float dropAutoAimTime = 0.5f, resultVelocitySmooth = 15;
    bool showDebugRect = false;

    bool Enabled() const;  // whether the player has aim assist switched on
    bool ShowDebugRect() const override { return showDebugRect; }
    float RectScaleStartDistance() const override { return rectScaleStartDisatance; }
    float BoundsScaleDistanceFactorHorizontal() const override { return boundsScaleDistanceFactorHorizontal; }
    float BoundsScaleDistanceFactorVertical() const override { return boundsScaleDistanceFactorVertical; }

    static void Fields(auto&& field) {
      using T = SupportAimSharedSettingsContainer;
      field(Names<&T::distanceMultipler, &T::percentFromMaxSens, &T::rotationSpeed, &T::rectScaleStartDisatance,
                  &T::boundsScaleDistanceFactorHorizontal, &T::boundsScaleDistanceFactorVertical,
                  &T::useSpeedByDistanceDependency, &T::distanceThreshold, &T::distanceDependencyFactor,
                  &T::dropAutoAimTime, &T::resultVelocitySmooth, &T::showDebugRect>);
    }
  };

  SupportAimSharedSettingsContainer supportAimSharedSettingsContainer;
  Curve distanceDependencyCurve;
  AutoAimIndicatorData indicatorData;

  const SupportAimSharedSettingsContainer& Container() const { return supportAimSharedSettingsContainer; }
  float DistanceMultipler() const override { return Container().distanceMultipler; }
  float PercentFromMaxSens() const override { return Container().percentFromMaxSens; }
  const AutoAimIndicatorData& IndicatorData() const override { return indicatorData; }
  float GetDistanceMultipler(float distance) const override;
  void TryRestoreFromSheet(const LoadedSheetData&) override;

  static void Fields(auto&& field) {
    using T = SupportAimSettingsContainer;
    field(Names<&T::supportAimSharedSettingsContainer, &T::distanceDependencyCurve, &T::indicatorData>);
  }
};

}  // namespace game
