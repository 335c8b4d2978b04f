#include "game/data/weapons/ServerWeaponContainer.h"

#include <algorithm>

#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/meta/IGameModel.h"

namespace game {

void RecoilSettings::ApplyConfig(const RemoteWeaponConfig& config) {
  RecoilTime = config.recoil_time;
  RecoverTime = config.recoil_recover_time;
  MaxAngle = {config.recoil_max_angle_x, config.recoil_max_angle_y};
  MinAngleStep = {config.recoil_min_angle_step_x, config.recoil_min_angle_step_y};
  MaxAngleStep = {config.recoil_max_angle_step_x, config.recoil_max_angle_step_y};
  Sens = {config.recoil_sens_x, config.recoil_sens_y};
  DownsightCoef = config.recoil_downsight_coeff;
}

void SpreadSettings::ApplyConfig(const RemoteWeaponConfig& config) {
  showCrosshair = config.show_crosshair;
  startingValue = config.spread_starting_value;
  step = config.spread_step;
  cooldown = config.spread_cooldown;
  maxValue = config.spread_max_value;
  moveModifier = config.move_modifier;
  fallModifier = config.fall_modifier;
  startingValueDownsights = config.spread_starting_value_downsights;
  stepDownsights = config.spread_step_downsights;
  maxValueDownsights = config.spread_max_value_downsights;
}

void ServerWeaponContainer::ApplyConfig(const RemoteWeaponConfig& config) {
  m_config = config;
  m_recoil.ApplyConfig(config);
  m_spread.ApplyConfig(config);
}

std::string ServerWeaponContainer::ToJSON() const { return WriteJson(m_config); }

namespace {

class WeaponServerConfigs final : public Tracked, public IWeaponServerConfigs {
 public:
  explicit WeaponServerConfigs(Ref<IGameModel> gameModel) : m_gameConfig(gameModel->Latest<RemoteGameConfig>()) {
    Broadcaster::On<RemoteGameConfig>() += {this, &WeaponServerConfigs::TryUpdate};
    TryUpdate();
  }

  const ServerWeaponContainer* Find(int id) const override {
    return FindBy(m_containers, id, &ServerWeaponContainer::Id);
  }
  const ServerWeaponContainer* Find(std::string_view resourceName) const override {
    return FindBy(m_containers, resourceName, &ServerWeaponContainer::ResourceName);
  }
  const std::deque<ServerWeaponContainer>& All() const override { return m_containers; }

 private:
  void TryUpdate() {
    for (const RemoteWeaponConfig& config : m_gameConfig.weapons) {
      ServerWeaponContainer* known = FindBy(m_containers, config.id, &ServerWeaponContainer::Id);
      (known ? *known : m_containers.emplace_back()).ApplyConfig(config);
    }
  }

  const RemoteGameConfig& m_gameConfig;
  std::deque<ServerWeaponContainer> m_containers;  // a deque: what Find has returned stays in place
};

}  // namespace

void WeaponServerConfigsInit(IIoC& services) {
  services.Register<IWeaponServerConfigs, WeaponServerConfigs, IGameModel>();
}

}  // namespace game
