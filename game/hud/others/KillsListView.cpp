#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleEvents.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/widgets/Pool.h"
#include "game/hud/IBattleWidget.h"
#include "game/meta/PlayerModel.h"
#include "game/player/IGamePlayerController.h"

namespace game {
namespace {

// Has the small picture of each kind of weapon. FindController finds it.
class WeaponVisualHelper final : public Component {
 public:
  Ref<Sprite> SmallWeaponSprite(WeaponType type) const {  // null: this kind has no picture
    if (type == WeaponType::Melee) return m_meleeVisualData.smallWeaponSprite;
    if (type == WeaponType::Grenade) return m_extraVisualData.smallWeaponSprite;
    const VisualData* data = FindBy(m_mainVisualDatas, type, &VisualData::weaponType);
    return data ? data->smallWeaponSprite : nullptr;
  }

  void OnCreate() override { ControllersManager::Instance().AddController(this); }
  static void Fields(auto&& field) {
    using T = WeaponVisualHelper;
    field(Names<&T::m_mainVisualDatas, &T::m_extraVisualData, &T::m_meleeVisualData>);
  }

 private:
  struct VisualData {
    WeaponType weaponType = WeaponType::Unknown;
    Ref<Sprite> smallWeaponSprite;
  };
  std::vector<VisualData> m_mainVisualDatas;
  VisualData m_extraVisualData, m_meleeVisualData;
};
const Registered<WeaponVisualHelper> registeredPictures;

// A line of KillsListView, which disappears after a while.
class KillWidgetController final : public Component {
 public:
  void SetData(const PlayerWasKilledEventData& kill, Ref<Sprite> weapon) {
    Tell(*m_labelKillerName, kill.KillerName, kill.Killer);
    Tell(*m_labelKilledName, kill.VictimName, kill.Victim);
    m_weaponImage->sprite = weapon;
    m_end = Clock::Now() + m_destroyTime;
  }
  void OnFrame() override {
    if (Clock::Now() > m_end) PoolManager::Unspawn(Object());
  }
  static void Fields(auto&& field) {
    using T = KillWidgetController;
    field(Names<&T::m_labelKillerName, &T::m_labelKilledName, &T::m_weaponImage, &T::m_destroyTime, &T::m_enemyColor,
                &T::m_friendColor>);
  }

 private:
  void Tell(Text& label, const std::string& name, Ref<IGamePlayerController> player) const {
    label.text = name;
    label.color = player && player->IsEnemy() ? m_enemyColor : m_friendColor;
  }

  Ref<Text> m_labelKillerName, m_labelKilledName;
  Ref<Image> m_weaponImage;
  float m_destroyTime = 0;
  Color m_enemyColor, m_friendColor;
  double m_end = 0;
};
const Registered<KillWidgetController> registeredRow;

// Tells who has killed whom, and with what.
class KillsListView final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController&) override {
    constexpr int AtOnce = 6;
    PoolManager::GetPool(*m_killWidget).Allocate(AtOnce);
    PoolManager::GetPool(*m_killerWidget).Allocate(1);
    Broadcaster::On<LocalPlayerBecomesDead>() += {this, &KillsListView::OnKill};
  }
  static void Fields(auto&& field) {
    using T = KillsListView;
    field(Names<&T::m_killWidget, &T::m_killsContainer, &T::m_killerWidget, &T::m_killerContainer>);
  }

 private:
  void OnKill(const LocalPlayerBecomesDead& death) {
    const PlayerWasKilledEventData& kill = death.kill;
    const Ref<PlayerModel> killer = kill.Killer ? kill.Killer->CurrentPlayerModel() : nullptr;
    const IEquippedObject* weapon = killer ? killer->Weapons.At(kill.WeaponSlotType) : nullptr;
    const auto* preset = weapon ? dynamic_cast<IWeaponPreset*>(weapon->Preset().Get()) : nullptr;
    const auto icons = FindController<WeaponVisualHelper>();
    if (!preset || !icons) return;
    const auto show = [&](SceneObject& widget, SceneObject& container) {
      auto& row = PoolManager::GetPool(widget).SpawnInParent<KillWidgetController>(container);
      row.SetData(kill, icons->SmallWeaponSprite(preset->Type()));
    };
    if (kill.Victim && kill.Victim->IsCurrentPlayer()) show(*m_killerWidget, *m_killerContainer);
    if (kill.Killer->IsCurrentPlayer() || m_clientSettings->Controls().ShowOtherKills)
      show(*m_killWidget, *m_killsContainer);
  }

  Ref<SceneObject> m_killWidget, m_killsContainer;
  Ref<SceneObject> m_killerWidget, m_killerContainer;  // for the line that tells who killed the local player
  LazyInjection<IClientSettings> m_clientSettings;
};
const Registered<KillsListView> registered;

}  // namespace
}  // namespace game
