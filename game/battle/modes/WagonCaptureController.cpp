#include <algorithm>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/net/NetObject.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/Objectives.h"
#include "game/battle/modes/ModeController.h"
#include "game/battle/objectives/WagonMotion.h"
#include "game/data/ModeData.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/PhotonEventsManager.h"

namespace game {
namespace {

float Any(float from, float to) { return Random::Shared().Between(from, to); }

// Who is at the wagon. Each client counts by itself.
class WagonPlayersController {
 public:
  // Returns whether somebody has come or left.
  bool Count(Vec3 wagon, const WagonContainer& preset) {
    m_isPushed = WhoIsWithin(wagon, preset.inZoneRadius).blue > 0;
    const ZoneCrowd contact = WhoIsWithin(wagon, preset.outZoneRadius);
    return std::exchange(m_contact, contact) != contact;
  }
  const ZoneCrowd& Contact() const { return m_contact; }
  bool IsPushed() const { return m_isPushed; }

 private:
  ZoneCrowd m_contact;
  bool m_isPushed = false;
};

// The wagon: the blue team brings it to the end of its track, the red one stops it.
class WagonController final : public BaseGameObject, public IWagonController, public NetState {
 public:
  bool Captured() const override { return m_motion.Captured(); }
  WagonDirection CurrentWagonDiraction() const override { return m_motion.direction; }

  Vec3 RandomPosition() const override {
    return m_wagon->ToWorld(Vec3(Random::Shared().Below(2) * 2 - 1, 0, Any(-3, 3)));
  }

  Vec3 RandomCirclePosition() const override {
    const float angle = Any(0, 360);
    return m_wagon->Position() + AngleAxis(angle, {0, 1, 0}) * Vec3(0, 0, 3.5f);
  }

  Vec3 RandomBehindLinePosition() const override { return m_wagon->ToWorld(Vec3(Any(-3, 3), 0, Any(-3, -1.5f))); }
  Ref<SceneObject> Wagon() const override { return m_wagon; }
  float DistanceRatio() const override { return m_motion.distance / m_length; }
  float CaptureProgress() const override { return m_motion.captureProgress; }
  const ZoneCrowd& Contact() const override { return m_players.Contact(); }
  bool HasArrived() const { return DistanceRatio() >= 0.99f; }

  void WriteState(ByteWriter& to) override { to.Put(m_motion.distance, m_motion.captureProgress, m_motion.sinceLeft); }

  void ReadState(ByteReader& from) override {
    const auto distance = from.Get<float>(), progress = from.Get<float>(), sinceLeft = from.Get<float>();
    constexpr float FarOff = 3;  // metres
    if (!from.Ok()) return;
    m_receivedDistance = distance;
    // For a client that has just come the wagon jumps to its place. Small errors are corrected little by little.
    if (std::abs(m_motion.distance - distance) > FarOff) m_motion.distance = distance;
    m_motion.captureProgress = progress;
    m_motion.sinceLeft = sinceLeft;
  }

  void OnCreate() override {
    m_length = m_track.Length();
    Place();
  }

  void OnEnable() override { ControllersManager::Instance().AddController(this); }

  void OnFrame() override {
    if (m_players.Count(m_wagon->Position(), *m_preset)) PlayersContactIdWasUpdated.Raise();
    if (!IsBattleRunning()) return;
    m_motion.Advance(Contact(), m_players.IsPushed(), *m_preset, Clock::FrameTime());
    if (!Room::Current().IsMaster() && std::abs(m_motion.distance - m_receivedDistance) > m_preset->errorDistance) {
      m_motion.distance = MoveTowards(m_motion.distance, m_receivedDistance, m_preset->errorSpeed * Clock::FrameTime());
    }
    m_motion.distance = std::clamp(m_motion.distance, 0.0f, m_length);
    Place();
  }

  void OnDisable() override { ControllersManager::Instance().RemoveController(this); }
  static void Fields(auto&& field) {
    field(Names<&WagonController::m_preset, &WagonController::m_wagon, &WagonController::m_track>);
  }

 private:
  // Points the wagon from a place on the track behind it to one ahead of it, so that it turns evenly in corners.
  void Place() {
    if (m_track.points.empty()) return;  // no track: the wagon isn't on a map
    constexpr float HalfLength = 1.2f;
    const Vec3 back = m_track.At(m_motion.distance - HalfLength), front = m_track.At(m_motion.distance + HalfLength);
    m_wagon->SetPosition(m_track.At(m_motion.distance));
    m_wagon->SetRotation(LookRotation(front - back));
  }

  Ref<WagonContainer> m_preset;
  Ref<SceneObject> m_wagon;
  Track m_track;
  float m_length = 1;
  WagonMotion m_motion;
  float m_receivedDistance = 0;  // the distance that the master has told last
  WagonPlayersController m_players;
};

// In overtime attackers who have left the wagon must come back within some seconds, or they lose. The longer they have
// stood at the wagon in overtime, the fewer seconds they get.
class OvertimeController final : public BaseGameObject, public IOvertimeController, public NetState {
 public:
  bool IsOvertime() const override { return m_isOvertime; }
  float OvertimeRatio() const override { return m_ratio; }

  // Only the master calls it. Players who come later hear of it, too.
  void StartOvertime() { PhotonEventsManager::Invoke<PhotonEventsCode::StartOvertime>(To::AllKept, 0); }

  bool OvertimeWasUped() const { return m_ratio <= 0; }

  void WriteState(ByteWriter& to) override { to.Put(m_ratio, m_contactSeconds); }

  void ReadState(ByteReader& from) override {
    const auto ratio = from.Get<float>(), contactSeconds = from.Get<float>();
    if (!from.Ok()) return;
    m_ratio = ratio;
    m_contactSeconds = contactSeconds;
  }

  void OnEnable() override {
    PhotonEventsManager::Instance().AddListener<PhotonEventsCode::StartOvertime>(
        {this, &OvertimeController::OnOvertime});
    ControllersManager::Instance().AddController(this);
  }

  void OnFrame() override {
    const auto wagon = FindController<IWagonController>();
    if (!m_isOvertime || !wagon || !Room::Current().IsMaster()) return;
    if (wagon->Contact().blue > 0) {
      m_ratio = 1;
      m_contactSeconds += Clock::FrameTime();
    } else {
      m_ratio = std::max(m_ratio - Clock::FrameTime() / Grace(), 0.0f);
    }
  }

  void OnDisable() override {
    PhotonEventsManager::Instance().RemoveListener<PhotonEventsCode::StartOvertime>(
        {this, &OvertimeController::OnOvertime});
    ControllersManager::Instance().RemoveController(this);
  }

 private:
  void OnOvertime(const Caller&) {
    if (!std::exchange(m_isOvertime, true)) OvertimeStarted.Raise();
  }

  float Grace() const {
    const GameModeParameters& rules = ModeData::Of(GameModeType::TeamWagonCapture).parameters;
    const float left = std::clamp(1 - m_contactSeconds / rules.OvertimeTimer, 0.0f, 1.0f);
    return std::max(rules.MinOvertime, left * rules.MaxOvertime);
  }

  bool m_isOvertime = false;
  float m_ratio = 1, m_contactSeconds = 0;
};

// Blue wins with the wagon at the end of its track, red once blue can't bring it there any more. The score is 1 : 0.
class WagonCaptureController final : public ModeController {
 public:
  using ModeController::ModeController;

  float RespawnTime(Team team) const override {
    const auto overtime = FindController<IOvertimeController>();
    if (!overtime || !overtime->IsOvertime()) return ModeController::RespawnTime(team);
    return team == Team::blue ? Parameters().OvertimeBlueRespawn : Parameters().OvertimeRedRespawn;
  }

  void Update(IBattleSceneController& scene) override {
    const auto wagon = FindController<WagonController>();
    const auto overtime = FindController<OvertimeController>();
    if (wagon && wagon->HasArrived()) {
      m_winner = Team::blue;
    } else if (overtime && overtime->OvertimeWasUped()) {
      m_winner = Team::red;
    }
    if (m_winner == Team::none) return;
    for (const Team team : {Team::red, Team::blue}) scene.SetTeamScore(team, team == m_winner ? 1 : 0);
    EndBattle();
  }

  // Attackers who stand at the wagon in that moment get overtime.
  void TimeIsUp() override {
    const auto wagon = FindController<WagonController>();
    const auto overtime = FindController<OvertimeController>();
    if (overtime && overtime->IsOvertime()) return;
    if (wagon && overtime && wagon->Contact().blue > 0) return overtime->StartOvertime();
    m_winner = Team::red;
  }

 private:
  Team m_winner = Team::none;
};

const RulesOf<WagonCaptureController> rules{GameModeType::TeamWagonCapture};
const Registered<WagonController> wagon;
const Registered<OvertimeController> overtime;

}  // namespace
}  // namespace game
