#include <algorithm>

#include "engine/core/Engine.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

// A drum in which one sees the shells. Each shot takes one and turns the next to its place.
class S5ShotgunRotator final : public BaseGameObject {
 public:
  void OnCreate() override {
    m_weapon = Object().Find<WeaponController>();
    m_weapon->AmmoChnaged += {this, [this] { Show(m_weapon->CurrentClipAmmo()); }};
  }

  void OnFrame() override {
    if (m_turned < m_fired) Turn(MoveTowards(m_turned, m_fired, inertiaPerStep * Clock::FrameTime()));
  }

  // By the reload's clip, as the full drum comes.
  void RefreshClip() {
    const int rest = m_weapon->CurrentAmmo();
    Show(rest < 0 ? Clip() : m_weapon->CurrentClipAmmo() + rest);
  }

  static void Fields(auto&& field) {
    using T = S5ShotgunRotator;
    field(Names<&T::m_target, &T::m_rotation, &T::inertiaPerStep, &T::RefreshClip>);
  }

 private:
  int Clip() const { return m_weapon->EquippedWeaponData().ServerContainer.Clip(); }

  // An upgraded clip has more rounds than the drum has places: the first ones give a second shell.
  void Show(int rounds) {
    const auto& shells = m_target->Children();
    const int places = std::ssize(shells), all = std::max(Clip(), places), fired = std::clamp(all - rounds, 0, all);
    for (int i = 0; i < places; ++i) {
      const int last = i + (all - 1 - i) / places * places;  // of the shots that this place gives
      shells[i]->SetActive(last >= fired);
    }
    m_fired = static_cast<float>(fired);
    if (m_fired < m_turned) Turn(m_fired);
  }

  void Turn(float shells) {
    m_turned = shells;
    m_target->SetLocalRotation(FromEuler(m_rotation * shells));
  }

  Ref<SceneObject> m_target;    // its children are the shells, as they are fired
  Vec3 m_rotation{0};           // degrees from one shell to the next
  float inertiaPerStep = 0.5f;  // shells a second, as it turns

  Ref<WeaponController> m_weapon;
  float m_turned = 0, m_fired = 0;  // shells
};

const Registered<S5ShotgunRotator> registered;

}  // namespace
}  // namespace game
