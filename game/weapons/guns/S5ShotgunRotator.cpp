#include <algorithm>

#include "engine/core/Engine.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

// A drum with visible shells. Each shot takes one shell away and turns the next one to its place.
class S5ShotgunRotator final : public BaseGameObject {
 public:
  void OnCreate() override {
    m_weapon = Object().Find<WeaponController>();
    m_weapon->AmmoChnaged += {this, [this] { Show(m_weapon->CurrentClipAmmo()); }};
  }

  void OnFrame() override {
    if (m_turned < m_fired) Turn(MoveTowards(m_turned, m_fired, inertiaPerStep * Clock::FrameTime()));
  }

  // Called by the animation of the reload, as the full drum appears.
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

  // Shows the shells that are left. An upgraded clip has more rounds than the drum has places: then the first places
  // give two shells each.
  void Show(int rounds) {
    const auto& shells = m_target->Children();
    const int places = std::ssize(shells), all = std::max(Clip(), places), fired = std::clamp(all - rounds, 0, all);
    for (int i = 0; i < places; ++i) {
      // Number of the last shot that takes a shell from this place; the clip's first shot is 0.
      const int last = i + (all - 1 - i) / places * places;
      shells[i]->SetActive(last >= fired);
    }
    m_fired = static_cast<float>(fired);
    if (m_fired < m_turned) Turn(m_fired);
  }

  void Turn(float shells) {
    m_turned = shells;
    m_target->SetLocalRotation(FromEuler(m_rotation * shells));
  }

  Ref<SceneObject> m_target;    // its children are the shells, in the order in which they are fired
  Vec3 m_rotation{0};           // degrees from one shell to the next
  float inertiaPerStep = 0.5f;  // despite its name: shells per second by which the drum turns

  Ref<WeaponController> m_weapon;
  float m_turned = 0;  // shells by which the drum has turned
  float m_fired = 0;   // shells that were fired
};

const Registered<S5ShotgunRotator> registered;

}  // namespace
}  // namespace game
