#include "game/rendering/GraphicsManager.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Pipeline.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/player/ISceneController.h"
#include "game/rendering/ISubResolutionRendering.h"

namespace game {

namespace {

constexpr std::size_t MostCapsules = 12, CapsulesOfEach = 3;

Ref<GraphicsManager> instance;

void SetGlobal(const ShaderName& name, ShaderValue value) { Shaders::Globals().Set(name, std::move(value)); }

// The capsules that make soft shadows, as shaders read them. Unused ones lie far below the map.
struct Capsules {
  std::vector<Vec4> startAndRadius = std::vector(MostCapsules, Vec4(0, -9000, 0, 0));  // the radius is squared
  std::vector<Vec4> axisAndLength = std::vector(MostCapsules, Vec4(0));                // the length is squared
  std::vector<Vec4> sharpness = std::vector(MostCapsules, Vec4(9000, 0, 0, 0));

  void Put(std::size_t slot, const ShadowPrimitiveData& capsule) {
    if (!capsule.start || !capsule.end) return;
    const Vec3 start = capsule.start->Position(), axis = capsule.end->Position() - start;
    startAndRadius[slot] = Vec4(start, capsule.radius * capsule.radius);
    axisAndLength[slot] = Vec4(axis, glm::dot(axis, axis));
    sharpness[slot] = Vec4(capsule.sharpness, 0, 0, 0);
  }

  void Publish() {
    static const ShaderName names[] = {"_CaplulesData1", "_CaplulesData2", "_CaplulesData3"};
    SetGlobal(names[0], std::move(startAndRadius));
    SetGlobal(names[1], std::move(axisAndLength));
    SetGlobal(names[2], std::move(sharpness));
  }
};

void SetBlending(Material& material, float source, float target, bool writesDepth) {
  static const ShaderName sourceFactor = "_SrcBlend", targetFactor = "_DstBlend", depth = "_ZWrite";
  material.Set(sourceFactor, source);
  material.Set(targetFactor, target);
  material.Set(depth, writesDepth ? 1 : 0);
}

}  // namespace

Ref<GraphicsManager> GraphicsManager::Instance() { return instance; }

void GraphicsManager::OnCreate() {
  instance = this;
  SetGlobal("_StrokesTex", m_EffectTexture);
  SetFOV(30);
  Capsules().Publish();
  SetOutlineEnabled(true);
  SetStrokesEnabled(false);
  SetOutlineAlpbha(1);
  SetStrokesAlpbha(1);
  ControllersManager::Instance().AddController(*this);
}

void GraphicsManager::OnStart() {
  m_isActive = false;  // until a scene wants it
  UpdateManager::Instance().UpdateEvt += {this, &GraphicsManager::UpdateCapsules};
}

void GraphicsManager::SetOutlineEnabled(bool on) { SetGlobal("_OutlineEnabled", (m_outlineEnabled = on) ? 1 : 0); }
void GraphicsManager::SetStrokesEnabled(bool on) { SetGlobal("_StokesEnabled", (m_strokesEnabled = on) ? 1 : 0); }
void GraphicsManager::SetOutlineAlpbha(float alpha) { SetGlobal("_OutlineTranparency", m_outlineAlpbha = alpha); }
void GraphicsManager::SetStrokesAlpbha(float alpha) { SetGlobal("_StrokesTranparency", m_strokesAlpbha = alpha); }

Mat4 GraphicsManager::GetWeaponFovProjection(float degrees) {
  return glm::perspective(glm::radians(degrees), 1.f, 0.1f, 10.f);
}

void GraphicsManager::SetFOV(float degrees) {
  static const ShaderName projection = "_CustomProjectionMatrix";
  SetGlobal(projection, GetWeaponFovProjection(degrees));
}

void GraphicsManager::SetOffset(Vec3 offset) {
  static const ShaderName name = "_Offset";
  SetGlobal(name, Vec4(offset, 0));
}

void GraphicsManager::SetWeaponFOVandOffset(float degrees, Vec3 offset) {
  SetFOV(degrees);
  SetOffset(offset);
}

void GraphicsManager::Glare(Vec3 place, float metres) {
  const Ref<Camera> camera = Camera::Main();
  const auto effects = camera ? camera->Object().Find<ICameraEffectsManager>() : nullptr;
  const bool hasBloom = Rendering::QualityLevel() > 0 && effects && effects->SubResolutionRendering();
  if (!instance || !hasBloom) return;
  const GraphicEffectsContainer& when = *instance->m_effectsContainer;
  const Vec3 way = place - camera->Object().Position();
  const bool isBefore =
      glm::length(way) < when.distanceActivate && Angle(camera->Object().Forward(), way) < when.angleActivate;
  if (!when.isActiveBloom || metres < when.sizeEffectActivate || !isBefore) return;
  effects->SubResolutionRendering()->SetBloom(when.targetBloom, when.timeActivate, when.timeHold, when.timeDeactivate);
}

void GraphicsManager::SetTransparent(Material& material, bool on) {
  material.SetPass("Always", !on);
  on ? ToTransparent(material) : ToOpaque(material);
}

void GraphicsManager::ToTransparent(Material& material) {
  material.renderType = "Transparent";
  SetBlending(material, 5, 10, false);
  material.SetKeyword("_ALPHABLEND_ON", true);
  material.queue = 3000;
}

void GraphicsManager::ToOpaque(Material& material) {
  material.renderType = "";
  SetBlending(material, 1, 0, true);
  material.SetKeyword("_ALPHABLEND_ON", false);
  material.queue = 2000;
}

// Players who aren't there any more come last.
std::vector<Ref<PlayerModel>> GraphicsManager::NearestPlayers(const PlayerModel& to) const {
  std::vector<Ref<PlayerModel>> players =
      ShadowForAllPlayers ? m_battleSceneController->AllPlayerModels() : m_battleSceneController->OtherPlayerModels();
  const Vec3 center = to.PlayerTransform->Position();
  std::ranges::stable_sort(players, {}, [&](const Ref<PlayerModel>& player) {
    if (!player || !player->PlayerTransform) return std::numeric_limits<float>::infinity();
    const Vec3 away = player->PlayerTransform->Position() - center;
    return glm::dot(away, away);
  });
  return players;
}

void GraphicsManager::UpdateCapsules() {
  constexpr int HighQuality = 2;  // lower quality has no soft shadows: without a graphics card they take 4 ms
  Shaders::SetKeyword("_CAPSULES", m_isActive && Rendering::QualityLevel() >= HighQuality);
  if (!m_isActive) return;
  if (!m_battleSceneController) {
    m_battleSceneController = FindController<ISceneController>();
  }
  const Ref<PlayerModel> me = m_battleSceneController ? m_battleSceneController->MyPlayer() : nullptr;
  if (!me || !me->PlayerTransform) return;

  Capsules capsules;
  std::size_t slot = 0;
  std::vector<Ref<PlayerModel>> players = NearestPlayers(*me);
  players.resize(std::min(players.size(), MostCapsules / CapsulesOfEach));
  for (const Ref<PlayerModel>& player : players) {
    if (!player || !player->PlayerTransform || player->ShadowData.empty()) continue;
    for (std::size_t i = 0; i < std::min(player->ShadowData.size(), CapsulesOfEach); ++i) {
      capsules.Put(slot + i, player->ShadowData[i]);
    }
    slot += CapsulesOfEach;
  }
  static const ShaderName fade = "_CapsuleFade";
  SetGlobal(fade, m_capsuleFade);
  capsules.Publish();
}

static const Registered<GraphicsManager> registered;

}  // namespace game
