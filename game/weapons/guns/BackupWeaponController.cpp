#include "engine/render/Camera.h"
#include "game/data/settings/SettingsModel.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/guns/BulletWeaponController.h"
#include "game/weapons/guns/Projectile.h"

namespace game {
namespace {

// A pistol whose last round isn't fired: the player throws the whole pistol, and draws another one. In backup mode the
// pistol fires by itself once it is drawn, and after the throw the player draws no other one.
class BackupWeaponController final : public BulletWeaponController {
 public:
  Event<> eEndShooting;                                               // the pistol was thrown in backup mode
  void ChangeModeBackup(bool isNormal) { m_isNormalNow = isNormal; }  // false: backup mode until the pistol is put away

  bool IsAvailableShoot() const {
    return SettingsModel::Instance().CurrentConfig().IsBackupWeaponActive && !m_isBlocked && !m_isThrowing;
  }

  using WeaponController::IsClickFire;
  bool IsClickFire(const Ray& ray) override { return IsAvailableShoot() && BulletWeaponController::IsClickFire(ray); }

  // Does nothing while the player draws or throws the pistol: a reload would cut that animation short, before it has
  // called Uncover or SpawnProjectile.
  void Reload() override {
    if (IsAvailableShoot()) BulletWeaponController::Reload();
  }

  void ActivateWeapon() override {
    BulletWeaponController::ActivateWeapon();
    Block();
  }

  // The pistol isn't put away but thrown.
  RoutineHandle DeactivateWeapon(bool force) override {
    if (!force && Object().IsActive() && IsAvailableShoot() && m_magazine.clip > 0) Throw();
    return BulletWeaponController::DeactivateWeapon(force);
  }

  // Called by the pistol's animations: SpawnProjectile as the pistol leaves the hand, Uncover once it is drawn.
  void SpawnProjectile() {
    if (!m_isThrowing) return;
    m_isThrowing = false;
    const SceneObject& eye = Player().CameraInfo()->mainCamera->Object();
    ThrowFrom(*this, m_pistolProjectilePrefabName, Info().projectilePoint->Position(), {eye.Position(), eye.Forward()},
              m_throwPower);
  }

  void Uncover() { m_isBlocked = false; }

  static void Fields(auto&& field) {
    using T = BackupWeaponController;
    WeaponController::Fields(field);
    field(Names<&T::m_pistolProjectilePrefabName, &T::m_throwPower, &T::m_isNormal, &T::eEndShooting,
                &T::SpawnProjectile, &T::Uncover>);
  }

 protected:
  bool Cycle(const ShootQuestion& question) override {
    if (!IsAvailableShoot() || IsReloading() || m_isEndShoot || Player().IsStunned()) return false;
    if (m_magazine.clip == 0) {
      DrawAnother();
      return false;
    }
    if (!IsReady()) return false;
    if (m_magazine.clip == 1) {
      Throw();
      return false;  // the pistol hasn't hit anybody yet
    }
    if (!m_isNormalNow) return Shoot(question.ray);
    return HasAutoShoot() ? FireByItself(question) : IsPressed() && Shoot(question.ray);
  }

  void ResetState() override {
    BulletWeaponController::ResetState();
    m_isNormalNow = m_isNormal;
    m_isBlocked = m_isThrowing = m_isEndShoot = false;
  }

 private:
  void DrawAnother() {
    if (!m_isNormalNow) {
      m_isEndShoot = true;
      return eEndShooting.Raise();
    }
    ResetAmmo();
    if (Animation()) Animation()->AnimateUncoverLocal();
    Block();
  }

  void Block() {
    const Ref<Animator> animator = Object().Find<Animator>();
    m_isBlocked = animator && animator->IsActiveAndEnabled();
  }

  void Throw() {
    m_isThrowing = true;
    m_magazine.Change(-1);
    AmmoChnaged.Raise();
    MomentalHideCooldownShoot.Raise();
    if (Animation()) Animation()->AnimateThrowingRevolver();
  }

  std::string m_pistolProjectilePrefabName;
  float m_throwPower = 0;   // metres a second
  bool m_isNormal = false;  // false: begins in backup mode

  bool m_isNormalNow = false, m_isBlocked = false, m_isThrowing = false, m_isEndShoot = false;
};

const Registered<BackupWeaponController> registered;

}  // namespace
}  // namespace game
