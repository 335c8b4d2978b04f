#include <algorithm>
#include <vector>

#include "engine/core/Engine.h"
#include "game/abilities/BuffData.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/player/Claims.h"
#include "game/player/PlayerComponent.h"
#include "game/presentation/IPlayerEffectController.h"
#include "game/session/room/PhotonMessages.h"

namespace game {

Bytes BuffData::Serialize() const {
  ByteWriter writer;
  writer.Put(IsReplaced, TimeActive, TickTime, HealingTickMod);
  return writer.Written();
}

std::optional<BuffData> BuffData::Deserialize(std::span<const std::uint8_t> bytes) {
  ByteReader reader(bytes);
  BuffData data;
  data.IsReplaced = reader.Get<std::uint8_t>() == 1;
  data.TimeActive = reader.Get<float>();
  data.TickTime = reader.Get<float>();
  data.HealingTickMod = reader.Get<float>();
  constexpr float shortest = 0.1f, longest = 60;  // seconds; shorter ticks would flood the room with messages
  const bool isSound = data.TickTime >= shortest && data.TimeActive <= longest;
  return reader.Ok() && isSound ? std::optional(data) : std::nullopt;
}

namespace {

// Heals its player for a while. Every client knows the buffs, but only the one that controls the player heals.
class PlayerBuffController final : public PlayerComponent, public NetCalls, public IBuffed {
 public:
  void ListCalls(Calls& calls) override { calls.On<From::Anybody, &PlayerBuffController::AddBuff>(); }

  void OnFrame() override {
    const double now = Clock::RealNow();
    for (PlayerBuff& buff : m_currentBuffs) {
      if (now <= buff.nextTick) continue;
      buff.nextTick = now + buff.data.TickTime;
      Heal(buff.data);
    }
    const auto isOver = [now](const PlayerBuff& buff) { return now > buff.end; };
    if (std::erase_if(m_currentBuffs, isOver) > 0 && m_currentBuffs.empty()) StopEffect();
  }
  void OnDestroy() override {
    if (!m_currentBuffs.empty()) StopEffect();
  }

 private:
  static constexpr std::size_t MostBuffs = 8;  // buffs that may run at the same time
  struct PlayerBuff {
    BuffData data;
    double nextTick = 0, end = 0;  // times of Clock::RealNow()
  };

  IGamePlayerController& Player() const { return dynamic_cast<IGamePlayerController&>(*Controller()); }

  void AddBuff(BuffType type, const Bytes& buffRawData, const Caller& caller) override {
    std::optional<BuffData> data = BuffData::Deserialize(buffRawData);
    if (!data || type != BuffType::Healing || (!m_currentBuffs.empty() && !data->IsReplaced)) return;
    if (m_currentBuffs.size() >= MostBuffs || !MayHelp(caller, Player())) return;
    if (!caller.controller) {
      const Ref<IGamePlayerController> friendly = PlayerOf(caller.player);
      const auto* grenade = AbilityOf<HealingGrenadeAbilityContainer>(friendly);
      if (!grenade || !AdmitUse(*friendly, caller.time)) return;
      data->TimeActive = std::min(data->TimeActive, grenade->timeActive);
      data->TickTime = std::max(data->TickTime, grenade->timeTick);
      data->HealingTickMod = std::min(data->HealingTickMod, grenade->healthModPerTick);
    }
    const double now = Clock::RealNow();
    m_currentBuffs.push_back({*data, now + data->TickTime, now + data->TimeActive});
    const Ref<IPlayerEffectController> effects = Player().PlayerEffectController();
    if (effects && Player().IsControlable()) effects->ShowEffect(EffectType::SelfHeal, EffectShowMode::All);
  }

  void Heal(const BuffData& data) const {
    if (!Player().IsControlable()) return;
    const int amount = ToInt(data.HealingTickMod * static_cast<float>(Player().Health().maxHp));
    PhotonMessages::SendHealMessage(*Player().View(), To::All, amount, 0);
  }

  void StopEffect() const {
    const Ref<IPlayerEffectController> effects = Player().PlayerEffectController();
    if (effects && Player().IsControlable()) effects->StopEffect(EffectType::SelfHeal);
  }

  std::vector<PlayerBuff> m_currentBuffs;
};

const Registered<PlayerBuffController> registered;

}  // namespace
}  // namespace game
