#pragma once
#include <algorithm>
#include <cmath>
#include <set>
#include <sstream>
#include <string>

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/data/weapons/WeaponContainer.h"
#include "game/foundation/tools/Format.h"
#include "game/meta/PlayerModel.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/IKAimController.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

// For tests: how somebody in a battle looks on this client, in words. Other players are described as they are drawn,
// one's own as others should see it: so all clients tell the same of everybody.
class Looks {
 public:
  explicit Looks(const IGamePlayerController& player) : m_player(player), m_isMe(player.IsCurrentPlayer()) {}

  // "100 alive in BodyM1_Near ... with S1_Rifle and face 3 at 1.00 0.90 5.00 eyes 0.72 towards 0.00 0.00 1.00"
  std::string Tell() const {
    const std::string& id = m_player.CurrentPlayerModel()->ID;
    if (!IsSeen()) return id + " dead in" + Clothes();
    const Vec3 at = m_player.Object().Position();
    return id + " alive in" + Clothes() + " with " + Gun() + " and face " +
           std::to_string(m_player.CurrentAvatarIndex()) + " at" + Text(at) +
           Format(" eyes {0:F2}", Eyes().Position().y - at.y) + " towards" + Text(Way());
  }

  // Whether two texts of Tell have the same words, and nearly the same numbers.
  static bool AreAlike(const std::string& one, const std::string& other) {
    constexpr double Near = 0.2;
    std::istringstream ones(one), others(other);
    std::string a, b;
    while (ones >> a && others >> b) {
      char *endOfA = nullptr, *endOfB = nullptr;
      const double difference = std::strtod(a.c_str(), &endOfA) - std::strtod(b.c_str(), &endOfB);
      const bool areNumbers = *endOfA == 0 && *endOfB == 0;
      if (areNumbers ? std::abs(difference) > Near : a != b) return false;
    }
    return !ones == !(others >> b);
  }

 private:
  static std::string Text(Vec3 v) { return Format(" {0:F2} {1:F2} {2:F2}", v.x, v.y, v.z); }

  bool IsSeen() const {
    if (m_isMe) return !m_player.IsDead();
    bool isSeen = false;
    m_player.SkinController()->ForAllThirdPersonRenderersDo(
        [&](const Renderer& renderer) { isSeen |= renderer.IsActiveAndEnabled(); });
    return isSeen;
  }

  const SceneObject& Eyes() const { return m_isMe ? *m_player.CameraInfo()->cameraTransform : *m_player.HeadPoint(); }
  Vec3 Way() const {
    if (m_isMe) return Eyes().Forward();
    const Vec2 look = m_player.IKAimController()->LookDirection();
    return FromEuler({-look.y, look.x, 0}) * Vec3(0, 0, 1);
  }

  // Colours other than white, and patterns; but nothing that depends on whose side the onlooker is on.
  static std::string Colours(const Renderer& renderer) {
    std::string told;
    for (const Ref<Material>& material : renderer.DrawnMaterials()) {
      for (const char* name : {"_Color", "_PaintColor1", "_PaintColor2"}) {
        const Vec4 colour = material->Get<Vec4>(name);
        if (colour != Vec4(1)) told += " " + std::string(name) + Text(colour);
      }
      if (material->HasKeyword("_CUSTOMIZATION_PATTERN")) told += " patterned";
      if (material->HasKeyword("_Dissolve") || material->Get<float>("_Dissolve") != 0) told += " burning";
      if (material->Get<float>("_Alpha") < 1) told += " transparent";
    }
    return told;
  }

  std::string Clothes() const {
    std::set<std::string> all;
    m_player.SkinController()->ForAllThirdPersonRenderersDo(
        [&](const Renderer& renderer) { all.insert(" " + renderer.Object().name + Colours(renderer)); });
    std::string told;
    for (const std::string& one : all) told += one;
    return told;
  }

  std::string Gun() const {
    const Ref<IWeaponController> gun = m_player.PlayerWeaponController()->CurrentWeapon();
    if (!gun || !gun->Object().IsActive()) return "nothing";
    std::set<std::string> all;
    for (const Ref<RendererManager>& renderer : gun->Object().FindAllInChildren<RendererManager>(Which::All))
      if (!renderer->IgnoreSkinning()) all.insert(Colours(renderer->Renderer()));
    std::string told = gun->Preset().presetId;
    for (const std::string& one : all) told += one;
    return told;
  }

  const IGamePlayerController& m_player;
  bool m_isMe;
};

}  // namespace game
