#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Camera;
class CanvasGroup;
class Text;
}  // namespace engine

namespace game {

class BarDamageController;

class AnimatedAvatarBarController;
class AnimatedBarController;
struct AvatarContainer;
struct SetPlayerInFocus;
struct IGamePlayerController;
struct IRadarInstance;
class PlayerStuffCountView;
struct RemotePlayerDamageDealEventData;

// Signs over another player's head: name, health, and numbers for what the local player's hits took. A friend always
// has signs. An enemy has them while under the local player's crosshair and a moment longer, or while marked by a radar,
// but never while invisible. The number of things that an enemy carries is also shown while nobody carries more.
class EnemyInfoController final : public Component {
 public:
  void SetWidgetData(IGamePlayerController& player, Ref<Camera> eye);
  bool IsShown() const;
  float Distance() const;     // from the local player's eye, in metres
  Ref<Text> Name() const;     // null: it isn't shown
  Ref<Text> Carried() const;  // null: it isn't shown

  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = EnemyInfoController;
    field(Names<&T::m_liveTime, &T::m_minSize, &T::m_maxDistance, &T::m_distanceMultiplyer, &T::m_positionY,
                &T::m_reloadingAnimationDistanceWithoutLOS, &T::m_reloadingAnimationDistanceWithLOS,
                &T::m_globalCanvasGroup, &T::m_playerInfoWrapper, &T::m_friendPlayerInfoWrapper,
                &T::m_playerWeaponInfoCanvasGroup, &T::m_hpBar, &T::m_armorBar, &T::m_friendHPBar, &T::m_labelName,
                &T::m_damageLabel, &T::m_enemyColor, &T::m_friendColor, &T::m_avatarCollection,
                &T::m_playerStuffCountView>);
  }

 private:
  void Listen();
  void OnFocus(const SetPlayerInFocus& focus);
  void UpdateBars(bool animate);
  void SetAvatar();
  void ShowDamage(const RemotePlayerDamageDealEventData& hit);
  void Place();
  bool IsWanted() const;
  bool IsNamed() const;
  bool IsReloadShown(float distance) const;

  float m_liveTime = 0;  // seconds for which an enemy's signs stay after the local player has looked away
  float m_minSize = 0.1f, m_maxDistance = 40, m_distanceMultiplyer = 0.7f, m_positionY = 1.5f;
  float m_reloadingAnimationDistanceWithoutLOS = 10, m_reloadingAnimationDistanceWithLOS = 20;
  Ref<CanvasGroup> m_globalCanvasGroup, m_playerInfoWrapper, m_friendPlayerInfoWrapper, m_playerWeaponInfoCanvasGroup;
  Ref<AnimatedBarController> m_hpBar, m_armorBar;
  Ref<AnimatedAvatarBarController> m_friendHPBar;
  Ref<Text> m_labelName;
  Ref<SceneObject> m_damageLabel;
  Color m_enemyColor{1, 0, 0, 1}, m_friendColor{0, 0, 1, 1};
  Ref<AvatarContainer> m_avatarCollection;
  Ref<PlayerStuffCountView> m_playerStuffCountView;

  Ref<IGamePlayerController> m_player;
  Ref<IRadarInstance> m_radarInstance;
  Ref<Camera> m_eye;
  bool m_isEnemy = false, m_isInFocus = false, m_isVisible = false;
  double m_lastTimeInFocus = -1e9, m_killedAt = 0;
  struct {
    Ref<BarDamageController> number;
    int damage = 0;
    double last = 0;
  } m_burst;
};

}  // namespace game
